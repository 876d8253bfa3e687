import { commonCalls } from '#contract/common'
import { newestPackage } from '../rules/versions'
import { serve } from '../serve'

export const common = serve(commonCalls, {
  'common/check': ({ db, origin }) => newestPackage(db, origin),
})
