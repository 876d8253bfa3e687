import type { Sent } from '#contract/call'
import type { AppCalls } from '#contract/calls'
import { educationArray, incomeArray, marriageArray } from '#contract/matchmakingProfile'
import { format } from '@/common/texts'
import { now } from '@/kit/clock'

/** What the dating list is asked for. */
export type Wanted = Sent<AppCalls['ucenter/delistinglist']>

/** The same before anybody has searched. */
export const everybody = {
  load: true,
  keyword: '',
  area_code: '',
  delisting_address: '',
  province_name: '',
  city_name: '',
  area_name: '',
}

interface Filter {
  title: string
  /** After "不限", which stands for none of them. */
  choices: string[]
  /** What the server is asked for, by a place among the choices. */
  wants: (place: number) => Wanted
}

const ages = ['18~22', '23~25', '26~30', '31~35', '36~40', '41~50', '50+']
const heights = [
  '155以下',
  '156~160',
  '161~165',
  '166~170',
  '171~175',
  '176~180',
  '181~185',
  '186~190',
  '191~195',
  '196~200',
  '200+',
]

/** The bounds of "26~30"; "50+" has only a lower one. */
const boundsOf = (range: string) => range.split(/[~+]/).filter(Boolean).map(Number) as [number, number?]

const today = () => format(now(), 'yyyy-MM-dd')

/** The birthday of whoever turns so old today. */
function countYear(years: number) {
  const date = today()
  return `${Number(date.slice(0, 4)) - years}${date.slice(4)}`
}

/** How old somebody is, in whole years; nothing without a birthday. */
export function ageOf(birthday: string) {
  const date = today()
  const years = Number(date.slice(0, 4)) - Number(birthday.slice(0, 4))
  return birthday && (date.slice(5) < birthday.slice(5) ? years - 1 : years)
}

export const filters: Filter[] = [
  { title: '性别', choices: ['女', '男', '保密'], wants: (place) => ({ gender: [1, 2, 0][place] }) },
  { title: '婚姻', choices: marriageArray, wants: (delisting_marriage) => ({ delisting_marriage }) },
  {
    title: '年龄(岁)',
    choices: ages,
    wants(place) {
      const [from, to] = boundsOf(ages[place]!)
      return to ? { end_year: countYear(from), start_year: countYear(to) } : { start_year: countYear(from) }
    },
  },
  {
    title: '身高(cm)',
    choices: heights,
    wants(place) {
      if (!place) return { end_height: 0, start_height: 155 }
      const [from, to] = boundsOf(heights[place]!)
      return to ? { end_height: from, start_height: to } : { start_height: from }
    },
  },
  { title: '学历', choices: educationArray, wants: (delisting_education) => ({ delisting_education }) },
  { title: '收入(元/月)', choices: incomeArray, wants: (delisting_income) => ({ delisting_income }) },
]
