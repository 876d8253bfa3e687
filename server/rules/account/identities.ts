/*
 * Keeps what a user sends to prove their identity, from submission through an operator's decision
 * to removal. The texts and photo names lie in `identities`, one row per user, while the progress
 * lies in `users.real_authentication`. A submission stores the row, sets the user to waiting and
 * asks the operator, whose answer comes back through `decide` as verified or refused.
 */
import { and, eq, inArray } from 'drizzle-orm'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { forgetCards, hideCards, isCard, isUploadOfAnother } from '../../media/cards'
import type { PendingDecision } from '../../tables/decisions'
import { identities } from '../../tables/identities'
import { type User, users } from '../../tables/users'
import { askOperator, because, tellOutcome } from '../operator'
import { decipher, encipher } from './passwords'

/** The states of `real_authentication`. */
const state = { refused: -1, none: 0, waiting: 1, verified: 2 }

type Identity = Omit<typeof identities.$inferSelect, 'user_id'>

/**
 * Enciphered like a sent text, so that readers can decipher the fields without a special case for
 * users who have no row.
 */
const none = encipher('')
const nothing: Identity = { card_name: none, card_number: none, front_card: '', back_card: '' }

/** What the user has sent; empty texts before that. */
export function identityOf(db: Database, user_id: number): Identity {
  const sent = db.select().from(identities).where(eq(identities.user_id, user_id)).get()
  if (!sent) return nothing
  const { user_id: _, ...identity } = sent
  return identity
}

const photosOf = ({ front_card, back_card }: Identity) => [front_card, back_card]

export function submitIdentity(work: Work, user: User, identity: Identity) {
  const { db, afterwards } = work
  // `decipher` gives undefined for a text it can't read, so that is refused just like a blank one.
  if (!decipher(identity.card_name)?.trim()) throw new Refusal('请输入您的真实姓名')
  if (!decipher(identity.card_number)?.trim()) throw new Refusal('请输入您的身份证号')
  if (!identity.front_card) throw new Refusal('请上传身份证正面照')
  if (!identity.back_card) throw new Refusal('请上传身份证反面照')

  // Read before the upsert below overwrites the row: both the ownership test and the cleanup need
  // the earlier photos.
  const before = photosOf(identityOf(db, user.id))
  const photos = photosOf(identity)
  // Whoever learns the name of somebody's photo can't get it by that, nor wait until it is one of a card.
  const isForeign = (photo: string) =>
    isUploadOfAnother(db, user.id, photo) || (isCard(photo) && !before.includes(photo))
  if (photos.some(isForeign)) throw new Refusal('请重新上传身份证照片')

  const open = and(eq(users.id, user.id), inArray(users.real_authentication, [state.none, state.refused]))
  // The condition is part of the update, so a user who is waiting or verified changes 0 rows and
  // is refused before the stored row is touched.
  if (!db.update(users).set({ real_authentication: state.waiting }).where(open).run().changes)
    throw new Refusal('你的资料正在审核或已通过审核')

  const row = { ...identity, user_id: user.id }
  db.insert(identities).values(row).onConflictDoUpdate({ target: identities.user_id, set: row }).run()
  askOperator(work, { kind: 'identity', user_id: user.id })
  afterwards(() => {
    hideCards(db, user.id, photos)
    // Photos sent again are kept: after [a, b], sending [a, c] forgets only b.
    forgetCards(before.filter((photo) => !photos.includes(photo)))
  })
}

/** To be called when an account is closed. */
export function forgetIdentity({ db, afterwards }: Work, user_id: number) {
  // The names must be read first, since they are gone with the row.
  const photos = photosOf(identityOf(db, user_id))
  db.delete(identities).where(eq(identities.user_id, user_id)).run()
  afterwards(() => forgetCards(photos))
}

export const identityCheck = {
  title: 'Identity check',
  accepting: 'verify the user',

  /** Deciphered only while an operator looks. */
  show(db: Database, { user_id }: PendingDecision) {
    const { card_name, card_number, front_card, back_card } = identityOf(db, user_id)
    return {
      lines: [`姓名：${decipher(card_name)}`, `身份证号：${decipher(card_number)}`],
      pictures: [front_card, back_card].map((photo) => `/desk/api/cards/${photo}`),
    }
  },

  // The row stays even after a refusal, so the user may submit again with the same photos.
  decide(work: Work, { user_id }: PendingDecision, accept: boolean, reason: string) {
    const real_authentication = accept ? state.verified : state.refused
    work.db.update(users).set({ real_authentication }).where(eq(users.id, user_id)).run()
    tellOutcome(work, user_id, {
      title: '实名认证',
      memo: accept ? '你的实名认证已通过' : `你的实名认证未通过，请修改后重新提交。${because(reason)}`,
      url: '/pages/set/authentication',
    })
  },
}
