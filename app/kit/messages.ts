import { computed, reactive, ref, watch } from 'vue'
import { shieldFinger } from './fingerShield'

// What the phone shows over all pages: one toast, one mask, and one question at a time.

interface ToastOptions {
  duration?: number
  icon?: 'none' | 'success' | 'error'
  position?: 'center' | 'top' | 'bottom'
  /** Blocks touches while the toast shows. */
  mask?: boolean
  /** Goes with the page in front when that closes or is covered. */
  ofPage?: boolean
}

export const toast = ref<{ text: string } & Required<ToastOptions>>()
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Shows a short text. A new toast takes the place of the old one; one without text shows nothing. */
export function showToast(text: string | null | undefined, options: ToastOptions = {}) {
  if (!text) return
  const { duration = 1500, icon = 'none', position = 'center', mask = false, ofPage = false } = options
  toast.value = { text, duration, icon, position, mask, ofPage }
  clearTimeout(toastTimer)
  toastTimer = setTimeout(() => (toast.value = undefined), duration)
}

/** Tells what goes on, as long as it does, the page stays in front and no other toast comes. The phone stays usable. */
export async function toastDuring(text: string, work: Promise<unknown>) {
  // No request takes longer.
  showToast(text, { duration: 60_000, ofPage: true })
  const own = toast.value
  try {
    await work
  } finally {
    if (toast.value === own) toast.value = undefined
  }
}

const masks = reactive<{ text: string }[]>([])
/** Of several works that go on at once, the latest. */
export const mask = computed(() => masks.at(-1))

/** Covers the phone while the work goes on, and answers what the work does. `tell` changes the mask's text. */
export async function withMask<Result>(
  text: string,
  work: (tell: (text: string) => void) => Promise<Result>,
) {
  const own = reactive({ text })
  masks.push(own)
  try {
    return await work((text) => (own.text = text))
  } finally {
    masks.splice(masks.indexOf(own), 1)
  }
}

export interface Question {
  id: number
  /** How it is drawn: the app's modal, the system's alert, a list of actions, or a sheet of another app. */
  look: 'modal' | 'alert' | 'actions' | 'outside'
  title: string
  content: string
  /** Who asks, on an `outside` sheet, and the picture it shows. */
  app: string
  picture: string
  choices: string[]
  /** The place of the choice that stands for "no", and for the back key. -1: there is none. */
  cancel: number
  /** The page in front asks, and takes the question along when it closes or is covered. */
  ofPage: boolean
  answer: (choice: number) => void
}

const questions = reactive<Question[]>([])
export const question = computed(() => questions[0])
watch(question, shieldFinger)
let lastQuestion = 0

function put(asked: Pick<Question, 'look' | 'choices'> & Partial<Question>) {
  return new Promise<number>((resolve) => {
    const id = ++lastQuestion
    // Another app comes to the front at once; what this one asks waits for its turn.
    const enqueue = asked.look === 'outside' ? 'unshift' : 'push'
    questions[enqueue]({
      title: '',
      content: '',
      app: '',
      picture: '',
      cancel: -1,
      ofPage: false,
      ...asked,
      id,
      answer(choice) {
        const place = questions.findIndex((question) => question.id === id)
        if (place < 0) return
        questions.splice(place, 1)
        resolve(choice)
      },
    })
  })
}

/**
 * A modal with a question; resolves true when the user confirms. When another page comes to the front that means "no",
 * unless the app itself asks: `ofPage: false`. With `cancel` false it only tells, and stays until that is read.
 */
export async function ask(options: {
  title?: string
  content: string
  confirm?: string
  cancel?: string | false
  ofPage?: boolean
}) {
  const { title = '', content, confirm = '确定', cancel = '取消', ofPage = true } = options
  if (cancel === false) return (await put({ look: 'modal', title, content, choices: [confirm] })) === 0
  return (await put({ look: 'modal', title, content, choices: [cancel, confirm], cancel: 0, ofPage })) === 1
}

/** The system's own alert; resolves when the user has confirmed it. */
export async function alertText(content: string) {
  await put({ look: 'alert', content, choices: ['确定'] })
}

/** A list of actions that slides in from below; resolves with the chosen place, or -1. */
export const choose = (choices: string[], title = '') =>
  put({ look: 'actions', choices, title, ofPage: true })

/**
 * Stands for what a browser lacks: a question of the system or of another app, drawn as a plain sheet
 * that says it is simulated. The back key answers with the last choice.
 */
export async function askOutside<Value>(asked: {
  app: string
  title: string
  text?: string
  picture?: string
  choices: { text: string; value: Value }[]
}) {
  const { app, title, text = '', picture = '', choices } = asked
  const cancel = choices.length - 1
  const chosen = await put({
    look: 'outside',
    app,
    title,
    picture,
    content: text,
    choices: choices.map((choice) => choice.text),
    cancel,
  })
  return (choices[chosen] ?? choices[cancel]!).value
}

/** Ends what the page in front tells, and answers with "no" whatever it has asked. */
export function dropWithPage() {
  if (toast.value?.ofPage) toast.value = undefined
  for (const { answer, cancel } of questions.filter(({ ofPage }) => ofPage)) answer(cancel)
}

/** Whether the user has to wait. While there is a question, the work waits for them. */
export const isMasked = () => !!mask.value && !question.value

/** What lies over the pages takes the back key: a question is answered with "no", a mask swallows it. */
export function takeBackKey() {
  if (isMasked()) return true
  const asked = question.value
  if (!asked) return false
  if (asked.look === 'actions') asked.answer(-1)
  else if (asked.cancel >= 0) asked.answer(asked.cancel)
  return true
}
