import { expect, it } from 'vitest'
import { wechatMessage, ways, type Shared } from './messages'

const describe = '&lt;p&gt;一二三四五六七八九十一二三四五六七八九十一二三&lt;/p&gt;'
const media = (...types: string[]) =>
  JSON.stringify(types.map((type) => ({ type, value: `https://oss/${type}.x` })))

it.each<[string, keyof typeof ways, Shared, object]>([
  [
    'a post without media',
    'article',
    { id: 7, describe, pic: '[]' },
    {
      kind: 'web',
      title: '一二三四五六七八九十一二三四五六七八九十',
      href: expect.stringMatching(/\/article\.html\?article_id=7&uid=5&classify=0$/),
      imageUrl: expect.stringContaining('wenlologo.png'),
    },
  ],
  [
    'a post with pictures and a video',
    'article',
    { id: 7, describe, pic: media('img', 'img', 'video') },
    { kind: 'video', mediaUrl: 'https://oss/video.x', title: expect.stringMatching(/三$/) },
  ],
  [
    'a post with sound and a picture',
    'article',
    { id: 7, pic: media('img', 'audio') },
    { kind: 'music', mediaUrl: 'https://oss/audio.x' },
  ],
  [
    'the share code',
    'code',
    { pic: media('img') },
    {
      kind: 'web',
      title: '',
      href: expect.stringMatching(/\/scode\.html\?article_id=&uid=5$/),
      imageUrl: 'https://oss/img.x',
    },
  ],
  [
    'a short video',
    'video',
    { id: 7, title: '海', describe: '<浪>' },
    { kind: 'text', title: '海', summary: '<浪>', href: expect.stringMatching(/uid=5&classify=6$/) },
  ],
  [
    'a message on the map, whose pictures are paths in the bucket',
    'map',
    { id: 7, title: '海', describe: '<浪>', pic: '[{"type":"img","value":"pictures/sea.jpg"}]' },
    {
      kind: 'web',
      title: '海',
      imageUrl: expect.stringMatching(/^http.*\/pictures\/sea.jpg$/),
      href: expect.stringMatching(/&type=4&classify=6$/),
    },
  ],
  [
    'a room',
    'room',
    { title: '树洞', describe: '只听', href: 'https://a.cn' },
    { kind: 'web', title: '树洞', summary: '只听', href: 'https://a.cn' },
  ],
  [
    'a room without a picture',
    'bareRoom',
    { title: '树洞', describe: '只听' },
    { kind: 'text', summary: '树洞' },
  ],
])('makes a message of %s', (_, way, record, message) => {
  expect(wechatMessage(ways[way], record, 5)).toMatchObject(message)
})
