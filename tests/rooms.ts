import { roomKinds } from '@/features/room/kinds'
import { test as base, expect, openPage, permissions, type Phone, press, setDevice } from './phones'
import { keepConnections } from './sound'

interface Fixtures {
  /** Opens a phone in a voice room: `enter('A', 'haoran')`. */
  enter: (name: string, account: string, room_num?: number) => Promise<Phone>
}

/** "睡不着的人来集合" of haoran, with xiayu and nannan as managers. A minute with an open microphone costs a star coin. */
export const ROOM = 10001
/**
 * A chat room of linxiaoxi, where azhou and xiayu serve. A minute with an open microphone costs guests two star
 * coins.
 */
export const CHAT_ROOM = 32891

export const test = base.extend<Fixtures>({
  enter: async ({ context, openPhone, server }, use) => {
    await keepConnections(context)
    await use(async (name, account, room_num = ROOM) => {
      const phone = await openPhone(name, account)
      await setDevice(phone, { permissions })
      const { call } = await server.signIn(account)
      const room = await call('soundroom/getroominfo', { room_id: room_num })
      const userRole = await call('soundroom/getrole', { room_num })
      const { page, stored } = roomKinds.find((kind) => kind.template_id === room.category.template_id)!
      // As the lists of rooms leave them.
      await phone.page().evaluate(
        ([name, room, role, stored]) => {
          const key = `wenlo/${name}/app/`
          const user = JSON.parse(localStorage.getItem(`${key}userInfo`)!) as object
          localStorage.setItem(`${key}userInfo`, JSON.stringify({ ...user, userRole: role }))
          localStorage.setItem(`${key}${stored}`, JSON.stringify(room))
          // An answer that comes before the reload would take the role away again.
          Storage.prototype.setItem = () => {}
        },
        [name, room, userRole, stored] as const,
      )
      await phone.page().reload()
      await openPage(phone, page)
      await phone.getByRole('button', { name: /^在线/ }).waitFor()
      return phone
    })
  },
})

/** As `press`, in a window that lies in front; one behind another is drawn once a second only. */
export async function tap(phone: Phone, ...names: string[]) {
  await phone.page().bringToFront()
  await press(phone, ...names)
}

/** Takes a free seat: `sit(phone, '➊麦')`. */
export async function sit(phone: Phone, seat: string) {
  await tap(phone, seat)
  await expect(phone.getByRole('button', { name: seat, exact: true })).toBeHidden()
}

/**
 * Waits until the server has noticed whoever speaks for so many star coins a minute: what passes before is free. By itself
 * it counts on for three seconds at most.
 */
export async function untilCharged(balance: () => Promise<number>, price: number) {
  const before = await balance()
  await expect.poll(balance).toBeLessThan(before - 0.075 * price)
}

/** Who sits on the numbered seats: nicknames, and "➌麦" where nobody does. */
export const seats = (phone: Phone) => phone.getByRole('list', { name: '麦位' }).locator('b')

/** The lines of the room, its notice first. */
export const lines = (phone: Phone) => phone.getByRole('log').getByRole('listitem')
