import type { Answer } from '#contract/call'
import { type Comment, Commented, type Reply } from '#contract/comment'
import { askToDelete } from '@/common/askToDelete'
import { buy } from '@/common/buy'
import { displayName } from '@/common/displayName'
import { keepDraft } from '@/common/drafts'
import { orRefusal } from '@/common/failures'
import { direct, noPlatform } from '@/common/http'
import { useSession } from '@/common/session'
import { untilAnswered } from '@/common/untilAnswered'
import type { Written } from '@/features/compose/sending'
import { textToNodes } from '@/features/compose/textNodes'
import { showToast, withMask } from '@/kit/messages'
import { reactive, ref, shallowRef, watch } from 'vue'

const usualHint = '有爱评论，说点好听的～'

export type Thread = ReturnType<typeof useThread>

/**
 * The comments on a post, a video or a message on the map, and what users do with them. The page draws them as
 * `<CommentThread :thread />`, lets users write by `<CommentBar :thread />`, and calls `getComment` with the id of
 * what it shows:
 *
 *     const thread = useThread<Article>(Commented.post)
 *     void thread.getComment(id)
 */
export function useThread<Target extends { waste_id: number }>(use_type: number, firstHint = usualHint) {
  /** What is commented on, as the latest answer had it. */
  const article = shallowRef<Target>()
  const pinlunList = shallowRef<Comment[]>([])
  /** Why there is nothing to comment on: it is gone, or not for this user. */
  const refusal = ref('')
  /** Nobody knows yet whether there are any comments. */
  const loading = ref(false)
  /** With the replies. */
  const pinlunNum = ref(0)
  /** The comments whose replies are hidden. */
  const folded = ref(new Set<number>())

  const isopen = ref(false)
  const value = ref('')
  const imageURL = ref('')
  const placeholder = ref(firstHint)

  /** The comment that the user has written last, once it is in the list. */
  const written = ref(0)
  const { userInfo } = useSession()

  const target = ref(0)
  const draft = ref('')
  keepDraft(draft, reactive({ value, imageURL }))
  /** The comment that gets a reply; 0 when the thing itself gets a comment. */
  let pid = 0

  /** Turns to the thing itself, or to whom the user answers. What was typed stays with what it is about. */
  function turnTo(comment = 0, reply = comment) {
    const about = `comment ${use_type} ${target.value}${reply ? ` ${reply}` : ''}`
    if (about === draft.value) return
    value.value = ''
    imageURL.value = ''
    pid = comment
    draft.value = about
  }

  let asked = 0

  const load = untilAnswered(async () => {
    const question = ++asked
    const article_id = target.value
    const answer = await (use_type === Commented.map
      ? direct('comment/maplist', 'get', { article_id, use_type })
      : direct('comment/clist', 'get', { article_id, ...(use_type && { ...noPlatform, use_type }) }))
    if (question !== asked) return
    loading.value = false
    refusal.value = answer.code === 1 ? '' : answer.msg
    if (answer.code !== 1) return showToast(answer.msg)
    // Pages count on: likes and gifts.
    article.value = reactive(answer.article) as Target & typeof answer.article
    pinlunNum.value = answer.all
    pinlunList.value = answer.data
    folded.value.clear()
  })

  function getComment(id: number) {
    if (id !== target.value) {
      target.value = id
      turnTo()
      article.value = undefined
      pinlunNum.value = 0
      pinlunList.value = []
      loading.value = true
      isopen.value = false
    }
    return load()
  }

  const openPinglun = () => (isopen.value = true)

  /** Answers a comment, or one of its replies. */
  function huifu(comment: Comment, reply: Reply = comment) {
    turnTo(comment.id, reply.id)
    placeholder.value = `回复：${displayName(reply.user)}`
    openPinglun()
  }

  watch(isopen, (open) => {
    if (open) return
    placeholder.value = usualHint
    turnTo()
  })

  async function sendSMS({ text, picture }: Written) {
    const written = {
      ...(use_type && { use_type }),
      article_id: target.value,
      pid,
      gift_id: 0,
      images: picture,
      describe: textToNodes(text),
    }
    const { code, msg } = await withMask('正在发送...', () =>
      buy(`comment ${use_type} ${target.value}`, written, (comment) =>
        direct('comment/add', 'post', comment),
      ),
    )
    if (code !== 1) showToast(msg)
    // An earlier one may be there, whatever becomes of this.
    void load().then(() => code === 1 && findWritten())
    return code === 1
  }

  function findWritten() {
    const own = pinlunList.value
      .flatMap((comment) => [comment, ...comment.childs])
      .filter(({ waste_id }) => waste_id === userInfo.value.waste_id)
    written.value = Math.max(0, ...own.map(({ id }) => id))
  }

  async function change(work: Promise<Answer<null>>) {
    const { code, msg } = await orRefusal(work)
    if (code !== 1) showToast(msg)
    // Also after a refusal: the comment may be gone.
    await load()
  }

  const tolike = ({ id }: Reply, type: 'add' | 'del') =>
    change(direct('comment/thumbs', 'post', { comment_id: id, type }))

  /** Deletes an own comment, and `content` tells what goes with it. */
  async function deletepinlun({ id }: Reply, content = '') {
    if (!(await askToDelete(content))) return
    await change(withMask('正在删除', () => direct('comment/del', 'post', { id })))
  }

  /** Hides the replies to a comment, or shows them again. */
  function zhangkai({ id }: Comment) {
    if (!folded.value.delete(id)) folded.value.add(id)
  }

  return reactive({
    article,
    pinlunList,
    refusal,
    loading,
    pinlunNum,
    folded,
    isopen,
    value,
    imageURL,
    placeholder,
    written,
    getComment,
    openPinglun,
    huifu,
    sendSMS,
    tolike,
    deletepinlun,
    zhangkai,
  })
}
