import { openCustomerService } from '@/common/openChat'
import { visit } from '@/common/navigation'
import { openShareCode } from './scan'

/** What the items of the floating menu open wherever it has them, by their keys. */
export const quickMenu: Record<string, () => unknown> = {
  shuoshuo: () => visit('/pages/publish/publish', { animation: 'slide-in-bottom' }),
  video: () => visit('/pages/publish/addvideo', { animation: 'slide-in-right' }),
  photo: () => visit('/pages/service/photos-template', { animation: 'slide-in-bottom' }),
  share: openShareCode,
  kefu: openCustomerService,
  korvany: () => visit('/pages/service/about', { animation: 'slide-in-right' }),
  hehuoren: () => visit('/pages/service/hehuoren', { animation: 'slide-in-right' }),
}
