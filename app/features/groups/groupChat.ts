/*
 * Connects one group to the shared conversation: how its messages are loaded, stored, relayed to
 * other members and recognised when they arrive. Besides that it keeps the member count current,
 * plays a sound for messages of others, and cleans up when its scope ends. It has to be called
 * while a scope is active, as in a component's setup, or the cleanup is never registered.
 */
import type { CrowdRecord } from '#contract/push'
import { dataOrTell } from '@/common/failures'
import { direct } from '@/common/http'
import { soundPrompt } from '@/common/promptSound'
import { useSession } from '@/common/session'
import { untilAnswered } from '@/common/untilAnswered'
import { provideConversation } from '@/features/chat/conversation'
import { onPageShow } from '@/kit/pages'
import { readStored, removeStored } from '@/kit/storage'
import { onScopeDispose, ref } from 'vue'

/** The conversation of a group. */
export function useGroupChat(record: CrowdRecord) {
  const { userInfo } = useSession()
  // Read once: requests, the filter for frames and the cleanup all keep to this group, whatever
  // record is stored later.
  const { session_code } = record

  const { onArrived, onFrame } = provideConversation({
    name: `crowd ${session_code}`,
    record: () => record,
    load: (page, pagesize) =>
      dataOrTell(direct('letter/crowdchatinfo', 'post', { session_code, page, pagesize })),
    // `voice_chat_msg` and `state` are held back from the request; the remaining fields go out
    // with the group's code.
    store: ({ voice_chat_msg, state, ...body }) => ({
      path: 'letter/crowdchatadd',
      body: { ...body, session_code },
    }),
    takesDraft: true,
    claim: 'letter/receivecrowdredpacket',
    query: () => ({
      type: 'daily_crowd',
      info: '0',
      session_code: String(session_code),
      chat_obj_waste_id: '0',
    }),
    // Has to match `hear` below: the same `code`, the group's `session_code`, and the letter
    // itself in `new_add_data`.
    relay: (letter) => ({
      use_type: 'daily_crowd',
      code: 'crowd_dialogue',
      chat_obj_waste_id: '',
      session_code: letter.session_code,
      waste_id: userInfo.value.waste_id,
      classname: letter.classname,
      new_add_data: letter,
    }),
    // Frames of another kind or another group give undefined.
    hear(frame) {
      if (frame.code === 'crowd_dialogue' && frame.session_code === session_code) return frame.new_add_data
    },
  })

  // The record may be as old as a notice, and members come and go while the page is open.
  const memberNumber = ref(record.crowd_user_number)
  // An answer with another code leaves the last known number standing.
  const countMembers = untilAnswered(async () => {
    const { code, data } = await direct('letter/crowdinfo', 'post', { session_code })
    if (code === 1) memberNumber.value = data.crowd_user_number
  })
  onPageShow(countMembers)
  // Between two requests, pushed frames bring the new number without asking the server.
  onFrame((frame) => {
    if (frame.code === 'crowd_members') memberNumber.value = frame.crowd_user_number
  })

  // The user's own messages make no sound.
  onArrived(({ initiate_user_id }) => {
    if (initiate_user_id !== userInfo.value.waste_id) soundPrompt()
  })

  onScopeDispose(() => {
    // A notice may have opened another group meanwhile.
    if (readStored('crowd_chat_record')?.session_code === session_code) removeStored('crowd_chat_record')
    // Nobody waits for the answer.
    void Promise.allSettled([direct('letter/gettimeout', 'get', { session_code })])
  })

  return { memberNumber }
}
