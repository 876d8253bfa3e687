import { and, desc, eq } from 'drizzle-orm'
import { isBlank } from '#contract/titles'
import type { VoiceClip } from '#contract/upload'
import { LONGEST_WISH, type Wish, WISH_ROOM } from '#contract/wishes'
import { Refusal } from '../answer'
import { countUse } from '../limits'
import { addressOf, bucketPlaceOf, jsonOf } from '../media/addresses'
import { nodesOf } from '../media/typedText'
import { type Paging, uncountedPage } from '../queries'
import type { Context } from '../serve'
import { type User, users } from '../tables/users'
import { wishes } from '../tables/wishes'
import { nameOf } from './account/accounts'
import { isWithinReach } from './people/blocks'
import { expectRoom } from './room/rooms'

const secondsOf = ({ seconds }: VoiceClip) =>
  seconds.split(':').reduce((sum, part) => sum * 60 + Number(part), 0)

/** Puts a wish onto the wall, in words or spoken. */
export function makeWish(context: Context, text: string, clip?: VoiceClip) {
  const { db, user, now, origin } = context
  expectRoom(db, user, WISH_ROOM)
  if (!clip && isBlank(text)) throw new Refusal('请输入你的愿望！')
  // Phones count whole seconds, and what has begun of another one may have been rounded up.
  if (clip && secondsOf(clip) > LONGEST_WISH + 1) throw new Refusal(`语音愿望最长${LONGEST_WISH}秒！`)
  countUse({ posts: user.id })
  return db
    .insert(wishes)
    .values({
      user_id: user.id,
      createtime: now,
      text: clip ? '' : text,
      clip: clip && { ...clip, value: bucketPlaceOf(clip.value, origin) },
    })
    .returning({ id: wishes.id })
    .get().id
}

function wishRecord(wish: typeof wishes.$inferSelect, author: User, origin: string): Wish {
  const { waste_id, avatar, personal_center_bj } = author
  return {
    id: wish.id,
    waste_id,
    createtime: wish.createtime,
    use_voice: Number(!!wish.clip),
    user: { waste_id, avatar, personal_center_bj, nickname: nameOf(author) },
    describe: nodesOf(wish.text, origin),
    pic: wish.clip ? jsonOf(wish.clip, addressOf, origin) : '',
  }
}

export function wishPage({ db, user, origin }: Context, paging: Paging) {
  const newest = db
    .select({ wish: wishes, author: users })
    .from(wishes)
    .innerJoin(users, eq(users.id, wishes.user_id))
    .where(isWithinReach(db, user.id))
    .orderBy(desc(wishes.id))
  const page = uncountedPage(newest, paging)
  return { ...page, data: page.data.map(({ wish, author }) => wishRecord(wish, author, origin)) }
}

export function takeBackWish({ db, user }: Context, id: number) {
  const own = and(eq(wishes.id, id), eq(wishes.user_id, user.id))
  if (!db.delete(wishes).where(own).run().changes) throw new Refusal('愿望不存在或已被删除')
}
