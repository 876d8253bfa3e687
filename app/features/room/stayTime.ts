import { direct, noPlatform } from '@/common/http'

/** Records how long the user stays in a room. */
export function createStayTime(room_num: number, method: 'get' | 'post') {
  /** The stay that has begun. */
  let id: number | '' = ''
  async function statistical() {
    const { code, data } = await direct('soundroom/statisticaltime', method, { ...noPlatform, id, room_num })
    if (code === 1) id = data
  }
  return {
    begin: statistical,
    /** Without a number, this would begin another stay. */
    end: () => void (id && statistical()),
  }
}
