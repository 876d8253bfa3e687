import { ANSWER_TIME, type CallRecord } from '#contract/voice'
import { useCountdown } from '@/common/countdown'
import { computed, ref, shallowRef, watch } from 'vue'

/** Counts down the invitation that waits for an answer. `ranOut` runs when there was none. */
export function useInvitation(ranOut: (invitation: CallRecord) => void) {
  const invitation = shallowRef<CallRecord>()
  const { left, start } = useCountdown()
  const outcome = ref('')
  /** One label for all invitations in a chat: the seconds left, or what has become of the last one. */
  const waittime = computed(() => left.value || outcome.value)

  function begincountdown(record: CallRecord) {
    const elapsed = Math.floor(Date.now() / 1000) - (record.begin_time ?? 0)
    if (elapsed > ANSWER_TIME) return settle('过期')
    invitation.value = record
    outcome.value = ''
    // The phone's clock may be slow.
    start(Math.min(ANSWER_TIME - elapsed, ANSWER_TIME))
  }

  function settle(label: string) {
    invitation.value = undefined
    outcome.value = label
    start(0)
  }

  watch(left, (left) => {
    const waited = invitation.value
    if (left || !waited) return
    settle('过期')
    ranOut(waited)
  })

  return { invitation, waittime, begincountdown, settle }
}
