import { jdSite } from '@/settings'

/** A whole text that is a link and nothing else: no blanks, Chinese characters or words around it. */
const link = /^(https?|ftps?):\/\/[\w-]+\.[\w-]([\w.,@?^=%&:/~+#-]*[\w@?^=%&/~+#-])?$/

/** What JD is asked for: the number of the goods behind a link of JD's, any other text as it is. */
export function jdKeyword(text: string): { keyword: string } | { refusal: string } {
  if (!link.test(text)) return { keyword: text }
  if (!text.includes(jdSite)) return { refusal: '该链接不是京东商品' }
  const keyword = /\/(\d+)\.html/i.exec(text)?.[1]
  return keyword ? { keyword } : { refusal: '获取京东商品SKU异常' }
}
