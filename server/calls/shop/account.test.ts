import { readFile } from 'node:fs/promises'
import { expect, it } from 'vitest'
import type { ShopUpload } from '#contract/shop/account'
import { userById } from '../../rules/account/accounts'
import { encipher, hashPassword, isPassword } from '../../rules/account/passwords'
import { shops } from '../../shop/catalogue'
import { createWorld } from '../../world'

const mobile = '13912345678'

async function createAccount() {
  const world = createWorld()
  const mei = world.person({ username: 'xiaomei', mobile, password_hash: await hashPassword('secret88') })
  const { call } = world.shopAs(mei)
  const signsIn = async (account: string, password: string) =>
    (await world.stranger.call('user/login', { account, password: encipher(password) })).code
  const codeFor = async (number: string) => {
    await world.stranger.call('user/sendcaptcha', { mobile: number, event: 'shopaccount' })
    return world.sms(number)[0]!.code
  }
  return { world, mei, call, signsIn, codeFor }
}

it('changes a password for whoever knows the old one', async () => {
  const { world, mei, call, signsIn } = await createAccount()
  const other = world.as(mei)
  const change = async (old: string, value: string) =>
    (await call('user/adduserinfo', { type: 'password', value, old })).msg
  expect(await change('secret88', 'short77')).toBe('密码至少8个字符')
  expect(await change('guessed8', '20270101')).toBe('原密码不正确')
  expect((await other.call('user/review', {})).code).toBe(1)
  expect(await change('secret88', '20270101')).toBe('保存成功，其他手机已退出登录')
  await expect(other.call('user/review', {})).rejects.toThrow('401')
  // The answer got lost.
  expect(await change('secret88', '20270101')).toBe('保存成功，其他手机已退出登录')
  expect(await signsIn('xiaomei', 'secret88')).toBe(0)
  expect(await signsIn('xiaomei', '20270101')).toBe(1)
})

it('binds a user name with a code that the own phone has received', async () => {
  const { world, call, codeFor, signsIn } = await createAccount()
  world.person({ username: 'taken_name' })
  const bind = async (username: string, number: string, code: string) => {
    const password = 'newsecret1'
    const fields = { username, password, confirm_password: password, mobile: number, code }
    return (await call('user/adduserinfo', { type: 'username', ...fields })).msg
  }
  const foreign = '13912345679'
  expect(await bind('xiaomei_2', foreign, await codeFor(foreign))).toBe('请使用已绑定的手机号')
  const code = await codeFor(mobile)
  expect(await bind('xiaomei_2', mobile, '0000')).toBe('验证码不正确')
  expect(await bind('taken_name', mobile, code)).toBe('用户名已被使用')
  expect(await bind('xiaomei_2', mobile, code)).toBe('保存成功，其他手机已退出登录')
  expect(await signsIn('xiaomei_2', 'newsecret1')).toBe(1)
})

it('sets a payment password with a code that the own phone has received', async () => {
  const { world, mei, call, codeFor, signsIn } = await createAccount()
  const set = async (value: string, code: string) =>
    (await call('user/adduserinfo', { type: 'paypwd', value, code })).msg
  const code = await codeFor(mobile)
  expect(await set('123456', code)).toBe('密码不能全是数字')
  for (const simple of ['abcdef', 'abc12', 'abc 123', `a1${'b'.repeat(15)}`])
    expect(await set(simple, code)).toBe('密码过于简单')
  expect(await set('abc123', '0000')).toBe('验证码不正确')
  expect(await set('abc123', code)).toBe('保存成功')
  const { payment_password_hash } = userById(world.db, mei.id)
  expect(await isPassword('abc123', payment_password_hash)).toBe(true)
  // The one for signing in stays.
  expect(await signsIn('xiaomei', 'secret88')).toBe(1)
})

it('takes a payment code as a picture from whoever is signed in', async () => {
  const { world, mei, call } = await createAccount()
  const picture = await readFile(new URL('../../assets/pictures/packed.jpg', import.meta.url))
  const upload = (token: string) => {
    const body = new FormData()
    body.append('file', new Blob([picture]), 'code.jpg')
    return world.app.request('/shop/api/common/upload', { method: 'POST', headers: { token }, body })
  }
  expect((await upload('')).status).toBe(401)
  const { data } = (await (await upload(world.shopAs(mei).token)).json()) as { data: ShopUpload }
  await call('user/registerchannel', { wechat: 'xiaomei', yphone: mobile, paycode: data.fullurl })
  const { userinfo } = (await world.as(mei).call('user/review', {})).data!
  expect(data.url).toMatch(new RegExp(`/oss/${userinfo.wechat_money_qr}$`))
})

it('finds the goods that a copied text leads to', async () => {
  const { call } = await createAccount()
  const { data } = await call('vendor/search', { keyword: '羽毛球拍' })
  const { goods_sign } = data![0]!
  const address = `http://localhost/shop/goods/pdd/${shops.pdd.find(goods_sign)!.sku}.html`
  const find = (text: string) => call('shop/url', { url: encodeURIComponent(text) })
  expect(await find(`这个拍子不错 ${address} 快看`)).toMatchObject({ code: 1, data: { goods_sign } })
  expect(await find('https://shop.example/100%')).toMatchObject({ code: 0, msg: '商品没有参加活动' })
})
