import { Mark } from '#contract/marks'
import { $http } from '@/common/http'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'

const { userInfo, changeInfo } = useSession()

export const isLiked = (id: number) => userInfo.value.thumbs.includes(id)

/** Likes a post, or takes the like back. The record on the screen, which must be reactive, counts it. */
export async function toggleLike(article: { id: number; like_number: number }) {
  const { id } = article
  const liked = isLiked(id)
  const { code, msg } = await (liked
    ? $http('favorite/cancelcare', 'post', { classify: Mark.likePost, event: 0, target_id: id })
    : $http('favorite/create', 'post', { classify: Mark.likePost, type: 0, article_id: id }))
  if (code === 1) {
    article.like_number += liked ? -1 : 1
    const { thumbs } = userInfo.value
    changeInfo({ thumbs: liked ? thumbs.filter((other) => other !== id) : [...thumbs, id] })
  } else if (!liked) showToast(msg)
  // A like also earns stars; and after a refusal the heart shows what the server knows.
  await refreshUser()
  // The answer to the first try got lost, so the like is there but not counted here.
  if (code !== 1 && !liked && isLiked(id)) article.like_number++
}
