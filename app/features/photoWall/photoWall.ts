import type { Sent } from '#contract/call'
import type { AppCalls } from '#contract/calls'
import type { PhotoOwner } from '#contract/photos'
import { doOnce } from '@/common/buy'
import { dataOrTell } from '@/common/failures'
import { $http } from '@/common/http'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { untilAnswered } from '@/common/untilAnswered'
import { shallowRef } from 'vue'
import { cardsOf, forgetCards, keepCards, keptCards, type PhotoCard, sampleCards } from './photoCards'

export type WallFilter = Pick<Sent<AppCalls['ucenter/atlasrefresh']>, 'gender' | 'area'>

/** The people on the photo wall. Those of the day are there again when the wall is next opened. */
export function usePhotoWall() {
  /** The newest first; missing until it is known who is there. */
  const pageData = shallowRef<PhotoCard[]>()
  let param = { page: 1, pagesize: 10 }

  function show(cards: PhotoCard[]) {
    pageData.value = cards
    keepCards(cards)
  }

  /** New people come before those of earlier that day. */
  function arrange(people: PhotoOwner[]) {
    const earlier = keptCards()?.expired ? [] : (pageData.value ?? [])
    show([...cardsOf(people), ...earlier])
  }

  const start = untilAnswered(async () => {
    const kept = keptCards()
    if (kept && !kept.expired) return void (pageData.value = kept.cards)
    if (kept) {
      // The record may be of yesterday too.
      await refreshUser()
      forgetCards()
      if (useSession().userInfo.value.today_refreash_atlas) return void (pageData.value = [])
    }
    await init()
  })
  void start()

  async function init() {
    const people = await dataOrTell($http('ucenter/atlasindex', 'get', param))
    if (!people) return
    param = { page: people.current_page, pagesize: people.per_page }
    if (people.data.length) arrange(people.data)
    else show(sampleCards())
  }

  /** Brings further people; resolves with what the user has to be told. Code 2: today's refreshes are used up. */
  async function bringMore(filter: WallFilter) {
    const { code, data, msg } = await doOnce(
      `more photos ${filter.gender} ${filter.area}`,
      { ...param, ...filter },
      (wish) => $http('ucenter/atlasrefresh', 'get', wish),
    )
    if (code !== 1) return { code, msg }
    if (!data.data.length) return { code, msg: '没有更多符合条件数据!' }
    arrange(data.data)
    return { code, msg: '' }
  }

  return { pageData, bringMore }
}
