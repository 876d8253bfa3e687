import { now } from '../clock'

export interface Sms {
  mobile: string
  text: string
  code: string
  /** Unix seconds. */
  at: number
}

const KEPT = 200

/** Stands in for the SMS service: newest first, until the server stops. The desk shows them beside the phones. */
const sent: Sms[] = []

export function sendSms(mobile: string, text: string, code = '') {
  sent.unshift({ mobile, text, code, at: now() })
  sent.length = Math.min(sent.length, KEPT)
}

export function smsTo(mobile: string) {
  return sent.filter((sms) => sms.mobile === mobile)
}
