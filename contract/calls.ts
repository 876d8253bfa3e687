import type { accountSettingCalls } from './accountSettings'
import type { commentCalls } from './comment'
import type { commonCalls } from './common'
import type { conversationCalls } from './conversations'
import type { favoriteCalls } from './favorite'
import type { feedbackCalls } from './feedback'
import type { gameCardCalls } from './gameCards'
import type { giftCalls } from './gift'
import type { groupCalls } from './groups'
import type { interestCalls } from './interests'
import type { labelCalls } from './label'
import type { letterCalls } from './letter'
import type { mapTalkCalls } from './mapTalk'
import type { matchingCalls } from './matching'
import type { matchmakingCalls } from './matchmaking'
import type { matchThreeCalls } from './matchThree'
import type { mentorOrderCalls } from './mentorOrders'
import type { mentorCalls } from './mentors'
import type { moneyCalls } from './money'
import type { noticeCalls } from './notice'
import type { orderListCalls } from './orderLists'
import type { peopleCalls } from './people'
import type { photoCalls } from './photos'
import type { postCalls } from './posts'
import type { profileCalls } from './profile'
import type { promotionCalls } from './promotion'
import type { redPacketCalls } from './redPackets'
import type { referralCalls } from './referrals'
import type { roomGiftCalls } from './roomGifts'
import type { roomLinkCalls } from './roomLinks'
import type { roomOrderCalls } from './roomOrders'
import type { roomCalls } from './rooms'
import type { accountCalls } from './shop/account'
import type { jdCalls } from './shop/jd'
import type { pinduoduoCalls } from './shop/pinduoduo'
import type { payoutCalls, rebateCalls } from './shop/rebates'
import type { rewardTaskCalls } from './shop/rewardTasks'
import type { taobaoCalls } from './shop/taobao'
import type { songCalls } from './songs'
import type { starCalls } from './stars'
import type { taskMarketCalls } from './taskMarket'
import type { userCalls } from './user'
import type { videoCalls } from './video'
import type { videoUploadCalls } from './videoUpload'
import type { voiceCalls } from './voiceCalls'
import type { wishCalls } from './wishes'

/** All calls of the app server, by path. */
export type AppCalls = typeof accountSettingCalls &
  typeof commentCalls &
  typeof commonCalls &
  typeof conversationCalls &
  typeof favoriteCalls &
  typeof feedbackCalls &
  typeof gameCardCalls &
  typeof giftCalls &
  typeof groupCalls &
  typeof interestCalls &
  typeof labelCalls &
  typeof letterCalls &
  typeof mapTalkCalls &
  typeof matchingCalls &
  typeof matchmakingCalls &
  typeof matchThreeCalls &
  typeof mentorCalls &
  typeof mentorOrderCalls &
  typeof moneyCalls &
  typeof noticeCalls &
  typeof orderListCalls &
  typeof payoutCalls &
  typeof peopleCalls &
  typeof photoCalls &
  typeof postCalls &
  typeof profileCalls &
  typeof promotionCalls &
  typeof redPacketCalls &
  typeof referralCalls &
  typeof roomCalls &
  typeof roomGiftCalls &
  typeof roomLinkCalls &
  typeof roomOrderCalls &
  typeof songCalls &
  typeof starCalls &
  typeof taskMarketCalls &
  typeof userCalls &
  typeof videoCalls &
  typeof videoUploadCalls &
  typeof voiceCalls &
  typeof wishCalls

/** All calls of the shop server. */
export type ShopCalls = typeof accountCalls &
  typeof jdCalls &
  typeof pinduoduoCalls &
  typeof rebateCalls &
  typeof rewardTaskCalls &
  typeof taobaoCalls
