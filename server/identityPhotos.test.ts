import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { encipher } from './rules/account/passwords'
import { createWorld } from './world'

const photo = readFileSync('server/assets/avatar/1.jpg')

function createCheck() {
  const world = createWorld()
  const [mei, bo] = [world.person(), world.person()]
  const phones = { mei: world.as(mei), bo: world.as(bo) }

  async function upload({ token }: { token: string }): Promise<string> {
    const body = new FormData()
    body.set('file', new File([photo], 'card.jpg'))
    const request = { method: 'POST', headers: { token }, body }
    return (await (await world.app.request('/api/common/uploadavatar', request)).json()).data
  }
  const status = async (place: string, token = '') =>
    (await world.app.request(`/oss/${place}`, { headers: { token } })).status
  const submit = (phone: typeof phones.mei, front_card: string, back_card = front_card) =>
    phone.call('zuser/authentication', {
      card_name: encipher('王小美'),
      card_number: encipher('110101199003071234'),
      front_card,
      back_card,
    })
  return { world, phones, upload, status, submit }
}

const direct = { host: 'localhost', connection: 'keep-alive' }

it('shows the photos of an identity card to its user and the operator only, until the account is closed', async () => {
  const { world, phones, upload, status, submit } = createCheck()
  const [front, back] = [await upload(phones.mei), await upload(phones.mei)]
  expect(await submit(phones.mei, front, back)).toMatchObject({ code: 1 })

  for (const place of [front, back, `${front}?small`]) {
    expect(await status(place)).toBe(404)
    expect(await status(place, phones.bo.token)).toBe(404)
  }
  expect(await status(front, phones.mei.token)).toBe(200)

  const [decision] = (await world.desk.call('decisions', {})).data!
  const [address] = decision!.pictures as [string]
  const seen = await world.app.request(address, { headers: direct })
  expect(Buffer.from(await seen.arrayBuffer())).toEqual(photo)
  expect((await world.app.request(address, { headers: direct }, '192.168.1.7')).status).toBe(403)

  await phones.mei.call('zuser/logoff', {})
  expect((await world.app.request(address, { headers: direct, redirect: 'manual' })).status).toBe(302)
  expect(await status(front, phones.mei.token)).toBe(404)
})

it('lets nobody take the picture of somebody else away by calling it an identity card', async () => {
  const { phones, upload, status, submit } = createCheck()
  const avatar = await upload(phones.mei)
  expect(await submit(phones.bo, avatar)).toMatchObject({ code: 0, msg: '请重新上传身份证照片' })
  await phones.bo.call('zuser/logoff', {})
  expect(await status(avatar)).toBe(200)
})

it('gives nobody the photo of somebody else for its name', async () => {
  const { phones, upload, status, submit } = createCheck()
  const card = await upload(phones.mei)
  // Not even by having named it before.
  await submit(phones.bo, card)
  await submit(phones.mei, card)
  expect(await submit(phones.bo, card)).toMatchObject({ code: 0, msg: '请重新上传身份证照片' })
  expect(await submit(phones.bo, '../wenlo.db')).toMatchObject({ code: 0 })
  expect(await status(card, phones.bo.token)).toBe(404)
})

it('forgets a photo that another one replaces', async () => {
  const { world, phones, upload, status, submit } = createCheck()
  const [first, second] = [await upload(phones.mei), await upload(phones.mei)]
  await submit(phones.mei, first)
  const [decision] = (await world.desk.call('decisions', {})).data!
  await world.desk.call('decisions', { id: decision!.id, accept: false })
  await submit(phones.mei, first, second)
  expect(await status(first, phones.mei.token)).toBe(200)
  const [next] = (await world.desk.call('decisions', {})).data!
  await world.desk.call('decisions', { id: next!.id, accept: false })
  await submit(phones.mei, second)
  expect([await status(first, phones.mei.token), await status(second, phones.mei.token)]).toEqual([404, 200])
})
