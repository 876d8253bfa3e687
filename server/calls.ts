import { posts } from './calls/posts'
import { cards } from './calls/gameCards'
import { comment } from './calls/comment'
import { common } from './calls/common'
import { conversations } from './calls/conversations'
import { groups } from './calls/groups'
import { favorite } from './calls/favorite'
import { feedback } from './calls/feedback'
import { gift } from './calls/gift'
import { interests } from './calls/interests'
import { label } from './calls/label'
import { letter } from './calls/letter'
import { mapTalk } from './calls/mapTalk'
import { mentorOrders } from './calls/mentorOrders'
import { matchmaking } from './calls/matchmaking'
import { matchThree } from './calls/matchThree'
import { matching } from './calls/matching'
import { mentors } from './calls/mentors'
import { money } from './calls/money'
import { notice } from './calls/notice'
import { orderLists } from './calls/orderLists'
import { people } from './calls/people'
import { photos } from './calls/photos'
import { profile } from './calls/profile'
import { promotion } from './calls/promotion'
import { redPackets } from './calls/redPackets'
import { referrals } from './calls/referrals'
import { roomGifts } from './calls/roomGifts'
import { roomLinks } from './calls/roomLinks'
import { roomOrders } from './calls/roomOrders'
import { rooms } from './calls/rooms'
import { rebatePayouts } from './calls/shop/rebates'
import { songs } from './calls/songs'
import { stars } from './calls/stars'
import { taskMarket } from './calls/taskMarket'
import { user } from './calls/user'
import { video } from './calls/video'
import { videoUpload } from './calls/videoUpload'
import { voice } from './calls/voiceCalls'
import { wishes } from './calls/wishes'
import { accountSettings } from './calls/accountSettings'

/** Everything that the app server answers under `/api/`. */
export const appCalls = new Map([
  ...posts,
  ...cards,
  ...comment,
  ...common,
  ...conversations,
  ...groups,
  ...favorite,
  ...feedback,
  ...gift,
  ...interests,
  ...label,
  ...letter,
  ...mapTalk,
  ...mentorOrders,
  ...matchmaking,
  ...matching,
  ...matchThree,
  ...mentors,
  ...money,
  ...notice,
  ...orderLists,
  ...people,
  ...photos,
  ...profile,
  ...promotion,
  ...rebatePayouts,
  ...redPackets,
  ...referrals,
  ...roomGifts,
  ...roomLinks,
  ...roomOrders,
  ...rooms,
  ...songs,
  ...stars,
  ...taskMarket,
  ...user,
  ...video,
  ...videoUpload,
  ...voice,
  ...wishes,
  ...accountSettings,
])
