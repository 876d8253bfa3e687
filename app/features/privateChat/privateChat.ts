import type { ChatPeer } from '#contract/letter'
import type { ChatRecord } from '#contract/push'
import { dataOrTell } from '@/common/failures'
import { direct } from '@/common/http'
import { isCustomerService } from '@/common/openChat'
import { soundPrompt } from '@/common/promptSound'
import { useSession } from '@/common/session'
import { provideConversation } from '@/features/chat/conversation'
import { refusesSymbols } from '@/features/compose/symbols'
import { takeGreeting } from '@/features/people/greet'
import { provideCalls } from '@/features/voiceCalls/privateCalls'
import { showToast } from '@/kit/messages'
import { readStored, writeStored } from '@/kit/storage'
import { computed, type Ref, ref, shallowRef, watch } from 'vue'

/** A conversation with one other user, as the record at its opening names them. */
export function usePrivateChat(record: ChatRecord) {
  const { userInfo } = useSession()
  const { obj_id } = record
  /** 0 until one of the two has written. */
  const session_code = ref(Number(record.session_code))

  function learnCode(code: number) {
    if (!code || code === session_code.value) return
    session_code.value = code
    const kept = readStored('chat_record')
    if (kept?.obj_id === obj_id) writeStored('chat_record', { ...kept, session_code: code })
  }

  const conversation = provideConversation({
    name: String(obj_id),
    record: () => ({ ...record, session_code: session_code.value }),
    async load(page, pagesize) {
      const asked = { session_code: session_code.value, obj_waste_id: obj_id, page, pagesize }
      const data = await dataOrTell(direct('letter/chatinfo', 'post', asked))
      if (data) learnCode(data.session_code)
      return data
    },
    store: (body) => ({
      path: 'letter/chatadd',
      body: { ...body, obj_waste_id: obj_id, session_code: session_code.value },
    }),
    claim: 'letter/receiveredpacket',
    query: () => ({
      type: 'daily',
      nickname: userInfo.value.nickname,
      chat_obj_waste_id: String(obj_id),
      session_code: String(session_code.value),
    }),
    relay: (letter) => ({
      use_type: 'daily',
      code: 'dialogue',
      chat_obj_waste_id: obj_id,
      session_code: letter.session_code,
      waste_id: userInfo.value.waste_id,
      classname: letter.classname,
      new_add_data: letter,
    }),
    hear(frame) {
      // Some events bring none.
      if (!('new_add_data' in frame)) return
      const { new_add_data: letter } = frame
      if ([letter.initiate_user_id, letter.accept_user_id].includes(obj_id)) return letter
    },
  })
  const { connected, rows, send, onArrived } = conversation

  onArrived(({ initiate_user_id, mentor_order, share_msg }) => {
    if (initiate_user_id === obj_id && !mentor_order && !share_msg) soundPrompt()
  })

  // Both may have begun with an empty chat; the first letter tells its code.
  watch(
    () => rows.value[0]?.letter.session_code,
    (code) => code && learnCode(code),
  )

  const greeting = takeGreeting(obj_id)
  if (greeting) void send({ gift: greeting })

  const other = usePeer(obj_id, connected)
  const { audioTalk } = provideCalls({
    ...conversation,
    peer: record,
    session_code: () => session_code.value,
    price: () => other.peer.value?.personal_voice_price ?? 0,
  })

  return { session_code, ...other, audioTalk }
}

/** The state of a service that an operator has approved of. */
const OFFERED = 5

function usePeer(waste_id: number, connected: Readonly<Ref<boolean>>) {
  const peer = shallowRef<ChatPeer>()
  const services = computed(() => peer.value?.card.filter(({ state }) => state === OFFERED) ?? [])

  async function load() {
    const { code, data } = await direct('letter/objuser', 'post', { waste_id })
    if (code === 1) peer.value = data
  }
  void load()
  // A page that opened without a network asks again.
  watch(connected, (connected) => connected && !peer.value && load())

  /** Whether a text that the user writes can't go to this peer; tells the user. */
  function refuses(text: string) {
    if (peer.value?.young_type !== 1 || isCustomerService(useSession().userInfo.value.waste_id))
      return refusesSymbols(text)
    showToast('对方已设置未成年保护,不允许发送内容!', { duration: 2000 })
    return true
  }

  return { peer, services, refuses }
}
