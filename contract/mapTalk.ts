import { z } from 'zod'
import { call } from './call'
import { degrees, flag, listOf, prose, purchaseId, text, wasteId, whole } from './fields'
import type { JsonText } from './jsonText'
import type { Mood } from './label'
import { hasUnsupportedSymbol } from './symbols'
import { isBlank } from './titles'
import type { PublicProfile } from './user'

/** What a message on the map is about, by its `cate_id`. */
export const mapCategories = [
  ...['找搭子', '闲聊', '求助', '美食', '运动', '活动'],
  ...['出行', '宠物', '学习', '二手', '心情'],
].map((text, place) => ({ value: place + 1, text }))

/** A picture of a message. Its `value` is a path in the bucket. */
const picture = z.object({
  type: z.literal('img'),
  value: text.min(1).max(300),
  toppic: text.max(0),
  original: text.max(0),
})
export type MapPicture = z.infer<typeof picture>

export type MapLabel = Pick<Mood, 'id' | 'title'>

/** Lengths are UTF-16 units. */
export const MapLimits = { title: [3, 20], describe: [4, 500], labels: 3, pictures: 6 } as const

interface MapForm {
  title: string
  msg_cate_id: number | ''
  label_ids: unknown[]
  pic: unknown[]
  describe: string
}

/** Why a message can't be published: first what the form asks for, in its order. */
export function mapRefusal({ title, msg_cate_id, label_ids, pic, describe }: MapForm) {
  const { title: titles, describe: texts, labels, pictures } = MapLimits
  if (isBlank(title)) return '请输入信息标题'
  if (title.length < titles[0]) return '信息标题需要超过2个字!'
  if (title.length > titles[1]) return '信息标题超长!'
  if (!msg_cate_id) return '请选择分类!'
  if (label_ids.length > labels) return `最多选择${labels}个标签!`
  if (pic.length > pictures) return `最多上传${pictures}张图片!`
  if (isBlank(describe)) return '请输入描述!'
  if (describe.length < texts[0]) return '描述太短了!'
  if (describe.length > texts[1]) return `描述最多${texts[1]}个字!`
  if (hasUnsupportedSymbol(title)) return '信息名称中存在不支持的表情字符!'
  if (hasUnsupportedSymbol(describe)) return '描述中存在不支持的表情字符!'
}

/** The latest message of somebody on the map, and where it was published. */
export interface MapNote {
  longitude: number
  latitude: number
  createtime: number
  cate_id: number
  cate_name: string
  title: string
}

/**
 * Others learn where somebody is within a square of so many degrees, some 150 m, and not where in it: enough to meet,
 * and too little to find a home.
 */
export const BLUR = 0.0015

/** Somebody on the map, and about where the phone was last. */
export interface PersonAround extends Pick<PublicProfile, 'waste_id' | 'gender' | 'nickname' | 'avatar'> {
  now_latitude: number
  now_longitude: number
  message: MapNote | ''
}

/** A message with all that it holds. */
export interface MapMessage extends MapNote {
  id: number
  /** The author. */
  waste_id: number
  uinfo: Pick<PublicProfile, 'waste_id' | 'avatar' | 'gender' | 'nickname'>
  describe: string
  label_ids: JsonText<MapLabel[]>
  pic: JsonText<MapPicture[]>
  /** How many like it. */
  thumb_number: number
}

const position = { longitude: degrees, latitude: degrees }
const unknown = z.literal('')

export const mapTalkCalls = {
  /** Tells where the user is, and answers who is around, the nearest first. The user is among them. */
  'map/around': call<PersonAround[]>()(position),
  'map/catelist': call<typeof mapCategories>()({}),
  /** Publishes a message at a place, by default where the user was last. Answers the user as "map/around" would. */
  'map/addinfo': call<PersonAround>()({
    purchase_id: purchaseId,
    title: text,
    msg_cate_id: whole,
    label_ids: listOf(z.object({ id: whole })),
    pic: listOf(picture),
    describe: prose,
    longitude: z.union([degrees, unknown]),
    latitude: z.union([degrees, unknown]),
    /** The user has marked this place, away from where the phone is. Others may send their own. */
    is_marked: flag.default(0),
    address: text.max(300).default(''),
    city_code: text.max(20).default(''),
  }),
  /** Somebody's latest message. */
  'map/detail': call<MapMessage>()({ ta_waste_id: wasteId }),
}
