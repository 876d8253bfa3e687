import { type PhotoOwner, photoCalls } from '#contract/photos'
import { accepted } from '../answer'
import type { Paging } from '../queries'
import { buyRefresh, firstPeople, morePeople, photosOf, savePhotos } from '../rules/photoWall'
import { once } from '../rules/money/purchases'
import { serve } from '../serve'

/** The server chooses whom it shows, so there is only one page. */
const pageWith = (data: PhotoOwner[], { pagesize }: Paging) => ({
  total: data.length,
  per_page: pagesize,
  current_page: 1,
  last_page: 1,
  data,
})

export const photos = serve(photoCalls, {
  'ucenter/photos': ({ user, origin }) => photosOf(user, origin),
  'ucenter/atlas': (context, { atlas }) => savePhotos(context, atlas),

  'ucenter/atlasindex': (context, paging) => pageWith(firstPeople(context, paging.pagesize), paging),

  'ucenter/atlasrefresh': (context, { page, pagesize, purchase_id, ...filter }) =>
    pageWith(morePeople(context, purchase_id, pagesize, filter), { page, pagesize }),

  'ucenter/goonrefresh': (context, { purchase_id }) => {
    once(context, purchase_id, () => {
      buyRefresh(context)
      return 1
    })
    return accepted('购买成功')
  },
})
