import { visit } from '@/common/navigation'
import { openShareCode } from '@/features/people/scan'

/** What the items of the floating menu open that all pages have, by their keys. */
export const quickMenu: Record<string, () => unknown> = {
  shuoshuo: () => visit('/pages/publish/publish', { animation: 'slide-in-bottom' }),
  video: () => visit('/pages/publish/addvideo', { animation: 'slide-in-right' }),
  photo: () => visit('/pages/service/photos-template', { animation: 'slide-in-bottom' }),
  share: openShareCode,
}
