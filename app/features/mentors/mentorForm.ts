import type { MentorCard } from '#contract/gameCards'
import { fromJson } from '#contract/jsonText'
import { dataOrTell } from '@/common/failures'
import { $http } from '@/common/http'
import { untilAnswered } from '@/common/untilAnswered'
import { readVoice, type VoiceIntroduction } from '@/features/people/voiceIntroduction'
import { showToast } from '@/kit/messages'
import { ref } from 'vue'

/** How a mode sends the form. In any other mode it only shows the service. */
const forms = new Map([
  ['apply', { path: 'ucenter/applymentor', text: '申请认证导师' } as const],
  ['edit', { path: 'ucenter/editmentor', text: '编辑导师资料' } as const],
])

/** The service that a mentor offers with a game card. */
export function useMentorForm(card_id: number, code: string) {
  const form = forms.get(code)

  const cardInfo = ref<MentorCard>()
  const soundObj = ref<VoiceIntroduction>()
  const skills = ref<string[]>([])
  /** The number that is known to be the owner's. */
  const provedPhone = ref('')
  /** Whether the question for the card has ended. */
  const asked = ref(false)

  const init = untilAnswered(async () => {
    const card = await dataOrTell($http('ucenter/cardinfo', 'get', { card_id })).finally(
      () => (asked.value = true),
    )
    if (!card) return
    cardInfo.value = card
    provedPhone.value = card.mentor_phone
    soundObj.value = readVoice(card.mentor_sound)
    skills.value = fromJson(card.mentor_skill_image) ?? []
  })

  /** Resolves true once the server has taken the form. */
  async function submit() {
    const { mentor_logo, mentor_describe, mentor_phone } = cardInfo.value!
    if (!soundObj.value) return void showToast('请完善介绍声音!')
    // The form doesn't hold the number, so a new one would be lost.
    if (mentor_phone !== provedPhone.value) return void showToast('请先完成手机验证')
    const { code, msg } = await $http(form!.path, 'post', {
      card_id,
      mentor_logo,
      mentor_describe,
      mentor_sound: soundObj.value,
      mentor_skill_image: skills.value,
    })
    showToast(msg)
    return code === 1
  }

  return { form, cardInfo, soundObj, skills, provedPhone, asked, init, submit }
}
