import { desc, eq } from 'drizzle-orm'
import type { Sms } from '#contract/desk'
import type { Database } from '../database'
import type { OpenContext } from '../serve'
import { sms } from '../tables/sms'

/** Stands in for the SMS service: the text arrives on the desk instead of a phone. */
export function sendSms({ db, now, phone }: OpenContext, mobile: string, text: string, code = '') {
  db.insert(sms).values({ mobile, phone, text, code, at: now }).run()
}

/** The newest texts first: those to one number, or all. */
export function sentSms(db: Database, mobile?: string): Sms[] {
  return db
    .select({ mobile: sms.mobile, phone: sms.phone, text: sms.text, code: sms.code, at: sms.at })
    .from(sms)
    .where(mobile ? eq(sms.mobile, mobile) : undefined)
    .orderBy(desc(sms.id))
    .limit(50)
    .all()
}
