import type { Media } from '#contract/posts'
import { htmlEncodeByRegExp } from '#contract/escaped'
import { Visibility } from '#contract/visibility'
import type { SignedIn } from './server'

interface Choices {
  /** The full address of a sound to hear. */
  sound?: string
  /** One of `Visibility`. */
  is_all?: number
  /** Whether others may comment. */
  is_talk?: 0 | 1
}

/** Publishes a post in a user's name and answers its id. */
export async function publish({ call, userinfo }: SignedIn, text: string, choices: Choices = {}) {
  const { sound, is_all = Visibility.everybody, is_talk = 1 } = choices
  const place = { city: '', citycode: '', address: '', longitude: 0, latitude: 0 }
  const pic: Media[] = sound
    ? [{ type: 'audio', value: sound, seconds: '00:00:09', toppic: '', original: '' }]
    : []
  await call('article/createsay', {
    say_ids: '',
    describe: htmlEncodeByRegExp(`<p>${text}</p>`),
    pic,
    ...place,
    is_all,
    is_talk,
    is_share: 1,
    is_download: 1,
    is_copyright: 1,
  })
  const works = await call('ucenter/creation', { waste_id: userinfo.waste_id, current_url: '' })
  return works[0]!.release.data[0]!.id
}
