import { htmlEncodeByRegExp } from '#contract/escaped'
import { LONGEST_POST, type Media } from '#contract/posts'
import { isBlank, topicsIn } from '#contract/titles'
import { buy } from '@/common/buy'
import { $http } from '@/common/http'
import { showToast } from '@/kit/messages'
import { linkTopics } from './topicMarks'

interface PostDraft {
  /** The same text, with and without its marks. */
  html: string
  text: string
  media: Media[]
  place: { city: string; citycode: string; address: string; longitude: string; latitude: string }
  settings: { isAll: string; isTalk: string }
}

/** Publishes a post, and tells the user how that went. Resolves whether it is out. */
export async function publishPost({ html, text, media, place, settings }: PostDraft) {
  if (isBlank(text) && !media.length) return void showToast('请输入内容!', { duration: 2000 })
  if (text.length > LONGEST_POST) return void showToast(`内容太长，最多${LONGEST_POST}个字`)

  const talks = topicsIn(text)
  const say_ids = talks.length ? await idsOf(talks) : ''
  const post = {
    say_ids,
    describe: htmlEncodeByRegExp(linkTopics(html, talks, say_ids.split(',').filter(Boolean))),
    is_all: settings.isAll,
    is_talk: settings.isTalk,
    is_share: '0',
    is_download: '0',
    is_copyright: '1',
    like_number: 1,
    gift_number: 0,
    pic: media,
    state: 1,
  }
  const where = { ...place, longitude: place.longitude || 0, latitude: place.latitude || 0 }
  // A draft comes back without its place, and is the same post.
  const { code, msg } = await buy('post', post, (post) =>
    $http('article/createsay', 'post', { ...post, ...where }),
  )
  showToast(msg, { duration: 2000 })
  return code === 1
}

/** A post whose topics are refused goes out without links. */
async function idsOf(talks: string[]) {
  const { code, data, msg } = await $http('article/sayids', 'post', { talks })
  if (code === 1) return data
  showToast(msg, { duration: 2000 })
  return ''
}
