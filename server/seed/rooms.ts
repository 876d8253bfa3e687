import { RoomGroup } from '#contract/roomRoles'
import { type RoomBackground, RoomTemplate } from '#contract/rooms'
import type { Work } from '../database'
import { SERVICE } from '../rules/account/accounts'
import { games } from '../tables/games'
import { room_categories, room_staff, rooms } from '../tables/rooms'
import { rowsOf } from '../textTable'
import { peopleByName } from './people'

/** Some are about the game of the same name. */
const categories = rowsOf('title template picture')`
  深夜聊天 | base    | moon-over-the-sea
  点唱台   | song    | my-music
  个人直播 | solo    | friday-night
  轻松闲聊 | chat    | coffee-break
  电台     | podcast | quiet-evening
  城市搭子 | base    | city-evening
  星海对决 | base    | game-on
  荒岛求生 | base    | camp
  街头扣篮 | solo    | match-day
  极速弯道 | base    | city-night
  萌宠小镇 | base    | my-cat
  月夜狼人 | base    | winter-lake
  自走棋盘 | base    | coffee-break
`

/**
 * The owner comes first among the staff. Whoever speaks pays so many star coins a minute; the staff pays half of it, and
 * others pay the staff ten times as much for a service, and 20 where speaking is free.
 */
const listed = rowsOf('number category title picture seats price staff describe')`
  32891 | 轻松闲聊 | 今天过得怎么样     | coffee-break      | 8  | 2 | linxiaoxi azhou xiayu  | 不管好不好，来说一说。
  10001 | 深夜聊天 | 睡不着的人来集合   | moon-over-the-sea | 8  | 1 | haoran xiayu nannan    | 不劝你早睡，只陪你说话。
  10002 | 深夜聊天 | 说晚安之前         | quiet-evening     | 8  | 1 | nannan linxiaoxi       | 每晚十一点，读三首诗。
  10003 | 深夜聊天 | 天台上的风         | city-night        | 10 | 1 | aqi beichen            | 下班的人都在这里。
  10004 | 深夜聊天 | 失眠互助会         | winter-lake       | 5  | 1 | haoran                 | 数羊也行，数星星也行。
  10005 | 深夜聊天 | 树洞               | lilac-hills       | 8  | 1 | laowu nannan           | 只听，不评价。
  10006 | 深夜聊天 | 讲一个小故事       | evening-lake      | 8  | 1 | muzi                   | 每人一个，真假不问。
  10007 | 深夜聊天 | 一个人吃夜宵       | ramen-night       | 8  | 1 | tangtang guoguo        | 一起吃，就不是一个人了。
  10008 | 深夜聊天 | 恋爱里的烦心事     | rose-lake         | 8  | 2 | linxiaoxi miantuan     | 说出来会好一点。
  10009 | 深夜聊天 | 考研自习室         | packed            | 10 | 1 | zhizhi                 | 安静两小时，聊天十分钟。
  10010 | 深夜聊天 | 雨声电台           | blue-sea          | 8  | 1 | xiayu                  | 广州又下雨了。
  10011 | 深夜聊天 | 猫奴夜话           | my-cat            | 8  | 1 | yuanyuan anan          | 橘子已经睡了。
  10012 | 深夜聊天 | 想家的时候         | autumn-lake       | 8  | 1 | xiaoman                | 说说你家乡的味道。
  10013 | 深夜聊天 | 看星星的人         | northern-lights   | 8  | 1 | beichen shanfeng       | 抬头，就是今晚的节目。
  10014 | 深夜聊天 | 慢慢说             | morning-hills     | 5  | 1 | shanfeng               | 院子里的狗也在听。
  10015 | 深夜聊天 | 老电影和爆米花     | red-lake          | 8  | 1 | muzi haoran            | 先别剧透。
  10016 | 深夜聊天 | 新来的坐这里       | flowers-for-you   | 8  | 1 | linxiaoxi              | 第一次来？打个招呼就好。
  10017 | 深夜聊天 | 二十五岁以后       | dunes             | 8  | 1 | azhou                  | 有人辞职，有人刚开始。
  10018 | 深夜聊天 | 茶凉了再走         | mid-autumn        | 6  | 1 | laowu jiangnan         | 水开了，人来了。
  10019 | 深夜聊天 | 把今天讲完         | sunset-together   | 8  | 1 | xiaoman                | 讲完就睡，谁也不许熬夜。
  10020 | 深夜聊天 | 值夜班的我们       | city-evening      | 8  | 1 | beichen dapeng         | 保安、护士、程序员，都来。
  10021 | 深夜聊天 | 凌晨两点的厨房     | summer-fruit      | 8  | 1 | miantuan               | 桂花米糕出锅了。
  10022 | 深夜聊天 | 安静待一会儿       | snow-peaks        | 8  | 1 | nannan                 | 不说话也可以。
  10023 | 深夜聊天 | 明天再努力         | coffee-break      | 8  | 1 | kaikai                 | 今天先到这里。
  20001 | 点唱台   | 糖糖点唱台         | my-music          | 10 | 0 | tangtang chenmo        | 排麦唱歌，跑调不罚
  20002 | 点唱台   | 老歌新唱           | friday-night      | 10 | 0 | chenmo tangtang        | 八十年代请上车。
  20003 | 点唱台   | 民谣在江边         | evening-lake      | 10 | 0 | tangtang xiayu         | 风很大，声音会飘过去。
  20004 | 点唱台   | 粤语十点半         | city-evening      | 10 | 0 | xiayu                  | 讲唔出，就唱出来。
  30001 | 个人直播 | 小溪的下午茶       | bubble-tea        | 8  | 0 | linxiaoxi              | 聊天，偶尔读信。
  30002 | 个人直播 | 糖糖唱给你听       | birthday          | 8  | 0 | tangtang               | 点歌请排队。
  30003 | 个人直播 | 鼓手的深夜练习     | red-lake          | 8  | 0 | chenmo                 | 邻居已经同意了。
  30004 | 个人直播 | 沐晴在海边         | rose-sea          | 8  | 0 | muqing                 | 今天的海很平。
  30005 | 个人直播 | 安安画头像         | good-dog          | 8  | 0 | anan                   | 一边画一边聊。
  32892 | 轻松闲聊 | 猜猜我在哪儿       | air-balloons      | 8  | 2 | azhou yifan            | 给三个提示。
  32893 | 轻松闲聊 | 周末去哪儿         | camp              | 8  | 2 | azhou shanfeng         | 一起做计划。
  32894 | 轻松闲聊 | 吃货地图           | sushi             | 10 | 1 | guoguo zhizhi miantuan | 只推荐自己吃过的。
  40001 | 电台     | 睡前读一首         | sunset-sail       | 8  | 0 | nannan                 | 每天一首，不多不少。
  40002 | 电台     | 老吴说茶           | mid-autumn        | 6  | 0 | laowu jiangnan         | 茶怎么泡都好喝。
  50001 | 城市搭子 | 成都饭搭子         | hot-pot           | 8  | 1 | azhou yuanyuan         | 玉林那家，报我名字没用。
  50002 | 城市搭子 | 杭州骑行           | morning-hills     | 8  | 1 | aqi linxiaoxi          | 六点一到就出发。
  50003 | 城市搭子 | 上海看展           | flowers-for-you   | 8  | 1 | anan muzi              | 周末，免费的优先。
  50004 | 城市搭子 | 武汉过早           | burger-time       | 8  | 1 | zhizhi                 | 热干面要趁热。
  60001 | 星海对决 | 八点老地方         | game-on           | 5  | 1 | kaikai dalei           | 差两个。
  60002 | 星海对决 | 不怪队友           | friday-night      | 5  | 1 | dalei kaikai           | 输了一起笑。
  60003 | 月夜狼人 | 狼人杀闭眼         | city-night        | 10 | 1 | anan haoran            | 天黑了。
  60004 | 星海对决 | 萌新收留处         | my-cat            | 8  | 1 | guoguo                 | 不会也没关系。
  60005 | 街头扣篮 | 大雷的球场         | match-day         | 8  | 0 | dalei                  | 聊聊昨晚谁没回防
  60006 | 荒岛求生 | 落地先捡枪         | camp              | 5  | 1 | beichen azhou          | 四缺一，听指挥。
  60007 | 荒岛求生 | 苟到决赛圈         | dunes             | 5  | 1 | muqing kaikai          | 不慌，不抢，不回头。
  60008 | 极速弯道 | 弯道不减速         | city-evening      | 8  | 1 | guoguo yifan           | 跑五局，请一杯奶茶。
  60009 | 极速弯道 | 一路顺风车队       | sunset-sail       | 8  | 1 | yifan                  | 新手坐后排。
  60010 | 萌宠小镇 | 来我家偷菜         | good-dog          | 8  | 1 | zhizhi yuanyuan        | 互相串门，留点给我。
  60011 | 萌宠小镇 | 橘子大王驾到       | my-cat            | 8  | 1 | yuanyuan               | 十二级小镇参观团。
  60012 | 月夜狼人 | 新手村第一夜       | moon-over-the-sea | 10 | 1 | nannan anan            | 慢慢说，没人催你。
  60013 | 自走棋盘 | 落子无悔           | coffee-break      | 8  | 1 | muzi kaikai            | 嘴上说不悔。
  60014 | 自走棋盘 | 老吴的残局         | mid-autumn        | 8  | 1 | laowu jiangnan         | 边喝茶边下。
  60015 | 街头扣篮 | 深夜投篮练习       | red-lake          | 8  | 0 | dapeng                 | 投进一个，少跑一圈。
  60016 | 星海对决 | 中路雨停了         | rose-sea          | 5  | 1 | xiayu kaikai           | 缺打野，八点开
`

/** Pictures and videos behind some of the rooms, by their numbers. The first one is in use. */
const backgrounds: Record<string, string> = {
  32891: 'video:sunset-sail evening-lake lilac-hills',
  32893: 'camp mountain-lake',
  10001: 'moon-over-the-sea northern-lights city-night',
  10002: 'city-night winter-lake',
  10003: 'city-evening city-night',
  10006: 'video:mountain-lake evening-lake',
  10008: 'rose-lake',
  10013: 'northern-lights camp',
  10017: 'sunset-together dunes',
  20001: 'red-lake',
  20003: 'evening-lake',
  30001: 'sunset-sail rose-sea',
  30004: 'rose-sea blue-sea',
  40001: 'winter-lake moon-over-the-sea',
  50002: 'morning-hills',
}

const backgroundsOf = (number: string): RoomBackground[] =>
  (backgrounds[number]?.split(' ') ?? []).map((word, place) => {
    const [name, isVideo] = word.split(':').toReversed()
    const toppic = `pictures/${name}.jpg`
    return {
      type: isVideo ? 'video' : 'image',
      url: isVideo ? `videos/${name}.mp4` : toppic,
      tem_id: '',
      isUse: place ? 0 : 1,
      toppic,
    }
  })

export function seedRooms({ db, now }: Work) {
  const known = db.select().from(games).all()
  const added = categories.map(({ title, template, picture }) => {
    const template_id = RoomTemplate[template as keyof typeof RoomTemplate]
    const game_id = known.find((game) => game.title === title)?.id
    const category = { title, template_id, image: `oss/pictures/${picture}.jpg`, game_id }
    return db.insert(room_categories).values(category).returning().get()
  })

  /** How many rooms a category has so far: the hall lists the newest visits first, and shows something of everything. */
  const turns = new Map<number, number>()
  const people = peopleByName(db)
  // Whoever has taken a sample account's name away leaves the room to the service.
  const service = [...people.values()].find(({ waste_id }) => waste_id === SERVICE)!
  for (const { number, category, title, picture, seats, price, staff, describe } of listed) {
    const [room_num, cents] = [Number(number), Number(price) * 100]
    const { id: category_id } = added.find((one) => one.title === category)!
    const pic = `pictures/${picture}.jpg`
    const turn = (turns.get(category_id) ?? 0) + 1
    turns.set(category_id, turn)
    db.insert(rooms)
      .values({
        room_num,
        category_id,
        title,
        describe,
        pic,
        wheat_num: Number(seats),
        use_wheat_money: cents,
        room_bj: backgroundsOf(number),
        visited_at: now - turn * 3600 - category_id,
      })
      .run()
    for (const [place, username] of staff.split(' ').entries()) {
      const { id: user_id } = people.get(username) ?? service
      const group_id = place ? RoomGroup.manager : RoomGroup.owner
      db.insert(room_staff)
        .values({ room_num, user_id, group_id, use_wheat_money: cents / 2, unit_price: (cents || 200) * 10 })
        .onConflictDoNothing()
        .run()
    }
  }
}
