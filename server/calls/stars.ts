import { starCalls } from '#contract/stars'
import { accepted } from '../answer'
import { chatroomLevels } from '../rules/people/levels'
import { signDays, signIn } from '../rules/stars/stars'
import { shopItems } from '../rules/stars/starShop'
import { collectStars, taskList } from '../rules/stars/dailyTasks'
import { serve } from '../serve'

export const stars = serve(starCalls, {
  'dailytask/index': (work) => ({
    sign: signDays(work.user, work.now),
    daily: taskList(work, work.user),
    // No page shows these.
    permanent: [],
  }),

  'dailytask/dosign': (work) => {
    const { coupon, ...reward } = signIn(work, work.user)
    return accepted(coupon ? '签到成功，送你一张优惠券' : '签到成功', reward)
  },

  'dailytask/receive': (work, { task_id }) => collectStars(work, work.user, task_id),

  'coupon/index': (_, { sales_cate }) => ({ data: shopItems(sales_cate) }),

  'level/chatroomlevel': () => chatroomLevels,
  'level/equity': () => null,
})
