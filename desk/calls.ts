import type { AnswerOf, Sent } from '#contract/call'
import type { deskCalls } from '#contract/desk'
import { useIntervalFn } from '@vueuse/core'
import { ref, shallowRef } from 'vue'

type Calls = typeof deskCalls

/** Asks the server; rejects with its reason when it refuses. */
export async function ask<Path extends keyof Calls>(path: Path, fields: Sent<Calls[Path]>) {
  const response = await fetch(`/desk/api/${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(fields),
  })
  const answer = (await response.json()) as AnswerOf<Calls[Path]>
  if (answer.code !== 1) throw new Error(answer.msg)
  return answer.data
}

export const serverAnswers = ref(true)

/** What the server tells, asked again every few seconds while the desk can be seen. */
export function useNews<News>(askForNews: () => Promise<News>, seconds: number) {
  const news = shallowRef<News>()
  async function refresh() {
    if (document.hidden) return
    try {
      news.value = await askForNews()
      serverAnswers.value = true
    } catch {
      serverAnswers.value = false
    }
  }
  useIntervalFn(refresh, seconds * 1000, { immediateCallback: true })
  return { news, refresh }
}
