import { type MatchmakingForm, matchmakingRefusal } from '#contract/matchmakingProfile'
import type { Region } from '#contract/regions'
import { keepDraft } from '@/common/drafts'
import { $http } from '@/common/http'
import { mediaUrl } from '@/common/mediaUrl'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { readVoice } from '@/features/people/voiceIntroduction'
import { showToast, withMask } from '@/kit/messages'
import { computed, reactive, ref } from 'vue'

/** How the user presents themselves to those who look for a partner. */
export function useMatchmakingForm() {
  const { userInfo } = useSession()

  /** What the user has changed stands above the record until it is sent, however often the record is loaded anew. */
  const edited = ref<Partial<MatchmakingForm>>({})
  const field = <Name extends keyof MatchmakingForm>(name: Name) =>
    computed({
      get: () => (edited.value as Partial<MatchmakingForm>)[name] ?? userInfo.value[name],
      set: (value) => (edited.value = { ...edited.value, [name]: value }),
    })
  const form = reactive({
    delisting_name: field('delisting_name'),
    delisting_duties: field('delisting_duties'),
    delisting_bio: field('delisting_bio'),
    delisting_describe: field('delisting_describe'),
    delisting_marriage: field('delisting_marriage'),
    delisting_height: field('delisting_height'),
    delisting_education: field('delisting_education'),
    delisting_income: field('delisting_income'),
    delisting_area_code: field('delisting_area_code'),
    delisting_address: field('delisting_address'),
    delisting_province_name: field('delisting_province_name'),
    delisting_city_name: field('delisting_city_name'),
    delisting_area_name: field('delisting_area_name'),
  })

  /** A new voice belongs to the profile once the form is sent. */
  const newSound = ref('')
  const delisting_sound = computed(() => userInfo.value.delisting_sound || newSound.value)

  keepDraft('matchmaking', reactive({ edited, newSound }))
  void dropLostSound()

  /** The form takes no second voice, so one that the server no longer has must not stay in its way. */
  async function dropLostSound() {
    const voice = readVoice(newSound.value)
    const file = voice && (await fetch(mediaUrl(voice.value), { method: 'HEAD' }).catch(() => undefined))
    if (file?.status === 404) newSound.value = ''
  }

  function chooseRegion({ area_code, address, province_name, city_name, area_name }: Region) {
    form.delisting_area_code = area_code
    form.delisting_address = address
    form.delisting_province_name = province_name
    form.delisting_city_name = city_name
    form.delisting_area_name = area_name
  }

  async function submit() {
    const voice = readVoice(delisting_sound.value)
    const { interest_arr } = userInfo.value
    const refusal = matchmakingRefusal({ ...form, interest_arr, delisting_sound: voice })
    if (refusal) return showToast(refusal)
    await withMask('正在提交', async () => {
      const { code, msg } = await $http('ucenter/adddelisting', 'post', { ...form, delisting_sound: voice! })
      showToast(msg)
      if (code !== 1) return
      await refreshUser()
      edited.value = {}
      newSound.value = ''
    })
  }

  return { form, newSound, delisting_sound, chooseRegion, submit }
}
