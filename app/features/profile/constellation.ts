/** The last month and day of each star sign. */
const signs = [
  ['01-19', '摩羯座'],
  ['02-18', '水瓶座'],
  ['03-20', '双鱼座'],
  ['04-19', '白羊座'],
  ['05-20', '金牛座'],
  ['06-21', '双子座'],
  ['07-22', '巨蟹座'],
  ['08-22', '狮子座'],
  ['09-22', '处女座'],
  ['10-23', '天秤座'],
  ['11-22', '天蝎座'],
  ['12-21', '射手座'],
  ['12-31', '摩羯座'],
] as const

/** The star sign of a birthday such as "2000-01-31"; empty without one. */
export const constellationOf = (birthday: string) =>
  birthday ? (signs.find(([last]) => birthday.slice(5) <= last)?.[1] ?? '') : ''
