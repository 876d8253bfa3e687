import { Mark } from '#contract/marks'
import { expect, openPage, test, toasts } from './phones'

const mobile = '13912345678'

test('a tag that somebody makes and uses shows to others', async ({ openPhone, server }) => {
  const phone = await openPhone('A', mobile)
  await phone.getByText('贴标签').click()
  await phone.getByRole('button', { name: '+标签' }).click()
  const name = phone.getByRole('textbox', { name: '标签名称' })
  await name.fill('爱打球')
  await phone.getByRole('button', { name: '确定' }).click()
  const tag = phone.getByRole('region', { name: '我的标签' }).getByRole('button', { name: '爱打球 0' })
  await expect(tag).toBeVisible()
  await expect(name).toHaveValue('爱打球')
  await phone.getByRole('button', { name: '关闭' }).click()

  await tag.click()
  await phone.getByRole('button', { name: '确定' }).click()
  await expect(toasts(phone)).toContainText(['标签设置成功'])
  await phone.getByRole('button', { name: '返回' }).click()
  await expect(phone.getByRole('button', { name: '心情标签' })).toHaveText('爱打球')

  const { userinfo } = await server.signIn(mobile)
  const other = await openPhone('B', 'azhou')
  await openPage(other, `/pages/user/viewuser?uid=${userinfo.waste_id}`)
  await expect(other.getByText('爱打球')).toBeVisible()
})

test('a referrer is named once, and only shown from then on', async ({ openPhone, server }) => {
  const phone = await openPhone('A', mobile)
  const { call } = await server.signIn(mobile)
  await call('favorite/create', { classify: Mark.follow, type: 4, target_id: 100_002 })
  await phone.getByRole('button', { name: '用户设置' }).click()
  await phone.getByRole('button', { name: '我的推荐' }).click()
  const referrer = phone.getByRole('button', { name: '上级' })
  await referrer.click()
  const set = phone.getByRole('button', { name: '确定设置' })
  await set.click()
  await expect(toasts(phone)).toContainText(['请输入推荐人的用户ID'])
  await phone.getByRole('button', { name: '选择好友' }).click()
  await phone.getByRole('button', { name: '选择', exact: true }).click()
  const number = phone.getByRole('textbox', { name: '用户ID' })
  const sentence = phone.getByRole('paragraph').filter({ hasText: '设置Ta' })
  await expect(number).toHaveValue('100002')
  await expect(sentence).toHaveText('设置Ta:阿舟在路上为我的推荐人')
  await number.fill('99')
  await expect(sentence).toHaveText('设置Ta:为我的推荐人')
  await set.click()
  await expect(toasts(phone)).toContainText(['该用户不存在'])
  await number.fill('100002')
  await set.click()
  await expect(set).toHaveCount(0)

  await referrer.click()
  await expect(phone.getByRole('heading', { name: '阿舟在路上' })).toBeVisible()
  await expect(phone.getByText('请注意')).toHaveCount(0)
  await expect(call('zuser/settoplevel', { parent_id: '100003' })).rejects.toThrow('推荐人只能设置一次')

  const other = await openPhone('B', 'azhou')
  await openPage(other, '/pages/friend/share-friend')
  const brought = other.getByRole('listitem')
  await brought.getByRole('button', { name: '关注' }).click()
  await expect(brought.getByRole('button', { name: '已关注' })).toBeDisabled()
})

test('chosen interests and a school stand in the record of the user', async ({ openPhone, server }) => {
  const phone = await openPhone('A', mobile)
  const record = async () => (await server.signIn(mobile)).userinfo
  const travel = [{ id: 1, title: '旅行' }]
  await openPage(phone, `/pages/userinfo/interestlist?data=${encodeURIComponent(JSON.stringify(travel))}`)
  const interest = (name: string) => phone.getByRole('button', { name, exact: true })
  const save = interest('保存')
  await interest('旅行').click()
  await save.click()
  await expect(toasts(phone)).toContainText(['请选择兴趣!'])

  await interest('创建户外兴趣').click()
  await phone.getByRole('textbox', { name: '兴趣名称' }).fill('赶海')
  await interest('添 加').click()
  await expect(interest('赶海')).toHaveAttribute('aria-pressed', 'false')
  for (const name of ['赶海', '旅行']) await interest(name).click()
  await save.click()
  const pages = phone.page().locator('[data-page]')
  await expect(pages).toHaveCount(1)
  expect((await record()).interest_arr).toMatch(/赶海.*旅行/)

  await openPage(phone, '/pages/userinfo/school')
  await phone.getByRole('button', { name: '浙江大学', exact: true }).click()
  await expect(pages).toHaveCount(1)
  expect(await record()).toMatchObject({ university_name: '浙江大学' })
})
