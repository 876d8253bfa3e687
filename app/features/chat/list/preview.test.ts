import type { ConversationRow } from '#contract/conversations'
import { expect, it } from 'vitest'
import { peerOf, previewOf } from './preview'

const [me, other] = [1, 2]
const text = { memo: '你好[微笑]' }
const pic = (type: string) => JSON.stringify({ type })
const call = { voice_chat_msg: '{"times":3}', mentor_order: '{"id":1}' }

const rowOf = (letter: Partial<ConversationRow>) =>
  ({
    initiate_user_id: other,
    accept_user_id: me,
    is_group: 0,
    memo: '',
    images: '',
    pic: '',
    red_packet_id: 0,
    location: '',
    gifts: '',
    paper: '',
    mentor_order: '',
    voice_chat_msg: '{}',
    empty_show: [],
    who_refuse: [],
    ...letter,
  }) as unknown as ConversationRow

it.each<[string, Partial<ConversationRow>]>([
  ['你好[微笑]', text],
  ['[位置] 你好[微笑]', { ...text, location: '{}' }],
  ['[小纸条] [红包] [礼物]', { paper: '见字如面', red_packet_id: 7, gifts: '{}' }],
  ['[图片]', { ...text, pic: pic('img') }],
  ['[视频]', { pic: pic('video') }],
  ['', { pic: pic('audio') }],
  ['', { images: 'cat.gif' }],
  ['[语音通话] [导师订单]', call],
  ['[语音通话] [导师订单]', { ...text, ...call, empty_show: [me] }],
  ['你好[微笑]', { ...text, empty_show: [other], who_refuse: [other] }],
  ['', { ...text, ...call, who_refuse: [me] }],
  ['单号:7已接单~', { mentor_order_msg: '单号:7已接单~' }],
  // In a group
  ['[图片]', { ...call, is_group: 1, images: 'cat.gif', pic: pic('video') }],
  ['你好[微笑]', { ...text, is_group: 1, who_refuse: [me] }],
  ['', { ...text, ...call, is_group: 1, empty_show: [me] }],
])('previews %j', (preview, letter) => {
  expect(previewOf(rowOf(letter), me)).toBe(preview)
})

it('names the other user, whoever wrote last', () => {
  const users = { initiate_user: { waste_id: other }, accept_user: { waste_id: me } } as ConversationRow
  expect(peerOf(rowOf(users), me)).toMatchObject({ waste_id: other, writes: true })
  expect(peerOf(rowOf(users), other)).toMatchObject({ waste_id: me, writes: false })
})
