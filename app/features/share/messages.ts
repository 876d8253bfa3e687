import type { Media } from '#contract/posts'
import { htmlDecodeByRegExp } from '#contract/escaped'
import { mediaUrl, serverUrl } from '@/common/mediaUrl'
import { htmlToNodes, textOf } from '@/common/richText'
import { ellipsis } from '@/common/texts'
import { mediaOf } from '@/features/works/media'
import type { WechatMessage } from '@/kit/share'

/**
 * What can be shared: a post, a video, a message on the map, the own share code, which has no id, a group or a room.
 */
export interface Shared {
  id?: number
  /** The link, where it is not made of the id. */
  href?: string
  title?: string
  /** Escaped HTML. */
  describe?: string
  /** JSON text of a list of media. */
  pic?: string
}

type Text = Pick<WechatMessage, 'title' | 'summary'>

interface Way {
  /** The page that the link opens, and what it is told after `article_id` and `uid`. */
  page: string
  rest: string
  text: (record: Shared) => Text
  /** The message of a record without media. */
  bare: (text: Text) => Partial<WechatMessage>
  /** The server counts each share. */
  counted: boolean
  /** The sheet also offers followed users. */
  friends: boolean
  /** Says that a target is not open yet. */
  closed: string
}

const summary = '快来看看,我发现了什么!~'

const inviting = ({ describe = '' }: Shared) => ({
  title: textOf(htmlToNodes(htmlDecodeByRegExp(describe))).trim(),
  summary,
})

const withLogo = ({ title }: Text) => ({
  title: ellipsis(title, 20),
  imageUrl: mediaUrl('wenlo/common/wenlologo.png'),
})

const article: Way = {
  page: 'article.html',
  rest: '&classify=0',
  text: inviting,
  bare: withLogo,
  counted: true,
  friends: true,
  closed: '功能未开启!',
}

const room: Way = {
  ...article,
  text: ({ title = '', describe = '' }) => ({ title, summary: describe }),
  bare: () => ({}),
  counted: false,
  friends: false,
  closed: '功能开发中..',
}

const video: Way = {
  ...article,
  rest: '&classify=6',
  text: ({ title = '', describe = '' }) => ({ title, summary: describe }),
  bare: () => ({ kind: 'text' }),
  counted: false,
}

/** The ways to share. */
export const ways = {
  article,
  code: { ...article, page: 'scode.html', rest: '' },
  crowd: { ...article, text: ({ title = '' }) => ({ title, summary }), counted: false },
  video,
  /** A message on the map. Its link tells it from a video of the same number. */
  map: { ...video, rest: '&type=4&classify=6' },
  room,
  /** A room without a picture. */
  bareRoom: {
    ...room,
    text: ({ title = '' }) => ({ title: '', summary: title }),
    bare: () => ({ kind: 'text' }),
  },
} satisfies Record<string, Way>

/** The kinds of media, the most telling first, and the message that each makes. */
const kinds: [Media['type'], (address: string) => Partial<WechatMessage>][] = [
  ['video', (mediaUrl) => ({ kind: 'video', mediaUrl })],
  ['audio', (mediaUrl) => ({ kind: 'music', mediaUrl })],
  ['img', (imageUrl) => ({ imageUrl })],
]

function ofMedia(pic: string | undefined) {
  const media = mediaOf(pic)
  for (const [type, message] of kinds) {
    const first = media.find((item) => item.type === type)
    if (first) return message(mediaUrl(first.value))
  }
}

/** What WeChat gets of a record that the user `uid` shares. */
export function wechatMessage(way: Way, record: Shared, uid: number): WechatMessage {
  const text = way.text(record)
  const page = `${way.page}?article_id=${record.id ?? ''}&uid=${uid}${way.rest}`
  const href = record.href ?? serverUrl(page)
  return { kind: 'web', ...text, href, ...(ofMedia(record.pic) ?? way.bare(text)) }
}
