import { expect, it } from 'vitest'
import { fromJson } from '#contract/jsonText'
import { transact } from '../database'
import { createCrowd } from '../rules/crowds'
import type { User } from '../tables/users'
import { createWorld } from '../world'

function createGroup() {
  const world = createWorld()
  const [mei, bo, lin] = ['小美', '阿波', '小林'].map((nickname) => world.person({ nickname })) as [
    User,
    User,
    User,
  ]
  const given = { crowd_name: '周末爬山', crowd_logo: 'pictures/camp.jpg' }
  const { session_code } = transact(world.db, (work) => createCrowd(work, mei, given))
  const names = async (viewer: User) => {
    const { data } = await world.as(viewer).call('letter/crowdinfo', { session_code })
    return data!.members.map(({ user }) => user.nickname)
  }
  const invitations = async (viewer: User, other: User) => {
    const asked = { obj_waste_id: other.waste_id, session_code: 0 }
    const { data } = await world.as(viewer).call('letter/chatinfo', asked)
    return data!.data.map(({ share_msg }) => fromJson(share_msg))
  }
  return { ...world, mei, bo, lin, session_code, names, invitations }
}

it('invites by a letter, whose reader joins once', async () => {
  const { as, wait, mei, bo, session_code, names, invitations } = createGroup()
  const ids = [bo.waste_id, bo.waste_id]
  expect(await as(mei).call('letter/invitecrowd', { session_code, ids })).toMatchObject({ code: 1 })
  const invitation = { scene: 'crowd_invite', title: '周末爬山', crowd_session_code: session_code }
  expect(await invitations(bo, mei)).toMatchObject([invitation])
  expect(await names(bo)).toEqual(['小美'])

  wait(1)
  const asked = { session_code, obj_waste_id: mei.waste_id }
  await Promise.all([as(bo).call('letter/joincrowd', asked), as(bo).call('letter/joincrowd', asked)])
  expect(await names(bo)).toEqual(['小美', '阿波'])

  await as(mei).call('letter/invitecrowd', { session_code, ids })
  expect(await invitations(bo, mei)).toHaveLength(1)
})

it('takes only groups for groups, and invitations only from members', async () => {
  const { as, mei, bo, lin, session_code, invitations } = createGroup()
  const invite = { session_code, ids: [lin.waste_id] }
  expect(await as(bo).call('letter/invitecrowd', invite)).toMatchObject({ code: 0 })
  expect(await invitations(lin, bo)).toEqual([])

  const letter = { obj_waste_id: bo.waste_id, session_code: 0, memo: '你好' }
  const { data } = await as(mei).call('letter/chatadd', letter)
  const talk = { session_code: data!.session_code }
  for (const path of ['letter/crowdinfo', 'letter/joincrowd'] as const)
    expect(await as(lin).call(path, talk)).toMatchObject({ code: 0 })
})
