import { readFile } from 'node:fs/promises'
import type { UserInfo } from '#contract/user'
import {
  chooseFiles,
  expect,
  holdBack,
  openPage,
  permissions,
  recordVoice,
  setDevice,
  test,
  toasts,
  type Phone,
} from './phones'

/** A photo as large as those of a camera. */
async function takePhoto() {
  const picture = await readFile('server/assets/pictures/blue-sea.jpg')
  const buffer = Buffer.concat([picture, Buffer.alloc(4 * 2 ** 20)])
  return { name: 'IMG_0001.jpg', mimeType: 'image/jpeg', buffer }
}

/** Turns the columns of a picker to these texts, and confirms. */
async function pick(phone: Phone, row: string, texts: string[]) {
  await phone.getByRole('button', { name: row }).click()
  const columns = phone.locator('.van-picker-column')
  // Most of them are out of sight.
  for (const [column, text] of texts.entries())
    await columns.nth(column).getByText(text, { exact: true }).dispatchEvent('click')
  await phone.getByRole('button', { name: '确认' }).click()
  await expect(columns).toHaveCount(0)
}

const openEditor = (phone: Phone) => phone.getByRole('button', { name: '完善资料' }).click()

test('what one changes of oneself shows on the own page and to others', async ({ openPhone }) => {
  const phone = await openPhone('A', 'beichen')
  await setDevice(phone, { permissions })
  const background = phone.locator('header img').first()
  const before = await background.getAttribute('src')
  await openEditor(phone)
  await pick(phone, '性别', ['女'])
  await expect(phone.getByRole('button', { name: '性别' })).toContainText('女')
  await pick(phone, '生日', ['2000', '03', '21'])
  await expect(phone.getByRole('button', { name: '生日' })).toContainText('2000-03-21白羊座')

  const change = phone.getByRole('button', { name: '点击更换背景' })
  await chooseFiles(change, await takePhoto())
  await phone.getByRole('button', { name: '完成' }).click()
  await expect(phone.getByText('立即查看效果!')).toBeVisible()
  await phone.getByRole('button', { name: '确定' }).click()
  await expect(background).not.toHaveAttribute('src', before!)
  await expect(phone.getByRole('img', { name: '女' })).toBeVisible()
  const changed = await background.getAttribute('src')
  expect(changed).toContain('/oss/picture/')

  const other = await openPhone('B', 'azhou')
  await openPage(other, '/pages/user/viewuser?uid=100022')
  await expect(other.locator('header img').first()).toHaveAttribute('src', changed!)
})

test('a name, a signature and a phone number are changed, and what is refused stays in its field', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', 'azhou')
  await openEditor(phone)

  await phone.getByRole('button', { name: '昵称' }).click()
  const name = phone.getByLabel('昵称')
  const save = phone.getByRole('button', { name: '保存' })
  await name.fill('一二三四五六七八九十一')
  await save.click()
  await expect(toasts(phone)).toContainText(['昵称超出限制长度!'])
  await expect(name).toHaveValue('一二三四五六七八九十一')
  const count = phone.getByText('可修改昵称')
  await expect(count).toContainText('可修改昵称1次')
  await phone.getByRole('button', { name: '看视频加1次' }).click()
  await phone.getByRole('button', { name: '看完视频' }).click()
  await expect(count).toContainText('可修改昵称2次')
  await name.fill('阿舟')
  const answer = await holdBack(phone, 'ucenter/changename')
  await save.click()
  // The answer closes this page, and no other one if the user has lost patience.
  await phone.page().goBack()
  answer()
  await expect(phone.getByRole('button', { name: '昵称' })).toContainText('阿舟')

  const signature = phone.getByRole('button', { name: '个性签名' })
  await signature.click()
  const bio = '50% & #1=好'
  await phone.getByLabel('个性签名').fill(bio)
  await save.click()
  await expect(toasts(phone)).toContainText(['修改成功'])
  await phone.getByRole('button', { name: '返回' }).click()
  await expect(signature).toContainText(bio)
  await signature.click()
  await expect(phone.getByLabel('个性签名')).toHaveValue(bio)
  await phone.getByRole('button', { name: '返回' }).click()

  await phone.getByRole('button', { name: '手机号' }).click()
  await expect(phone.getByLabel('已绑定手机号')).toHaveValue('13700000002')
  const mobile = '13800000001'
  await phone.getByLabel('手机号', { exact: true }).fill(mobile)
  await phone.getByRole('button', { name: '点击获取' }).click()
  await expect(toasts(phone)).toContainText(['验证码已发送'])
  await phone.getByLabel('验证码').fill('0000')
  await phone.getByRole('button', { name: '绑定', exact: true }).click()
  await expect(toasts(phone)).toContainText(['验证码不正确'])
  await phone.getByLabel('验证码').fill(await server.smsCode(mobile))
  await phone.getByRole('button', { name: '绑定', exact: true }).click()
  await expect(toasts(phone)).toContainText(['绑定成功!'])
  await expect(phone.getByRole('button', { name: '手机号' })).toContainText(mobile)

  const { userinfo } = await server.signIn(mobile)
  expect(userinfo).toMatchObject({ waste_id: 100_002, nickname: '阿舟', bio })
})

test('a matchmaking profile stands as it was saved, and saving it again changes nothing', async ({
  openPhone,
  server,
}) => {
  const phone = await openPhone('A', 'aqi')
  await setDevice(phone, { permissions })
  const page = '/pages/user/delisting'
  await openPage(phone, page)
  const submit = phone.getByRole('button', { name: '提交资料' })
  await submit.click()
  await expect(toasts(phone)).toContainText(['请输入声音!'])

  await phone.getByRole('button', { name: '使用已有头像' }).click()
  await pick(phone, '婚姻', ['离异'])
  await phone.locator('.van-stepper__minus').click()
  await pick(phone, '学历', ['硕士'])
  await pick(phone, '位置', ['浙江省', '杭州市', '西湖区', '翠苑街道'])
  await pick(phone, '收入', ['10万+'])
  await phone.getByLabel('称呼').fill('阿七')
  await phone.getByLabel('职务').fill('骑手')
  await phone.getByLabel('个性签名').fill('风')
  await phone.getByLabel('自我介绍').fill('下班就骑车')

  // The new voice also loads the record anew, which must leave the form alone.
  await phone.getByText('用声音介绍自己').click()
  await recordVoice(phone)
  await expect(toasts(phone)).toContainText(['声音介绍已保存'])

  await submit.click()
  await expect(toasts(phone)).toContainText(['宣言填写不正确!'])
  await phone.getByLabel('个性签名').fill('风里见')
  await submit.click()
  await expect(toasts(phone)).toHaveText(['请输入声音!', '声音介绍已保存', '宣言填写不正确!', '提交成功'])

  const record = async () => {
    const { userinfo } = await server.signIn('aqi')
    return { ...userinfo, token: '' } satisfies UserInfo
  }
  const saved = await record()
  expect(saved).toMatchObject({
    delisting_portrait: saved.avatar,
    delisting_marriage: 2,
    delisting_height: 169,
    delisting_education: 3,
    delisting_income: 8,
    delisting_address: '浙江省杭州市西湖区翠苑街道',
    delisting_area_code: '330106005',
  })

  await phone.getByRole('button', { name: '返回' }).click()
  await expect(submit).toHaveCount(0)
  await openPage(phone, page)
  for (const [row, text] of Object.entries({ 婚姻: '离异', 学历: '硕士', 收入: '10万+', 位置: '翠苑街道' }))
    await expect(phone.getByRole('button', { name: row })).toContainText(text)
  const sent = phone.page().waitForResponse('**/ucenter/adddelisting')
  await submit.click()
  expect(await (await sent).json()).toMatchObject({ msg: '提交成功' })
  expect(await record()).toEqual(saved)
})
