import { request } from '@/kit/request'
import { gifCatalogue } from '@/settings'
import { computed, shallowRef } from 'vue'

export interface Gif {
  name: string
  url: string
}

const catalogue = shallowRef<Gif[]>([])
let loading: Promise<void> | undefined

async function load() {
  const { statusCode, data } = await request(gifCatalogue)
  if (statusCode !== 200) throw new Error(`The list of GIFs answered ${statusCode}`)
  catalogue.value = (data as { data: Gif[] }).data.map(({ name, url }) => ({
    name,
    url: new URL(url, gifCatalogue).href,
  }))
}

/**
 * The GIFs on offer, loaded once. They stay away without a message when they can't be had. `first` tells how many
 * entries of the catalogue are looked at; not all of them are GIFs.
 */
export function useGifs(first = Infinity) {
  loading ??= load().catch((failure) => {
    console.warn(failure)
    loading = undefined
  })
  return computed(() => catalogue.value.slice(0, first).filter(({ name }) => name.includes('gif')))
}

/** As many as asked, each of them any of the GIFs. */
export const drawGifs = (from: Gif[], count: number) =>
  from.length ? Array.from({ length: count }, () => from[Math.floor(Math.random() * from.length)]!) : []

export const findGifs = (from: Gif[], text: string) =>
  text ? from.filter(({ name }) => name.includes(text)) : []
