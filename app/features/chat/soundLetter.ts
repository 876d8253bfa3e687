import { mediaUrl } from '@/common/mediaUrl'
import { useSession } from '@/common/session'
import { playPrompt } from '@/kit/player'
import { useThrottleFn } from '@vueuse/core'

/** Letters that come all at once sound once. */
const play = useThrottleFn(() => playPrompt(mediaUrl('wenlo/common/prompt-sound.mp3')), 1000)

/** Tells of a letter of somebody else, unless the user wants it quiet. */
export function soundLetter() {
  const { sets } = useSession().userInfo.value
  if ((sets?.prompt_sound ?? 1) === 1) void play()
}
