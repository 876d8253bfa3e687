import { accountSettings } from './calls/accountSettings'
import { comment } from './calls/comment'
import { common } from './calls/common'
import { conversations } from './calls/conversations'
import { favorite } from './calls/favorite'
import { feedback } from './calls/feedback'
import { cards } from './calls/gameCards'
import { gift } from './calls/gift'
import { groups } from './calls/groups'
import { interests } from './calls/interests'
import { label } from './calls/label'
import { letter } from './calls/letter'
import { mapTalk } from './calls/mapTalk'
import { matching } from './calls/matching'
import { matchmaking } from './calls/matchmaking'
import { matchThree } from './calls/matchThree'
import { mentorOrders } from './calls/mentorOrders'
import { mentors } from './calls/mentors'
import { money } from './calls/money'
import { notice } from './calls/notice'
import { orderLists } from './calls/orderLists'
import { people } from './calls/people'
import { photos } from './calls/photos'
import { posts } from './calls/posts'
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

/** Everything that the app server answers under `/api/`. */
export const appCalls = new Map([
  ...accountSettings,
  ...cards,
  ...comment,
  ...common,
  ...conversations,
  ...favorite,
  ...feedback,
  ...gift,
  ...groups,
  ...interests,
  ...label,
  ...letter,
  ...mapTalk,
  ...matching,
  ...matchmaking,
  ...matchThree,
  ...mentorOrders,
  ...mentors,
  ...money,
  ...notice,
  ...orderLists,
  ...people,
  ...photos,
  ...posts,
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
])
