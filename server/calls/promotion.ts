import { eq } from 'drizzle-orm'
import { promotionCalls } from '#contract/promotion'
import { serve } from '../serve'
import { users } from '../tables/users'

export const promotion = serve(promotionCalls, {
  'promotion/sharingcode': ({ db, user }) => {
    db.update(users).set({ recommend_first_login: 1 }).where(eq(users.id, user.id)).run()
  },
})
