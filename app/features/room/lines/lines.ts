import type { CommentFrame, SongFrame } from '#contract/roomFrames'
import { buy } from '@/common/buy'
import { direct } from '@/common/http'
import type { Written } from '@/features/compose/sending'
import { textToNodes } from '@/features/compose/textNodes'
import { showToast } from '@/kit/messages'
import { shallowRef } from 'vue'
import type { OnFrame } from '../roomSocket'

/** Longer ago than that, nobody reads on. */
const SHOWN = 300

/** What is told in a room. */
type Line = CommentFrame | SongFrame

/** What is told in a room while the user is there, each comment once, also after the phone was out of reach. */
export function useLines(room_num: number, onFrame: OnFrame) {
  const commentList = shallowRef<Line[]>([])
  /** The newest comment in the room. Whatever comes after it while this phone is out of reach is fetched later. */
  let lastComment: number | undefined

  const showLines = (lines: Line[]) => (commentList.value = [...commentList.value, ...lines].slice(-SHOWN))

  function addComments(comments: CommentFrame[]) {
    const missed = comments.filter(({ id }) => id > (lastComment ?? 0))
    if (!missed.length) return
    showLines(missed)
    lastComment = missed.at(-1)!.id
  }

  onFrame((frame) => {
    if (frame.code === 'enterroom') {
      addComments(frame.comments)
      lastComment = Math.max(lastComment ?? 0, frame.last_comment)
    } else if (frame.code === 'comment') addComments([frame])
    else if (frame.code === 'choose_song') showLines([frame])
  })

  return {
    commentList,
    lastComment: () => lastComment,
    /** Shows a comment to all; it comes back by the socket. Resolves whether it was taken. */
    async commentAdd({ text, picture }: Written) {
      const comment = { room_num, text, images: picture, describe: textToNodes(text) }
      const { code, msg } = await buy(`room comment ${room_num}`, comment, (comment) =>
        direct('soundroom/addcomment', 'post', comment),
      )
      if (code !== 1) showToast(msg)
      return code === 1
    },
  }
}
