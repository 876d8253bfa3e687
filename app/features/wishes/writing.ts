import { keepDraft } from '@/common/drafts'
import type { Written } from '@/features/compose/sending'
import { showToast } from '@/kit/messages'
import { reactive, ref, toRefs, watch } from 'vue'

/**
 * What is written on the wish wall. One composer writes to the others and, while the form of a wish is open, also the
 * text of that wish. `talk` tells the others; `begun` is what the composer holds at first.
 */
export function useWishWriting(talk: (written: Written) => Promise<boolean>, begun: Partial<Written> = {}) {
  const composer = ref({ show: false, text: '', picture: '' })
  /** What an empty composer says until it has been closed once. */
  const hint = ref<string | undefined>('有爱评论～')
  const { text, picture } = toRefs(composer.value)
  keepDraft('wish wall', reactive({ text, picture }))
  Object.assign(composer.value, begun)
  const judgeWishPop = ref(false)
  const wishText = ref('')
  /** The composer belongs to the wish, until it closes. */
  const setPinglunShow = ref(false)
  /** The picture for the others, meanwhile. */
  let laterPicture = ''

  watch(
    () => composer.value.text,
    (text) => judgeWishPop.value && (wishText.value = text),
  )
  watch(
    () => composer.value.show,
    (show) => {
      if (!show) hint.value = undefined
      if (show || !setPinglunShow.value) return
      setPinglunShow.value = false
      composer.value.picture = laterPicture
    },
  )
  watch(judgeWishPop, (open) => open || (wishText.value = ''))

  /** Takes a wish out of the form, and out of the composer; a line for the others stays there. */
  function delWishText(text = wishText.value) {
    if (composer.value.text === text) composer.value.text = ''
    wishText.value = ''
  }

  return {
    composer,
    hint,
    judgeWishPop,
    wishText,
    delWishText,
    writeWish() {
      setPinglunShow.value = true
      laterPicture = composer.value.picture
      composer.value.picture = ''
      composer.value.show = true
    },
    async send(written: Written) {
      if (!setPinglunShow.value) return talk(written)
      if (written.picture) showToast('愿望里只能写文字和表情！')
      else {
        wishText.value = written.text
        composer.value.show = false
      }
      // It is only sent with the form.
      return false
    },
    /** Ends the writing of a wish that now stands on the wall; a spoken one has no text. */
    closeForm(text: string) {
      // Whoever has written on meanwhile has not finished.
      if (text && text !== wishText.value) return
      delWishText(text)
      judgeWishPop.value = false
    },
  }
}
