import { ANSWER_TIME, type CallRecord } from '#contract/voiceCalls'
import { useCountdown } from '@/common/countdown'
import { computed, ref, shallowRef, watch } from 'vue'

/** Counts down the invitation that waits for an answer. `ranOut` runs when there was none. */
export function useInvitation(ranOut: (invitation: CallRecord) => void) {
  const invitation = shallowRef<CallRecord>()
  const { left, start } = useCountdown()
  const outcome = ref('')
  /** One label for all invitations in a chat: the seconds left, or what has become of the last one. */
  const waittime = computed(() => left.value || outcome.value)

  /** Counts from now, when an invitation is made or heard of: phones disagree about the time of day. */
  function begincountdown(record: CallRecord) {
    invitation.value = record
    outcome.value = ''
    start(ANSWER_TIME)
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
