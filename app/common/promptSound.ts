import { playPrompt } from '@/kit/player'
import { useThrottleFn } from '@vueuse/core'
import { mediaUrl } from './mediaUrl'
import { useSession } from './session'

/** Letters that come all at once sound once. */
const play = useThrottleFn(() => playPrompt(mediaUrl('wenlo/common/prompt-sound.mp3')), 1000)

/** Tells of a letter or a call of somebody else, unless the user wants it quiet. */
export function soundPrompt() {
  const { sets } = useSession().userInfo.value
  if ((sets?.prompt_sound ?? 1) === 1) void play()
}
