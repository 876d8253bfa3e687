import { fromJson } from '#contract/jsonText'
import type { PhotoOwner } from '#contract/photos'
import { useSession } from '@/common/session'
import { constellationOf } from '@/features/profile/constellation'
import { now, today } from '@/kit/clock'
import { readStored, removeStored, writeStored } from '@/kit/storage'
import { samplePictures } from '@/settings'

/** Somebody on the photo wall. */
export interface PhotoCard {
  image: string
  title: string
  desc: string
  tags: string[]
  avatar: string
  nickname: string
  waste_id: number
  /** 0 on a sample, which nobody can talk to. */
  valid: 0 | 1
}

declare module '@/kit/storage' {
  interface StoredRecords {
    /** The cards of a day, kept at `time`, whose last second is `expire`, and the user who has seen them. */
    atlas: { waste_id: number; data: PhotoCard[]; time: number; expire: number }
  }
}

const { userInfo } = useSession()

/** The cards that the wall already has. `expired` tells that they are of an earlier day. */
export function keptCards() {
  const kept = readStored('atlas')
  if (kept?.waste_id !== userInfo.value.waste_id) return
  return { cards: kept.data, expired: now() > kept.expire }
}

export const forgetCards = () => removeStored('atlas')

export function keepCards(data: PhotoCard[]) {
  const expire = today().setHours(24, 0, 0, 0) / 1000 - 1
  writeStored('atlas', { waste_id: userInfo.value.waste_id, data, time: now(), expire })
}

const anyOf = <Item>(list: Item[]) => list[Math.floor(Math.random() * list.length)]

/** One photo of each, with what the profile tells. */
export const cardsOf = (people: PhotoOwner[]): PhotoCard[] =>
  people.flatMap(({ atlas, avatar, nickname, waste_id, bio, city, university_name, birthday, card }) => {
    const photo = anyOf(fromJson(atlas) ?? [])
    // The set has been emptied in the meantime.
    if (!photo) return []
    const games = card.map(({ category }) => category.title)
    const tags = [city, university_name, constellationOf(birthday), ...games].filter(Boolean)
    return { image: photo.image, title: photo.title, desc: bio, tags, avatar, nickname, waste_id, valid: 1 }
  })

/** What the wall shows while nobody has photos. */
export const sampleCards = (): PhotoCard[] =>
  Array.from({ length: 10 }, () => {
    const image = anyOf(samplePictures)!
    const desc = `${500 + samplePictures.indexOf(image)}m 30分钟前活跃`
    return {
      image,
      title: '你好',
      desc,
      tags: ['射手座'],
      avatar: image,
      nickname: '',
      waste_id: 0,
      valid: 0,
    }
  })
