import type { HallCategory } from '#contract/rooms'
import { dataOrTell } from '@/common/failures'
import { $http } from '@/common/http'
import { usePagedRows } from '@/common/pagedRows'
import { cut } from '@/common/texts'
import { untilAnswered } from '@/common/untilAnswered'
import { readonly, ref, shallowRef } from 'vue'

/** A category as its chip names it. */
export const chipText = (title: string) => cut(title, 5)

/** What a search asks for; empty texts ask for nothing. */
const everything = { keywords: '', search_roomid: '' }

/** The rooms of a hall by category. A search narrows the chosen category, until it is taken back. */
export function useRoomHall(is_card_use: 0 | 1) {
  const cateArr = shallowRef<HallCategory[]>([])
  /** 0: all categories. */
  const searchCateId = ref(0)
  const searched = shallowRef(everything)

  const loadCategories = untilAnswered(async () => {
    const { code, data } = await $http('soundroom/homecatelist', 'get', {
      is_card_use,
      page: 1,
      pagesize: 60,
    })
    cateArr.value = code === 1 ? data.data : []
  })
  void loadCategories()

  const rooms = usePagedRows(
    (page) =>
      dataOrTell(
        $http('soundroom/roomlist', 'get', {
          cateid: searchCateId.value || undefined,
          is_card_use,
          page,
          pagesize: 20,
          ...searched.value,
        }),
      ),
    ({ room_num }) => room_num,
  )

  return {
    cateArr,
    searchCateId: readonly(searchCateId),
    searched: readonly(searched),
    rooms,
    choose(category: number) {
      searchCateId.value = category
      return rooms.restart()
    },
    search(terms = everything) {
      searched.value = terms
      return rooms.restart()
    },
    reload: () => Promise.all([loadCategories(), rooms.restart()]),
  }
}
