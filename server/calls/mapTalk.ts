import { mapCategories, mapTalkCalls } from '#contract/mapTalk'
import { accepted } from '../answer'
import { expectUser } from '../rules/account/accounts'
import { latestOf, peopleAround, publishMessage } from '../rules/mapTalk'
import { once } from '../rules/money/purchases'
import { serve } from '../serve'

export const mapTalk = serve(mapTalkCalls, {
  'map/around': (context, point) => peopleAround(context, context.user, point),
  'map/catelist': () => mapCategories,
  'map/addinfo': (context, { purchase_id, ...form }) =>
    accepted(
      '发布成功',
      once(context, purchase_id, () => publishMessage(context, form)),
    ),
  'map/detail': (context, { ta_waste_id }) => latestOf(context, expectUser(context.db, ta_waste_id)),
})
