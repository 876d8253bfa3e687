import { type Ref, ref } from 'vue'

export interface Written {
  text: string
  /** The address of the chosen picture. */
  picture: string
}

interface Draft {
  show: Ref<boolean>
  text: Ref<string>
  picture: Ref<string>
}

interface Options {
  /** Resolves false when nothing was sent; the user has been told why. */
  send: (written: Written) => Promise<boolean>
  /** Stays open until the text is sent. Otherwise it closes at once, and comes back with what was refused. */
  waits?: boolean
  /** Tells the user when a text can't be sent. */
  refuses: (text: string) => boolean
}

/** Sends what a composer holds. Nothing that was typed gets lost, also not while a text is on its way. */
export function useSending({ show, text, picture }: Draft, options: () => Options) {
  const sending = ref(false)

  function takeOut(written: Written) {
    const laterText = text.value.startsWith(written.text) ? text.value.slice(written.text.length) : text.value
    const laterPicture = picture.value === written.picture ? '' : picture.value
    text.value = laterText
    picture.value = laterPicture
    show.value = !!(laterText || laterPicture)
  }

  function putBack(written: Written) {
    text.value = written.text + text.value
    picture.value ||= written.picture
    show.value = true
  }

  async function submit() {
    const { send, waits, refuses } = options()
    const written = { text: text.value, picture: picture.value }
    if (sending.value || !(written.text || written.picture) || refuses(written.text)) return
    if (!waits) takeOut(written)
    sending.value = !!waits
    let taken = false
    try {
      taken = await send(written)
    } finally {
      sending.value = false
      if (waits && taken) takeOut(written)
      if (!waits && !taken) putBack(written)
    }
  }

  return { sending, submit }
}
