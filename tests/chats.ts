import type { UserInfo } from '#contract/user'
import { openPage, type Phone, test as base } from './phones'
import type { SignedIn } from './server'

interface Fixtures {
  /** Who the two are: `test.use({ accounts: ['13912340001', '13912340002'] })`. */
  accounts: [string, string]
  /** Two who have never written to each other, with their chat open on both phones. */
  pair: { mei: SignedIn; hers: Phone; bo: SignedIn; his: Phone }
}

export const test = base.extend<Fixtures>({
  accounts: [['linxiaoxi', 'azhou'], { option: true }],
  pair: async ({ accounts: [first, second], openPhone, server }, use) => {
    const [mei, bo] = [await server.signIn(first), await server.signIn(second)]
    const [hers, his] = [await openPhone('A', first), await openPhone('B', second)]
    await openChat(hers, bo.userinfo)
    await openChat(his, mei.userinfo)
    await use({ mei, hers, bo, his })
  },
})

/** Opens the private chat with somebody, as any page of the app does. */
export async function openChat(phone: Phone, peer: Pick<UserInfo, 'waste_id' | 'avatar' | 'nickname'>) {
  const { waste_id: obj_id, avatar: obj_avatar, nickname: obj_nickname } = peer
  const record = { obj_id, obj_avatar, obj_nickname, session_code: 0, code: 'chat' }
  const name = new URL(phone.page().url()).searchParams.get('phone')
  await phone.page().localStorage.setItem(`wenlo/${name}/app/chat_record`, JSON.stringify(record))
  await openPage(phone, '/pages/chat/chatbox')
  await letters(phone).or(phone.getByText('有爱评论')).first().waitFor()
}

/** Opens a group of the user's by its row in the list of conversations. */
export async function openGroup(phone: Phone, name: string) {
  await phone.getByRole('button', { name: '消息' }).click()
  await phone.getByRole('main').getByRole('button', { name }).click()
  await phone.getByText('有爱评论').waitFor()
}

/** The rows of the conversation. */
export const letters = (phone: Phone) => phone.getByRole('article')

export async function write(phone: Phone, text: string) {
  // A window behind another one is drawn once a second only.
  await phone.page().bringToFront()
  await phone.getByText('有爱评论～').click()
  await phone.getByRole('textbox').fill(text)
  await phone.getByRole('button', { name: '发送', exact: true }).first().click()
}

/** Pulls the list down at its top, which brings older letters. */
export async function pullDown(phone: Phone) {
  const list = phone.getByRole('log')
  await list.evaluate((area) => area.scrollTo({ top: -area.scrollHeight }))
  await list.hover()
  await phone.page().mouse.wheel(0, -100)
}

/** What "letter/chatadd" takes of somebody who writes a text to another user. */
export function textTo(obj_waste_id: number, memo: string) {
  return { obj_waste_id, session_code: 0, memo }
}
