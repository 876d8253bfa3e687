import type { AnswerOf, Sent } from '#contract/call'
import type { deskCalls } from '#contract/desk'
import { useIntervalFn } from '@vueuse/core'
import { ref, shallowRef } from 'vue'

type Calls = typeof deskCalls

export const serverAnswers = ref(true)

/** Asks the server; rejects with its reason when it refuses, and with none while it does not answer. */
export async function ask<Path extends keyof Calls>(path: Path, fields: Sent<Calls[Path]>) {
  const request = {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(fields),
  }
  const answer = await fetch(`/desk/api/${path}`, request)
    .then((response) => response.json() as Promise<AnswerOf<Calls[Path]>>)
    .catch(() => undefined)
  serverAnswers.value = !!answer
  if (answer?.code !== 1) throw new Error(answer?.msg)
  return answer.data
}

/** What the server tells, asked again every few seconds while the desk can be seen. */
export function useNews<News>(askForNews: () => Promise<News>, seconds: number) {
  const news = shallowRef<News>()
  async function refresh() {
    if (document.hidden) return
    // `serverAnswers` tells of failures.
    news.value = await askForNews().catch(() => news.value)
  }
  useIntervalFn(refresh, seconds * 1000, { immediateCallback: true })
  return { news, refresh }
}
