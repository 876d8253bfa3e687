import { readFileSync } from 'node:fs'
import { and, eq } from 'drizzle-orm'
import { type Region, regionOf, townOf, type Towns } from '#contract/regions'
import { Refusal } from '../answer'
import type { Work } from '../database'
import { countOf } from '../queries'
import { decisions, type PendingDecision } from '../tables/decisions'
import type { User } from '../tables/users'
import { askOperator, because, tellOutcome } from './operator'

/** The district that a call names by its code. */
export function expectRegion(code: string): Region {
  const region = regionOf(code)
  if (!region) throw new Refusal('请选择所属地区！')
  return region
}

const townsFolder = new URL('../../contract/towns/', import.meta.url)

/** A district, or a town in one, by its code. */
export function placeByCode(code: string) {
  const district = regionOf(code.slice(0, 6))
  if (!district || code === district.area_code) return district
  const file = readFileSync(new URL(`${code.slice(0, 2)}.json`, townsFolder), 'utf8')
  return townOf(JSON.parse(file) as Towns, code)
}

/** Lets an operator decide whether the user may manage a region. */
export function applyForRegion(work: Work, user: User, code: string) {
  const { address } = expectRegion(code)
  const waiting = and(eq(decisions.user_id, user.id), eq(decisions.kind, 'region'))
  if (countOf(work.db, decisions, waiting)) throw new Refusal('你的申请正在审核，请耐心等待！')
  askOperator(work, {
    kind: 'region',
    user_id: user.id,
    target_id: Number(code),
    lines: [`地区：${address}`],
  })
}

export const regionCheck = {
  title: 'Application to manage a region',
  accepting: 'tell the user that it is approved',

  decide(work: Work, { user_id, target_id }: PendingDecision, accept: boolean, reason: string) {
    const { address } = expectRegion(String(target_id))
    const outcome = accept ? '已通过，我们会尽快与你联系' : '未通过'
    tellOutcome(work, user_id, {
      title: '地区管理申请',
      memo: `你管理${address}的申请${outcome}。${accept ? reason : because(reason)}`,
    })
  },
}
