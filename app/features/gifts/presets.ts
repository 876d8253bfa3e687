/** Numbers of a gift that say something. */
export const numberArr = [
  { number: 10000, name: '想你一万次' },
  { number: 6666, name: '6到飞起' },
  { number: 1314, name: '钟意你' },
  { number: 520, name: '爱你哟' },
  { number: 188, name: '要抱抱' },
  { number: 66, name: '老铁666' },
  { number: 30, name: '想你' },
  { number: 10, name: '你真完美' },
  { number: 1, name: '一心一意' },
]
