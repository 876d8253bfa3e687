import { test } from '@playwright/test'
import { z } from 'zod'
import type { Call } from '#contract/call'
import { Refusal } from '../../server/answer'
import { appCalls } from '../../server/calls'
import { shop } from '../../server/calls/shop'
import { type Database, transact } from '../../server/database'
import { forgetUses } from '../../server/limits'
import { userByAccount } from '../../server/rules/account/accounts'
import { book } from '../../server/rules/money/ledger'
import type { Endpoint } from '../../server/serve'
import { openSession, userOfToken } from '../../server/sessions'
import { shops } from '../../server/shop/catalogue'
import { openGroup } from './crowd'

const ROUNDS = 5
const SHOWN = 8

/** Who owns the first rows, and somebody to write to, in the first conversation. */
const [caller, peer] = ['linxiaoxi', 100_006]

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

/** Tasks and orders that the crowd's copies make: a task to take, one that the caller has taken, a proof to examine. */
const [offered, taken, proven] = [
  { task_code: 'copy108' },
  { order_sn: 'copy103' },
  { order_sn: 'copy59687' },
]
const written = '&lt;p&gt;拍下现在的书桌，不用收拾'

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
  'task/gettask': [offered],
  'task/claimtasks': [offered],
  'task/applycomplete': [{ ...taken, illustrate: written }],
  'task/taskproof': [taken],
  'task/refuse': [{ ...proven, reasons: written }],
  'task/sureorder': [proven],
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

/** Several forms may be sent to one path. */
const formsOf = ({ fields }: Call) => (fields as z.ZodType as z.ZodUnion<z.ZodObject[]>).options

function guess({ shape }: z.ZodObject, given: Record<string, unknown>) {
  const fields = Object.entries(shape).map(([name, field]) => {
    const words = field instanceof z.ZodEnum ? field.options : []
    const values = name in given ? [given[name]] : [usual[name], ...anything, ...words]
    return [name, values.find((value) => z.safeParse(field, value).success)]
  })
  return Object.fromEntries(fields)
}

class Undo extends Error {}

/** Times a call, the fastest of some rounds, and undoes what it writes: each call finds the same world. */
function measure(db: Database, token: string, { call, handler }: Endpoint, sent: unknown) {
  const { data: fields } = call.fields.safeParse(sent)
  // What waits for something slow leaves the time to others.
  if (!fields || typeof handler !== 'function') return { time: 0, failure: new Refusal('') }
  const times: number[] = []
  let failure: unknown
  for (let round = 0; round < ROUNDS; round++) {
    forgetUses()
    const start = performance.now()
    try {
      transact(db, (work) => {
        try {
          const user = userOfToken(db, token)!
          JSON.stringify(
            handler({ ...work, user, token, origin: 'http://localhost', address: '', phone: '' }, fields),
          )
        } finally {
          times.push(performance.now() - start)
        }
        throw new Undo()
      })
    } catch (error) {
      if (!(error instanceof Undo)) failure = error
    }
  }
  return { time: Math.min(...times), failure }
}

test('calls', () => {
  test.slow()
  const db = openGroup()
  const token = transact(db, (work) => {
    const user = userByAccount(db, caller)!
    book(work, { to: user, cents: 1_000_000, reason: 'desk', memo: '' })
    return openSession(work, user)
  })
  const measures = [...appCalls, ...shop].flatMap(([path, endpoint]) =>
    formsOf(endpoint.call).flatMap((form) =>
      (chosen[path] ?? [{}]).map((given) => ({
        name: `${path} ${JSON.stringify(given).slice(1, -1)}`.trim(),
        ...measure(db, token, endpoint, guess(form, given)),
      })),
    ),
  )
  const slowest = measures.toSorted((one, other) => other.time - one.time).slice(0, SHOWN)
  console.log(
    'The slowest calls among 100,000 users, posts and letters:',
    slowest.map(({ name, time }) => `${name} ${time.toFixed(1)} ms`).join('; '),
  )
  const refused = measures.filter(({ failure }) => failure instanceof Refusal)
  console.log(
    'Not measured, as they refused, wait for something slow or need fields in `chosen`:',
    refused.map(({ name }) => name).join(', '),
  )
  // One that fails must not hide the times of all others.
  for (const { name, failure } of measures)
    if (failure && !(failure instanceof Refusal))
      console.log(
        `${name} failed. Is it the server, or do \`promises\` in crowd.ts lack something? ${failure}`,
      )
})
