import { $http } from '@/common/http'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { untilReached } from '@/common/untilAnswered'
import { storeVoice, type VoiceIntroduction } from '@/features/people/voiceIntroduction'
import { showToast } from '@/kit/messages'
import { ref } from 'vue'

/** Records the own voice introduction. `uploaded` also gets each new clip, as JSON text like the one in the record. */
export function useOwnVoice(uploaded?: (sound: string) => void) {
  const { userInfo } = useSession()
  const isRecordShow = ref(false)
  /** The new clip, until the record holds it. */
  const newSound = ref('')

  function recordAudio() {
    if (userInfo.value.sound_video_count > 0) isRecordShow.value = true
    else showToast('修改声音的次数已用完!')
  }

  /** Goes on asking when there is no answer: by then the recorder has closed, and its take is gone. */
  const introduce = untilReached(async (user_sound: VoiceIntroduction) => {
    const { code, msg } = await $http('ucenter/usersound', 'post', { user_sound })
    showToast(msg)
    if (code === 1) await refreshUser()
  })

  async function saveRecord(file: Blob) {
    const soundObj = await storeVoice(file)
    if (!soundObj) return
    isRecordShow.value = false
    newSound.value = JSON.stringify(soundObj)
    uploaded?.(newSound.value)

    try {
      // It serves only the page then.
      if (userInfo.value.sound_video_count) await introduce(soundObj)
    } finally {
      newSound.value = ''
    }
  }

  return { isRecordShow, newSound, recordAudio, saveRecord }
}
