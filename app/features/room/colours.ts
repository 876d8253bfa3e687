/** For the frames of faces, and for the ranks of people. */
export const randcolor = [
  '#007AFF',
  '#00ffff',
  '#ff007f',
  '#6aa84f',
  '#ffd966',
  '#6699FF',
  '#9933FF',
  '#FF66FF',
  '#6666CC',
  '#ffaa7f',
]
