import type { ChatPeer } from '#contract/letter'
import type { ChatRecord } from '#contract/push'
import { direct } from '@/common/http'
import { mediaUrl } from '@/common/mediaUrl'
import { useSession } from '@/common/session'
import { refusesSymbols } from '@/features/compose/symbols'
import { showToast } from '@/kit/messages'
import { playPrompt } from '@/kit/player'
import { readStored, removeStored, writeStored } from '@/kit/storage'
import { chatServer } from '@/settings'
import { useThrottleFn } from '@vueuse/core'
import { ref, shallowRef, watch } from 'vue'
import { type TalkMode, useConversation } from './conversation'

/** Letters that come all at once sound once. */
const tellOfLetter = useThrottleFn(() => playPrompt(mediaUrl('wenlo/common/prompt-sound.mp3')), 1000)

/** A conversation with one other user, as the record at its opening names them. */
export function usePrivateTalk(record: ChatRecord) {
  const { userInfo } = useSession()
  const { obj_id } = record
  /** 0 until one of the two has written. */
  const session_code = ref(Number(record.session_code))
  const peer = shallowRef<ChatPeer>()

  function learnCode(code: number) {
    if (!code || code === session_code.value) return
    session_code.value = code
    const kept = readStored('chat_record')
    if (kept?.obj_id === obj_id) writeStored('chat_record', { ...kept, session_code: code })
  }

  const mode: TalkMode = {
    name: String(obj_id),
    record: () => ({ ...record, session_code: session_code.value }),
    async load(page, pagesize) {
      const asked = { session_code: session_code.value, obj_waste_id: obj_id, page, pagesize }
      const { code, data, msg } = await direct('letter/chatinfo', 'post', asked)
      if (code !== 1) {
        showToast(msg)
        return undefined
      }
      learnCode(data.session_code)
      return data
    },
    socket() {
      const { waste_id, avatar, nickname, token } = userInfo.value
      const query = new URLSearchParams({
        type: 'daily',
        waste_id: String(waste_id),
        avatar,
        nickname,
        times: String(Math.floor(Date.now() / 1000) * 1000),
        chat_obj_waste_id: String(obj_id),
        session_code: String(session_code.value),
        token,
      })
      return `${chatServer}?${query}`
    },
    relay: (letter) => ({
      use_type: 'daily',
      code: 'dialogue',
      chat_obj_waste_id: obj_id,
      session_code: letter.session_code,
      waste_id: userInfo.value.waste_id,
      classname: letter.classname,
      new_add_data: letter,
    }),
    hear({ code, new_add_data: letter, sign }) {
      // Servers tell of other events too.
      if (code !== 'dialogue') return
      const ofPeer = letter.initiate_user_id === obj_id
      if (!ofPeer && letter.accept_user_id !== obj_id) return
      if (sign === 'has_session_receive' && (userInfo.value.sets?.prompt_sound ?? 1) === 1)
        void tellOfLetter()
      return letter
    },
    listensWhileHidden: false,
  }

  /** Whether a text that the user writes can't go to this peer; tells the user. */
  function refuses(text: string) {
    if (peer.value?.young_type !== 1) return refusesSymbols(text)
    showToast('对方已设置未成年保护,不允许发送内容!', { duration: 2000 })
    return true
  }

  async function loadPeer() {
    const { code, data } = await direct('letter/objuser', 'post', { waste_id: obj_id })
    if (code === 1) peer.value = data
  }

  const conversation = useConversation(mode)
  // Both may have begun with an empty chat; the first letter tells its code.
  watch(
    () => conversation.rows.value[0]?.letter.session_code,
    (code) => code && learnCode(code),
  )
  void loadPeer()
  // A page that opened without a network asks again.
  watch(conversation.connected, (connected) => connected && !peer.value && loadPeer())

  // A greeting is paid already. It waits for its receiver, whoever is written to first.
  const greeting = readStored('ceremonial_gift')
  if (greeting && Number(greeting.obj_waste_id) === obj_id) {
    void conversation.send({ gift: greeting })
    removeStored('ceremonial_gift')
  }

  return { ...conversation, session_code, peer, refuses }
}
