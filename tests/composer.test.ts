import { letters, test, write } from './chats'
import { expect, toasts } from './phones'

test('a letter arrives as it was typed, unless not every phone can show it', async ({
  pair: { hers, his },
}) => {
  await write(hers, 'Wenlo™')
  const field = hers.getByRole('textbox')
  await expect(toasts(hers)).toHaveText([
    '不支持特殊字符:因有太多特殊字符不能全部支持,所以推荐使用支持的表情!',
  ])
  await expect(field).toHaveValue('Wenlo™')

  await field.fill('<b>5&6</b>')
  await hers.getByRole('button', { name: '发送' }).click()
  await expect(letters(his)).toContainText(['<b>5&6</b>'])
  await expect(letters(hers)).toHaveCount(1)
})

test('emoji and a found GIF go with a letter, and are offered first next time', async ({
  pair: { hers, his },
}) => {
  await hers.page().bringToFront()
  const button = (name: string) => hers.getByRole('button', { name, exact: true })
  const field = hers.getByPlaceholder('有爱评论，说点好听的～')

  await hers.getByText('有爱评论～').click()
  await button('表情').click()
  await button('火锅').click()
  await button('火锅').last().click()
  await button('删除').click()
  await expect(field).toHaveValue('[火锅][火锅')
  await button('火锅').first().click()
  await expect(field).toHaveValue('[火锅][火锅[火锅]')

  await button('GIF').click()
  await button('搜索表情包').click()
  await hers.getByPlaceholder('搜索表情包').fill('干饭')
  await hers.getByRole('button', { name: '干饭啦' }).click()
  await button('发送').first().click()
  await expect(letters(his)).toContainText('[火锅')
  await expect(letters(his).locator('img[src*="/emojis/"]')).toHaveCount(2)
  await expect(letters(his).locator('img[src*="/gifs/eating"]')).toBeVisible()

  await hers.getByText('有爱评论～').click()
  await expect(field).toHaveValue('')
  await button('表情').click()
  await expect(hers.getByText('最近使用')).toBeVisible()
  await expect(button('火锅')).toHaveCount(2)
  await button('最近图片').click()
  await button('选择图片').click()
  await expect(hers.getByAltText('要发送的图片')).toBeVisible()
})

test('a word can be sent while the keyboard still composes it', async ({ pair: { hers, his } }) => {
  await hers.page().bringToFront()
  await hers.getByText('有爱评论～').click()
  await expect(hers.getByRole('textbox')).toBeFocused()
  const keyboard = await hers.page().context().newCDPSession(hers.page())
  await keyboard.send('Input.imeSetComposition', { text: 'hello', selectionStart: 5, selectionEnd: 5 })
  await hers.getByRole('button', { name: '发送' }).first().click()
  await expect(letters(his)).toContainText(['hello'])
})

test('whoever pastes more than fits is told', async ({ pair: { hers: phone } }) => {
  await phone.page().bringToFront()
  await phone.getByText('有爱评论～').click()
  const field = phone.getByRole('textbox')
  await expect(field).toBeFocused()
  const paste = async (text: string) => {
    await phone.page().evaluate((text) => navigator.clipboard.writeText(text), text)
    await phone.page().keyboard.press('ControlOrMeta+v')
  }
  await paste('一行\r\n两行\n')
  await expect(field).toHaveValue('一行\n两行\n')
  await paste('长'.repeat(200))
  await expect(toasts(phone)).toHaveText(['最多输入180个字'])
})

test('a refused letter comes back into the composer', async ({ pair: { hers: phone } }) => {
  await phone
    .page()
    .route('**/api/letter/chatadd', (route) =>
      route.fulfill({ json: { code: 0, msg: '稍后再试', data: null } }),
    )
  await write(phone, '今晚有空吗')
  await expect(toasts(phone)).toHaveText(['稍后再试'])
  await expect(phone.getByRole('textbox')).toHaveValue('今晚有空吗')
  await expect(letters(phone)).toHaveCount(0)
})
