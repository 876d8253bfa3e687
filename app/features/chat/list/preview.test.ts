import type { ConversationRow } from '#contract/conversations'
import type { LetterPacket } from '#contract/letter'
import { expect, it } from 'vitest'
import { peerOf, rowPreview } from './preview'

const [me, other] = [1, 2]
const text = { memo: '你好[微笑]' }
const pic = (type: string) => JSON.stringify({ type })
const event = (event: string) => JSON.stringify({ event, nickname: '小美' })
const packet = { redpacketinfo: { luckwords: '恭喜发财' } as LetterPacket, red_packet_type: 0 }
const call = { voice_chat_msg: '{"times":3}', mentor_order: '{"id":1}' }

const rowOf = (letter: Partial<ConversationRow>) =>
  ({
    initiate_user_id: other,
    accept_user_id: me,
    is_group: 0,
    memo: '',
    images: '',
    pic: '',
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
  ['[小纸条] [礼物]', { paper: '见字如面', gifts: '{}' }],
  ['[红包] 恭喜发财', packet],
  ['[红包] 已领取', { ...packet, red_packet_type: 1 }],
  ['[图片]', { ...text, pic: pic('img') }],
  ['[视频]', { pic: pic('video') }],
  ['[语音]', { pic: pic('audio') }],
  ['[图片]', { images: 'cat.gif' }],
  ['[邀请入群]', { share_msg: '{}' }],
  ['[语音通话] [导师订单]', call],
  ['[语音通话] [导师订单]', { ...text, ...call, empty_show: [me] }],
  ['你好[微笑]', { ...text, empty_show: [other], who_refuse: [other] }],
  ['', { ...text, ...call, who_refuse: [me] }],
  ['单号:7已接单~', { mentor_order_msg: '单号:7已接单~' }],
  // In a group
  ['[图片]', { is_group: 1, pic: pic('img') }],
  ['小美创建了群聊', { is_group: 1, invite_msg: event('creat') }],
  ['小美加入了群聊', { is_group: 1, join_msg: event('join') }],
  ['你好[微笑]', { ...text, is_group: 1, who_refuse: [me] }],
  ['', { ...text, ...call, is_group: 1, empty_show: [me] }],
])('previews %j', (preview, letter) => {
  expect(rowPreview(rowOf(letter), me)).toBe(preview)
})

it('names the other user, whoever wrote last', () => {
  const users = { initiate_user: { waste_id: other }, accept_user: { waste_id: me } } as ConversationRow
  expect(peerOf(rowOf(users), me)).toMatchObject({ waste_id: other, writes: true })
  expect(peerOf(rowOf(users), other)).toMatchObject({ waste_id: me, writes: false })
})
