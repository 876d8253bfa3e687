import { z } from 'zod'
import type { Call } from '#contract/call'
import { Refusal } from './answer'
import { type Database, transact } from './database'
import { forgetUses } from './limits'
import type { Endpoint } from './serve'
import { userOfToken } from './sessions'
import { shops } from './shop/catalogue'

// What every call can be asked in the sample world, so that tests and measurements go through all of them.

/** Who owns the first rows, and somebody to write to, in the first conversation. */
export const caller = 'linxiaoxi'
const peer = 100_006

/** What calls are sent, by the names of their fields. Other fields get the first of `anything` that they take. */
const usual: Record<string, unknown> = {
  waste_id: peer,
  obj_waste_id: peer,
  chat_obj_waste_id: peer,
  target_id: peer,
  session_code: 1,
  room_num: 10_002,
  room_id: 10_002,
  article_id: 5,
  gift_id: 'tea',
  memo: '你好',
  money: 10,
}
const anything = [undefined, 1, '1', 0, []]

/** A group that the caller talks in. */
const crowd = { session_code: 8 }

export const written = '&lt;p&gt;拍下现在的书桌，不用收拾'

/** Fields that choose between lists, or that can't be guessed. */
const chosen: Record<string, Record<string, unknown>[]> = {
  'ucenter/same': [
    {},
    { code: 1 },
    { code: 1, page: 50 },
    { code: 2 },
    { code: 3 },
    { keywords: '小' },
    { keywords: '查无此人' },
  ],
  'article/square': [
    {},
    { page: 500 },
    { type: 1 },
    { type: 2, cityname: '杭州市' },
    { type: 2, cityname: '查无此城' },
    { main_type: 1 },
  ],
  'article/carecates': [{ cates: [{ id: 1 }] }],
  'comment/add': [{ article_id: 1, describe: [{ name: 'div', children: [{ name: 'text', text: '好看' }] }] }],
  'comment/thumbs': [{ comment_id: 1, type: 'add' }],
  'comment/del': [{ id: 13 }],
  'letter/crowdinfo': [crowd],
  'letter/joincrowd': [{ session_code: 5 }],
  'letter/invitecrowd': [{ ...crowd, ids: [100_009] }],
  'letter/crowdchatinfo': [crowd],
  'letter/crowdchatadd': [crowd],
  'zuser/addfeedback': [{ session_code: 0, title: '夜间模式' }],
  'label/moodlist': [{}, { keyword: '看' }],
  'article/catelist': [{}, { code: 'self' }, { title: '看' }],
  'letter/crowdlist': [
    {},
    { heat: 1 },
    { heat: 2 },
    { mood_id: 1 },
    { mood_id: 1, heat: 1 },
    { keyword: '开' },
    { crowd_code: '440305' },
  ],
  'mentor/homecatelist': [{ category_id: 7 }],
  'letter/createcrowd': [
    { title: '羽毛球', label_ids: [{ id: 1 }], area_code: '420103', describe: '每周三晚上打球' },
  ],
  'ucenter/adduserinterest': [{ interest: [{ id: 1 }, { id: 2 }] }],
  'order/orderlist': [1, 2, 3, 5].flatMap((code) => [0, 1].map((in_out) => ({ code, in_out }))),
  'map/around': [{ longitude: 120.1, latitude: 30.2 }],
  'soundroom/addcomment': [{ room_num: 33_189, text: '看海', use_voice: 0, pic: '' }],
  'task/tasklist': [{}, { category_id: 8 }, { orderby: 'money' }, { orderby: 'createtime', page: 50 }],
  'task/mytasklist': [{ in_out: 0 }, { in_out: 1 }],
  'task/addtask': [
    {
      task_title: '拍一张桌子',
      task_number: '5',
      task_unit_money: '2',
      category_id: 8,
      category_memo: '',
      task_direction: written,
    },
  ],
  'mzktask/apply': [{ id: 2 }],
  'mzktask/taskadd': [{ task_id: 8, form_remark: '好了' }],
  'payed/payorder': [{ trade_no: '202605011200007' }],
  'jtt/jttgoodslink': [{ gid: shops.jtt.all[0]!.sku }],
  'vendor/details': [{ goods_sign: 'headphones-1' }],
  'vendor/search': [{ keyword: '耳机' }, { keyword: '查无此物' }],
  'vendor/index': [{}, { goods_sign_list: ['headphones-1'] }],
  'jtt/jttgoodslist': [{}, { eliteId: 'sift', goods_type: 8 }],
  'jtt/jtttodaytop': [{ eliteId: 'discountReal' }],
  'dataoke/tbrubbishsearch': [{ keyWords: '耳机' }],
  'ucenter/atlasrefresh': [{}, { gender: 2 }, { gender: 2, area: 1 }],
  'ucenter/delistinglist': [{}, { keyword: '查无此人' }, { start_year: '1900-01-01' }],
  'letter/sendpaper': [{ type: 1, paper: '你好' }],
  'map/detail': [{ ta_waste_id: 100_001 }],
  'map/addinfo': [
    { title: '一起爬山', msg_cate_id: 5, describe: '周六早上六点', longitude: 120.14, latitude: 30.25 },
  ],
  'ucenter/usersound': [
    { user_sound: { type: 'audio', value: 'sound/a.webm', seconds: '00:00:05', audioPlay: true } },
  ],
}

function guess({ shape }: z.ZodObject, given: Record<string, unknown>) {
  const fields = Object.entries(shape).map(([name, field]) => {
    const words = field instanceof z.ZodEnum ? field.options : []
    const values = name in given ? [given[name]] : [usual[name], ...anything, ...words]
    return [name, values.find((value) => z.safeParse(field, value).success)]
  })
  return Object.fromEntries(fields) as Record<string, unknown>
}

/** One for each form that a path takes and each choice of its fields; `choices` are those of another world. */
export const examplesOf = (path: string, { fields }: Call, choices = chosen[path] ?? [{}]) =>
  (fields as z.ZodType as z.ZodUnion<z.ZodObject[]>).options.flatMap((form) =>
    choices.map((given) => ({
      name: `${path} ${JSON.stringify(given).slice(1, -1)}`.trim(),
      sent: guess(form, given),
    })),
  )

class Undo extends Error {}

/** Answers a call as JSON, and undoes what it writes: each finds the same world. */
export function tryCall(db: Database, token: string, { call, handler }: Endpoint, sent: unknown) {
  const { data: fields } = call.fields.safeParse(sent)
  // What waits for something slow leaves the time to others.
  if (!fields || typeof handler !== 'function') return { answer: '', time: 0, failure: new Refusal('') }
  forgetUses()
  const start = performance.now()
  const result = { answer: '', time: 0, failure: undefined as unknown }
  try {
    transact(db, (work) => {
      try {
        const user = userOfToken(db, token)!
        const context = { ...work, user, token, origin: 'http://localhost', address: '', phone: '' }
        result.answer = JSON.stringify(handler(context, fields)) ?? ''
      } finally {
        result.time = performance.now() - start
      }
      throw new Undo()
    })
  } catch (error) {
    if (!(error instanceof Undo)) result.failure = error
  }
  return result
}
