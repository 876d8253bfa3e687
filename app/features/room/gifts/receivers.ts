import type { RoomSeat } from '#contract/roomFrames'
import { computed, type Ref, ref } from 'vue'

/** The people on the seats of a room, and who of them is chosen to get what is ordered. */
export function createReceivers(host: Readonly<Ref<RoomSeat>>, seats: Readonly<Ref<RoomSeat[]>>) {
  const seated = computed(() =>
    // The host is number 0.
    [host.value, ...seats.value].map((seat, number) => ({ seat, number })).filter(({ seat }) => seat.isUse),
  )
  /** By their numbers. */
  const chosen = ref<number[]>([])
  const isChosen = ({ isUse }: RoomSeat) => chosen.value.includes(isUse)
  const chooseAllWheatShow = computed(
    () => seated.value.length > 0 && seated.value.every(({ seat }) => isChosen(seat)),
  )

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
    /** Whoever has left the seats can't be seen here, and gets no order. */
    executorPeople: computed(() => seated.value.map(({ seat }) => seat).filter(isChosen)),
  }
}
