import type { AnswerOf, Call, Sent } from '#contract/call'
import { appServer } from '@/settings'
import { request } from './request'

/** Asks what the other apps on a phone ask of their own services. Stand-ins next to the app server play them. */
export function callerOf<Calls extends Record<keyof Calls, Call>>(service: string) {
  return async <Path extends keyof Calls & string>(path: Path, data: Sent<Calls[Path]>) => {
    const reply = await request(`${appServer}/outside/${service}/${path}`, { method: 'post', data })
    return reply.data as AnswerOf<Calls[Path]>
  }
}
