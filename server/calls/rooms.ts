import { and, desc, eq, inArray, isNotNull, isNull, ne, sql } from 'drizzle-orm'
import { RoomGroup } from '#contract/roomRoles'
import { roomCalls, RoomTemplate } from '#contract/rooms'
import { accepted, Refusal } from '../answer'
import { bucketPlaceOf, placeOf } from '../media/addresses'
import { pageOf } from '../queries'
import { expectUser } from '../rules/account/accounts'
import { isWithinReach } from '../rules/people/blocks'
import { otherAnchors, suggestions } from '../rules/room/anchors'
import { endVoice, startVoice } from '../rules/room/microphones'
import { once } from '../rules/money/purchases'
import { allowSpeaking, ban, say } from '../rules/room/roomPeople'
import { expectRoom, expectStaff, roleIn, roomPage, roomRecord, allRooms } from '../rules/room/rooms'
import { tellBan, tellChange } from '../rules/room/roomState'
import { expectRecord, voiceTime } from '../rules/room/voiceRecords'
import { makeWish } from '../rules/wishes'
import { type Context, serve } from '../serve'
import { games } from '../tables/games'
import { room_categories, room_staff, room_stays, rooms as roomTable } from '../tables/rooms'

/** A room as its staff has just changed it. */
const changed = ({ db, user, origin }: Context, room_num: number) =>
  roomRecord(expectRoom(db, user, room_num), origin)

/** The wish wall has a page of its own. */
const isListed = ne(room_categories.template_id, RoomTemplate.wish)

const isAboutGames = (is_card_use: number) => (is_card_use ? isNotNull : isNull)(room_categories.game_id)

export const rooms = serve(roomCalls, {
  'soundroom/homecatelist': ({ db }, { is_card_use, ...paging }) =>
    pageOf(
      db,
      db
        .select({
          id: room_categories.id,
          title: room_categories.title,
          image: room_categories.image,
          template_id: room_categories.template_id,
          cate_logo: sql<string>`ifnull(${games.cate_logo}, '')`,
        })
        .from(room_categories)
        .leftJoin(games, eq(games.id, room_categories.game_id))
        .where(and(isAboutGames(is_card_use), isListed))
        .orderBy(room_categories.id),
      paging,
    ),

  'soundroom/roomlist': (context, { room_id, cateid, is_card_use, keywords, search_roomid, ...paging }) => {
    if (room_id) return otherAnchors(context, room_id, suggestions.any, paging)
    const where = and(
      isListed,
      isWithinReach(context.db, context.user.id),
      cateid ? eq(roomTable.category_id, cateid) : undefined,
      is_card_use === undefined ? undefined : isAboutGames(is_card_use),
      keywords ? sql`instr(lower(${roomTable.title}), lower(${keywords}))` : undefined,
      search_roomid ? eq(roomTable.room_num, Number(search_roomid) || 0) : undefined,
    )
    // Where somebody has come last, somebody may still be.
    const latest = allRooms(context.db).where(where).orderBy(desc(roomTable.visited_at), roomTable.room_num)
    return roomPage(context, latest, paging)
  },

  'zuser/myroom': (context, { cateid, ...paging }) => {
    const own = context.db
      .select({ room_num: room_staff.room_num })
      .from(room_staff)
      .where(
        and(
          eq(room_staff.user_id, context.user.id),
          inArray(room_staff.group_id, [RoomGroup.owner, RoomGroup.manager]),
        ),
      )
    const where = and(
      inArray(roomTable.room_num, own),
      cateid ? eq(roomTable.category_id, cateid) : undefined,
    )
    return roomPage(context, allRooms(context.db).where(where).orderBy(roomTable.room_num), paging)
  },

  'soundroom/getrole': ({ db, user }, { room_num }) => roleIn(db, room_num, user) ?? {},

  'soundroom/getroominfo': ({ db, user, origin }, { room_id }) =>
    roomRecord(expectRoom(db, user, room_id), origin),

  'soundroom/statisticaltime': ({ db, user, now }, { id, room_num }) => {
    expectRoom(db, user, room_num)
    if (id === '')
      return db
        .insert(room_stays)
        .values({ room_num, user_id: user.id, start_time: now })
        .returning({ id: room_stays.id })
        .get().id
    db.update(room_stays)
      .set({ end_time: now })
      .where(and(eq(room_stays.id, id), eq(room_stays.user_id, user.id)))
      .run()
    return id
  },

  'soundroom/addcomment': (context, { room_num, text, images, type, pic, purchase_id }) => {
    once(context, purchase_id, () => {
      if (type) return makeWish(context, text, pic || undefined)
      say(context, context.user, room_num, text, placeOf(images, context.origin))
      return room_num
    })
  },

  'voice/startaudio': (work, { room_num }) => {
    const { id, wheat_num } = startVoice(work, work.user, room_num, work.token)
    return { id, wheat_num }
  },

  'voice/endaudio': (work, { voice_id }) => {
    const { room_num, end_time } = expectRecord(work.db, work.user, voice_id)
    // Asked late or twice, it must not close the next one.
    if (!end_time) endVoice(work, work.user, room_num)
  },

  'soundroom/allowtime': (work, { room_num }) => voiceTime(work, work.user, room_num),

  'soundroom/speak': (context, { room_id, type, waste_id }) => {
    allowSpeaking(context, context.user, expectUser(context.db, waste_id), room_id, type === 1)
    return changed(context, room_id)
  },

  'soundroom/debar': (context, { room_id, waste_id }) => {
    const member = expectUser(context.db, waste_id)
    if (member.id === context.user.id) throw new Refusal('不能禁止自己进入房间')
    ban(context, context.user, member, room_id)
    tellBan(context, room_id, member)
    return accepted('已禁入房间', changed(context, room_id))
  },

  'soundroom/useroombj': (work, { room_num, room_bj }) => {
    const { db, user, origin } = work
    expectStaff(db, user, room_num)
    const kept = room_bj.map((item) => ({
      ...item,
      url: bucketPlaceOf(item.url, origin),
      toppic: bucketPlaceOf(item.toppic, origin),
    }))
    db.update(roomTable).set({ room_bj: kept }).where(eq(roomTable.room_num, room_num)).run()
    tellChange(work, room_num)
  },
})
