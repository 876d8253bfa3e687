import type { Crowd } from '#contract/groups'
import { useBusy } from '@/common/busy'
import { direct } from '@/common/http'
import { useSession } from '@/common/session'
import { ask, showToast } from '@/kit/messages'
import { computed } from 'vue'

/** What only the creator of a group may do there. `changed` runs after a member was removed. */
export function useOwnGroup(group: () => Crowd | undefined, changed: () => unknown) {
  const isCreator = computed(() => group()?.crowd_creator === useSession().userInfo.value.waste_id)

  const { run: kickOutCrowd } = useBusy(async (obj_waste_id: number) => {
    if (!(await ask({ content: '将该成员移除群聊!' }))) return
    const removed = { obj_waste_id, session_code: group()!.crowd_session_code }
    const { code, msg } = await direct('letter/kickoutcrowd', 'post', removed)
    showToast(msg)
    if (code === 1) changed()
  })

  return {
    isCreator,
    /** Removes a member; nothing for others than the creator. */
    remove: computed(() => (isCreator.value ? kickOutCrowd : undefined)),
  }
}
