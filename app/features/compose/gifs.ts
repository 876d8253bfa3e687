import { request } from '@/kit/request'
import { gifCatalogue } from '@/settings'
import { shallowRef } from 'vue'

export interface Gif {
  name: string
  url: string
}

const gifs = shallowRef<Gif[]>([])
let loading: Promise<void> | undefined

async function load() {
  const { statusCode, data } = await request(gifCatalogue)
  if (statusCode !== 200) throw new Error(`The list of GIFs answered ${statusCode}`)
  gifs.value = (data as { data: Gif[] }).data
    .filter(({ name }) => name.includes('gif'))
    .map(({ name, url }) => ({ name, url: new URL(url, gifCatalogue).href }))
}

/** The GIFs on offer, loaded once. They stay away without a message when they can't be had. */
export function useGifs() {
  loading ??= load().catch((failure) => {
    console.warn(failure)
    loading = undefined
  })
  return gifs
}

/** As many as asked, each of them any of the GIFs. */
export const drawGifs = (from: Gif[], count: number) =>
  from.length ? Array.from({ length: count }, () => from[Math.floor(Math.random() * from.length)]!) : []

export const findGifs = (from: Gif[], text: string) =>
  text ? from.filter(({ name }) => name.includes(text)) : []
