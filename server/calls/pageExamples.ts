import { SQL, sql } from 'drizzle-orm'
import { encodeQR } from 'qr'
import type { PageExample } from '#contract/desk'
import { Refusal } from '../answer'
import { addressOf } from '../media/addresses'
import { changesLeft } from '../rules/profileChanges'
import type { OpenContext } from '../serve'
import { categoryTree, shops } from '../shop/catalogue'
import { pddGoods } from '../shop/pinduoduo'
import { banners } from '../shop/showcase'
import type { User } from '../tables/users'

// With what the desk opens the pages that show nothing by themselves: with something that is there for their user.

type Opening = OpenContext & { user: User }
/** Named values, or a query whose columns have their names. */
type Values = SQL | Record<string, string | number>

const goods = shops.pdd.all.find(({ isGone }) => !isGone)!
const { sign, sku } = goods
const category = categoryTree[0]!
const { id, name } = category.subcategories[0]!
const subcategory = { subcid: id, subcname: name, parent_id: category.id }
const likeness = JSON.stringify({ goods_sign_list: [sign], limit: '20', offset: 0, channel_type: '3' })
const banner = banners[0]!
const code = `data:image/svg+xml,${encodeURIComponent(encodeQR(sign, 'svg'))}`

/** Whom the user has talked to last, or else anybody. */
const friendOf = (me: number) => sql`
  users where id <> ${me}
  order by (
    select max(id) from letters where users.id in (initiate_id, accept_id) and ${me} in (initiate_id, accept_id)
  ) desc`

const queries = ({ user, user: { id: me }, origin, ...work }: Opening): Record<string, Values> => ({
  'pages/chat/red-packet': sql`
    select red_packets.id as redpacket_id, secret_code from red_packets join members using (session_code)
    where user_id = ${me}`,
  'pages/common/readagree': { url: `${origin}/policy/wenlo-tixian.html` },
  'pages/crowdqrcode/crowdqrcode': sql`
    select session_code, crowd_logo, crowd_name from crowds join members using (session_code) where user_id = ${me}`,
  'pages/detail/jd_detail': { skuid: sku },
  'pages/jtt/jt_catlist': subcategory,
  'pages/jtt/jt_detail': { skuIds: sku },
  'pages/jtt/jt_likelist': { goods_id: sku },
  'pages/jtt/jt_search_detail': { skuIds: sku },
  'pages/jtt/jt_search_sharefriend': { goodsId: sku, code },
  'pages/jtt/jt_sharefriend': { goodsId: sku, code },
  'pages/orders/mentor-server': sql`
    select card_id as cid from mentors join game_cards on game_cards.id = card_id
    where state = 5 and user_id <> ${me}`,
  'pages/orders/mentor-server-score': sql`select order_code from mentor_orders where ${me} in (buyer_id, mentor_id)`,
  'pages/product/catList': { cat_id: id, cat_name: name, parent_cat_id: category.id },
  'pages/product/likeList': { param: likeness },
  'pages/product/product': { goods_sign: sign },
  'pages/product/sharefriend': {
    param: JSON.stringify({ ...pddGoods({ origin, now: work.now }, goods), platform: 'pdd' }),
    code,
  },
  'pages/publish/topic': sql`select id, title from topics`,
  'pages/publish/videolist': sql`select id as vid from videos where approved`,
  'pages/set/rule': { code: 'policy' },
  'pages/task/ts_detail': sql`select id from reward_tasks`,
  'pages/task/vq-task-detail': sql`select task_code as code from tasks order by user_id = ${me}`,
  'pages/task/vq-task-examine': sql`select task_code as code from tasks order by user_id <> ${me}`,
  'pages/task/vq-task-examine-detail': sql`
    select order_sn as code, 'illustrate' as type from task_orders join tasks on tasks.id = task_id
    where illustrate <> '' and ${me} in (tasks.user_id, task_orders.user_id)`,
  'pages/tb/tb_active': { topicId: 1, title: banner.title, burl: addressOf(banner.picture, origin) },
  'pages/tb/tb_catlist': subcategory,
  'pages/tb/tb_detail': { id: sku },
  'pages/user/apply-mentor': sql`select card_id as param from mentors where state = 5`,
  'pages/user/viewuser': sql`select waste_id as uid from ${friendOf(me)}`,
  'pages/user/wallet-detail': { code: 'account_money' },
  'pages/userinfo/changebio': { bio: user.bio, number: changesLeft(work, user, 'bio') },
})

/** The room that somebody has entered last, so that two phones meet there. */
const roomOf = (template: number) => sql`
  json_object('room_num', (
    select room_num from rooms join room_categories on room_categories.id = category_id
    where template_id = ${template} order by visited_at desc
  ))`

/** What pages find in the phone's storage, as JSON. */
const records = ({ user: { id: me, waste_id } }: Opening): Record<string, Values> => {
  const friend = friendOf(me)
  const post = sql`select id as square_article_id from articles where is_all = 1`
  return {
    'pages/chat/chatbox': sql`
      select json_object(
        'obj_id', waste_id, 'obj_avatar', avatar, 'obj_nickname', nickname, 'session_code', 0, 'code', 'chat'
      ) as chat_record from ${friend}`,
    'pages/chat/crowdchat': sql`
      select json_object(
        'session_code', session_code, 'crowd_name', crowd_name, 'crowd_logo', crowd_logo, 'code', 'crowd_chat',
        'crowd_user_number', (select count(*) from members where session_code = crowds.session_code)
      ) as crowd_chat_record from crowds join members using (session_code) where user_id = ${me}`,
    'pages/chat/recive-sound-talk': sql`
      select json_object(
        'initiate_waste_id', waste_id, 'initiate_avatar', avatar, 'initiate_nickname', nickname,
        'accept_waste_id', ${waste_id}, 'state', 0
      ) as private_chat from ${friend}`,
    'pages/room/soundroom': sql`select ${roomOf(1)} as room_info`,
    'pages/room/soundroomchat': sql`select ${roomOf(3)} as room_chit_chat`,
    'pages/room/soundroompodcast': sql`select ${roomOf(4)} as room_info`,
    'pages/room/soundroomsolo': sql`select ${roomOf(0)} as room_info_solo`,
    'pages/room/soundroomsong': sql`select ${roomOf(2)} as room_info_song`,
    'pages/square/detail': post,
    'pages/square/mpdetail': post,
    'pages/square/videodetail': sql`select id as play_video_id from videos where approved`,
  }
}

/** What a page of the app is opened with to show something. Most need nothing. */
export function examplePage(opening: Opening, path: string): PageExample {
  // To a row that is asked for alone, the driver adds how long it has taken.
  const first = (rows: SQL) => {
    const [row] = opening.db.all<Record<string, string | number>>(sql`${rows} limit 1`)
    if (!row) throw new Refusal('This user has nothing to show there yet. Try it as linxiaoxi.')
    return row
  }
  const find = (values: Values = {}) => (values instanceof SQL ? first(values) : values)
  return { query: find(queries(opening)[path]), stored: find(records(opening)[path]) }
}
