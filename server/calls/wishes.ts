/*
 * Lists wishes by the page and takes them back; requests count pages from 0, wishPage from 1, so
 * page 0 becomes 1.
 */
import { wishCalls } from '#contract/wishes'
import { accepted } from '../answer'
import { takeBackWish, wishPage } from '../rules/wishes'
import { serve } from '../serve'

export const wishes = serve(wishCalls, {
  'soundroom/wishlist': (context, { page, pagesize }) => wishPage(context, { page: page + 1, pagesize }),
  'soundroom/delwish': (context, { wish_id }) => {
    takeBackWish(context, wish_id)
    return accepted('愿望已删除')
  },
})
