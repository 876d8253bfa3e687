import type { MentorCard } from '#contract/gameCards'
import { fromJson } from '#contract/jsonText'
import { keepDraft } from '@/common/drafts'
import { dataOrTell } from '@/common/failures'
import { $http } from '@/common/http'
import { untilReached } from '@/common/untilAnswered'
import { readVoice, type VoiceIntroduction } from '@/features/people/voiceIntroduction'
import { showToast } from '@/kit/messages'
import { reactive, ref } from 'vue'

/** How a mode sends the form. In any other mode it only shows the service. */
const forms = new Map([
  ['apply', { path: 'ucenter/applymentor', text: '申请认证导师' } as const],
  ['edit', { path: 'ucenter/editmentor', text: '编辑导师资料' } as const],
])

/** The service that a mentor offers with a game card. */
export function useMentorForm(card_id: number, code: string) {
  const form = forms.get(code)

  const cardInfo = ref<MentorCard>()
  const written = reactive({
    mentor_logo: '',
    mentor_describe: '',
    mentor_sound: undefined as VoiceIntroduction | undefined,
    mentor_skill_image: [] as string[],
  })
  const forget = keepDraft(() => (form && cardInfo.value ? `mentor ${code} ${card_id}` : ''), written)
  /** The number that is known to be the owner's. */
  const provedPhone = ref('')
  /** Whether the question for the card has ended. */
  const asked = ref(false)

  const init = untilReached(async () => {
    const card = await dataOrTell($http('ucenter/cardinfo', 'get', { card_id })).finally(
      () => (asked.value = true),
    )
    if (!card) return
    const { mentor_logo, mentor_describe } = card
    const mentor_sound = readVoice(card.mentor_sound)
    const mentor_skill_image = fromJson(card.mentor_skill_image) ?? []
    Object.assign(written, { mentor_logo, mentor_describe, mentor_sound, mentor_skill_image })
    provedPhone.value = card.mentor_phone
    cardInfo.value = card
  })

  /** Resolves true once the server has taken the form. */
  async function submit() {
    const { mentor_sound } = written
    if (!mentor_sound) return void showToast('请完善介绍声音!')
    // The form doesn't hold the number, so a new one would be lost.
    if (cardInfo.value!.mentor_phone !== provedPhone.value) return void showToast('请先完成手机验证')
    const { code, msg } = await $http(form!.path, 'post', { card_id, ...written, mentor_sound })
    showToast(msg)
    if (code === 1) forget()
    return code === 1
  }

  return { form, cardInfo, written, provedPhone, asked, init, submit }
}
