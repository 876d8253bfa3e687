import { startOfDay } from '../clock'
import { addressOf } from '../media/addresses'
import type { Goods } from './goods'

const DAY = 86_400

/** For whom a record is made: its pictures lie where the phone reaches the server, its coupon is valid today. */
export interface Reader {
  origin: string
  now: number
}

export const picturesFor = ({ origin }: Reader, { pictures }: Goods) =>
  pictures.map((place) => addressOf(place, origin))

export const couponTimes = ({ now }: Reader, { draw }: Goods) => {
  const start = startOfDay(now) - draw('coupon start', 5) * DAY
  return { start, end: startOfDay(now) + (3 + draw('coupon end', 10)) * DAY - 1 }
}
