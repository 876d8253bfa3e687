import { and, eq, gt, ne } from 'drizzle-orm'
import { expect, it } from 'vitest'
import { caller, examplesOf, tryCall } from '../../callExamples'
import { appCalls } from '../../calls'
import { transact, type Work } from '../../database'
import { seed } from '../../seed/seed'
import { openSession } from '../../sessions'
import { type User, users } from '../../tables/users'
import { createWorld } from '../../world'
import { SERVICE, userByAccount } from '../account/accounts'
import { closeAccount } from '../account/closing'
import { block } from './blocks'

/** All calls whose answers still name others of the sample world, after each of them has done something to the caller. */
function naming(nameOf: (other: User) => string[], happen: (work: Work, other: User, user: User) => unknown) {
  const { db } = createWorld()
  seed(db)
  const user = userByAccount(db, caller)!
  const isOther = and(ne(users.id, user.id), gt(users.waste_id, SERVICE))
  const others = db.select().from(users).where(isOther).all()
  const token = transact(db, (work) => {
    for (const other of others) happen(work, other, user)
    return openSession(work, user)
  })
  const names = others.flatMap(nameOf)
  return [...appCalls].flatMap(([path, endpoint]) => {
    const answers = examplesOf(path, endpoint.call).map(
      ({ sent }) => tryCall(db, token, endpoint, sent).answer,
    )
    return answers.some((answer) => names.some((name) => answer.includes(name))) ? [path] : []
  })
}

const numbers = ({ waste_id }: User) => [`:${waste_id}`, `"${waste_id}"`]

/** What names people whom the user can't reach, by the reason. All other lists and matches leave them out. */
const exceptions = {
  'has been asked for by its number': `
    letter/chatadd letter/objuser soundroom/debar soundroom/getroominfo soundroom/speak ucenter/creation
    ucenter/userview ucenter/viewother video/videoinfo`,
  'has happened already': `
    letter/chatinfo letter/index order/giftrecord ucenter/myrecommend ucenter/viewarticlegift ucenter/viewgift`,
  'tells of a place where both are': `
    letter/crowdchatinfo letter/crowdinfo soundroom/giftlist soundroom/orderlist zuser/myroom`,
  'ranks the same people for everybody': 'games/xxlranklist task/ranking',
}
/** Youth mode hides people, not what they have published, nor from those who follow them. */
const ofMinors = `
  article/square article/topiclist article/youngsquare video/pagelist video/randvideolist
  favorite/mecare ucenter/mycare ucenter/same`

const listed = (...texts: string[]) => texts.flatMap((text) => text.trim().split(/\s+/)).sort()

it('brings nobody together whom a block parts', () => {
  expect(naming(numbers, block).sort()).toEqual(listed(...Object.values(exceptions)))
})

it('offers nobody who is in youth mode', () => {
  const protect = ({ db }: Work, { id }: User) =>
    db.update(users).set({ young_type: 1 }).where(eq(users.id, id)).run()
  expect(naming(numbers, protect).sort()).toEqual(
    listed(...Object.values(exceptions), ofMinors).filter((path) => path !== 'letter/chatadd'),
  )
})

it('names nobody any more who has closed the account', () => {
  // The songs on offer are no accounts.
  expect(naming(({ nickname }) => [nickname], closeAccount)).toEqual(['soundroom/songcategory'])
})
