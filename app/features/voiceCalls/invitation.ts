import { ANSWER_TIME, type CallRecord } from '#contract/voiceCalls'
import { useCountdown } from '@/common/countdown'
import { soundPrompt } from '@/common/promptSound'
import { now } from '@/kit/clock'
import { useIntervalFn } from '@vueuse/core'
import { computed, ref, shallowRef, watch } from 'vue'

/** How many seconds an invitation can still be answered. It may have come late, and a server's clock may jump. */
export const timeToAnswer = ({ begin_time = now() }: Pick<CallRecord, 'begin_time'>) =>
  Math.min(ANSWER_TIME, begin_time + ANSWER_TIME - now())

/** In milliseconds, between two sounds of a call that comes in. */
const RING = 2500

/** Rings as long as somebody is calling. */
export function ringWhile(isCalling: () => boolean) {
  const ring = useIntervalFn(soundPrompt, RING, { immediate: false, immediateCallback: true })
  watch(isCalling, (rings) => (rings ? ring.resume() : ring.pause()))
}

/** Counts down the invitation that waits for an answer. `ranOut` runs when there was none. */
export function useInvitation(ranOut: (invitation: CallRecord) => void) {
  const invitation = shallowRef<CallRecord>()
  const { left, start } = useCountdown()
  const outcome = ref('')
  /** One label for all invitations in a chat: the seconds left, or what has become of the last one. */
  const waittime = computed(() => left.value || outcome.value)

  function begincountdown(record: CallRecord) {
    invitation.value = record
    outcome.value = ''
    start(timeToAnswer(record))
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
