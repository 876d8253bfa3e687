/** By the number that records hold: how a gender is called, and the colour of its sign. */
export const genders = [
  { name: '保密', colour: '#32fdfc' },
  { name: '女', colour: '#df0889' },
  { name: '男', colour: '#2979ff' },
]
