import type { PersonAround } from '#contract/mapTalk'
import { dataOrTell } from '@/common/failures'
import { direct, noPlatform } from '@/common/http'
import { useSession } from '@/common/session'
import { untilAnswered } from '@/common/untilAnswered'
import { now } from '@/kit/clock'
import type { Position, Region } from '@/kit/map/projection'
import { useThrottleFn } from '@vueuse/core'
import { shallowRef, type ShallowRef } from 'vue'
import { getFortMatMarkerList, layOutMessages, type MapPoint, othersFirst, pointsOfPerson } from './mapPoints'

const pointsOf = (person: PersonAround) => pointsOfPerson(person, now())
const rounded = (degrees: number) => Number(degrees.toFixed(6))

/** What the map on the page tells and does. */
interface ShownMap {
  getRegion: () => Region
  getScale: () => number
  moveTo: (place: Position) => void
}

/** Everybody around on a map, and the places that the user has marked there. */
export function usePeopleAround(map: Readonly<ShallowRef<ShownMap | null>>) {
  const { userInfo } = useSession()
  /** Of those close together the first shows. */
  const pageList = shallowRef<MapPoint[]>([])
  /** What shows on the map. */
  const covers = shallowRef<MapPoint[]>([])

  function showMap() {
    if (!map.value) return
    const { northeast, southwest } = map.value.getRegion()
    const scale = map.value.getScale()
    const shown = getFortMatMarkerList(northeast, southwest, scale, pageList.value)
    covers.value = layOutMessages(shown, northeast, scale)
  }

  let marks = 0

  return {
    covers,
    showMap,
    /** While the map moves: often enough for a long way, and too seldom to make it stutter. */
    showMapSoon: useThrottleFn(showMap, 500, true, false),

    getList: untilAnswered(async ({ longitude, latitude }: Position) => {
      const data = await dataOrTell(direct('map/around', 'post', { ...noPlatform, longitude, latitude }))
      if (!data) return
      pageList.value = othersFirst(data.flatMap(pointsOf), userInfo.value.waste_id)
      showMap()
    }),

    mark({ longitude, latitude }: Position) {
      const { waste_id, avatar, nickname } = userInfo.value
      const mark = {
        id: -++marks,
        waste_id,
        avatar,
        title: `${nickname}的标注`,
        longitude: rounded(longitude),
        latitude: rounded(latitude),
      }
      pageList.value = [mark, ...pageList.value]
      showMap()
    },

    /** Whoever has published something wants to see it, and moving the map there shows it. */
    showOwn(person: PersonAround) {
      const [said, ...face] = pointsOf(person)
      // Marks hold no message, not even an empty one.
      const others = pageList.value.filter(
        ({ waste_id, message }) => waste_id !== person.waste_id || message === undefined,
      )
      pageList.value = [said!, ...others, ...face]
      map.value?.moveTo(said!)
    },
  }
}
