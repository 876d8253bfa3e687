import { Mark } from '#contract/marks'
import { $http } from '@/common/http'
import { mediaUrl } from '@/common/mediaUrl'

/** Somebody whom the user follows. */
export interface Friend {
  id: number
  name: string
  img: string
}

/** The users one follows; nothing when the server refuses, which the user has been told. */
export async function loadFriends(): Promise<Friend[] | undefined> {
  const { code, data } = await $http('favorite/mecare', 'post', { classify: Mark.follow })
  if (code !== 1) return
  return data.data.map(({ target_id, nickname, avatar }) => ({
    id: target_id,
    name: nickname || '#',
    img: mediaUrl(avatar),
  }))
}
