import { visit } from '@/common/navigation'
import { writeStored } from '@/kit/storage'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** The post that its page opens with. */
    square_article_id: number
  }
}

export function openPost(id: number) {
  writeStored('square_article_id', id)
  return visit('/pages/square/detail')
}
