import { fromJson } from '#contract/jsonText'
import { mediaUrl } from '@/common/mediaUrl'
import { time_to_sec } from '@/common/texts'
import { store, uploadSound } from '@/common/uploads'
import { createPlayer } from '@/kit/player'
import { readonly, ref } from 'vue'

/** A voice introduction, as `sound_video` holds it. */
export interface VoiceIntroduction {
  type: 'audio'
  /** The clip: a full address, or a path in the bucket. */
  value: string
  /** "00:00:07" */
  seconds: string
  audioPlay: boolean
}

/** Reads `sound_video`; nothing when the user has not introduced themselves. */
export function readVoice(text = '') {
  const voice = fromJson<VoiceIntroduction>(text)
  return voice?.value ? voice : undefined
}

/** Uploads a recorded voice introduction; resolves with nothing when it is not stored, and the user knows why. */
export async function storeVoice(file: Blob): Promise<VoiceIntroduction | undefined> {
  const clip = await store(file, uploadSound)
  return clip && { type: 'audio', value: clip.fullurl, seconds: clip.seconds, audioPlay: true }
}

/** Plays a voice introduction and counts its seconds down. It plays to its end even if the page is left. */
export function useVoicePlayer() {
  const playing = ref(false)
  const left = ref(0)
  const player = createPlayer(endPauseEvent)
  let timer: ReturnType<typeof setInterval> | undefined

  function endPauseEvent() {
    clearInterval(timer)
    playing.value = false
    left.value = 0
    player.stop()
  }

  function startAudio({ value, seconds }: VoiceIntroduction) {
    player.play(mediaUrl(value))
    playing.value = true
    left.value = time_to_sec(seconds)
    timer = setInterval(() => (left.value > 0 ? left.value-- : endPauseEvent()), 1000)
  }

  return { playing: readonly(playing), left: readonly(left), startAudio, endPauseEvent }
}
