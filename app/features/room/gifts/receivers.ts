import type { RoomSeat } from '#contract/roomFrames'
import { computed, type Ref, ref } from 'vue'

/** The other people on the seats of a room, and who of them is chosen to get what is given. */
export function createReceivers(
  host: Readonly<Ref<RoomSeat>>,
  seats: Readonly<Ref<RoomSeat[]>>,
  user: Readonly<Ref<{ waste_id: number }>>,
) {
  const seated = computed(() =>
    // The host is number 0.
    [host.value, ...seats.value]
      .map((seat, number) => ({ seat, number }))
      .filter(({ seat }) => seat.isUse && seat.isUse !== user.value.waste_id),
  )
  /** By their numbers. */
  const chosen = ref<number[]>([])
  const isChosen = ({ isUse }: RoomSeat) => chosen.value.includes(isUse)
  const chooseAllWheatShow = computed(
    () => seated.value.length > 0 && seated.value.every(({ seat }) => isChosen(seat)),
  )

  /** Whoever has left the seats can't be seen here, and gets nothing. */
  const executorPeople = computed(() => seated.value.map(({ seat }) => seat).filter(isChosen))

  return {
    seated,
    isChosen,
    chooseAllWheatShow,
    chooseAllWheat() {
      chosen.value = chooseAllWheatShow.value ? [] : seated.value.map(({ seat }) => seat.isUse)
    },
    chooseSendWheat(seat: RoomSeat) {
      const others = chosen.value.filter((waste_id) => waste_id !== seat.isUse)
      chosen.value = isChosen(seat) ? others : [...others, seat.isUse]
    },
    executorPeople,
    /** Forgets who has left the seats. Answers whether that was everybody who had been chosen. */
    forgetAbsent() {
      const wereChosen = chosen.value.length > 0
      chosen.value = executorPeople.value.map(({ isUse }) => isUse)
      return wereChosen && !chosen.value.length
    },
    /** How many gifts are given: one to each, also to somebody with two seats. While nobody is chosen the room gets one. */
    giftCount: computed(() => new Set(executorPeople.value.map(({ isUse }) => isUse)).size || 1),
  }
}
