import type { Answer, PagedData } from '#contract/call'
import { $http } from '@/common/http'
import { openPost } from '@/features/works/openPost'

/** What the message centre lists beside conversations. */
interface Card {
  id: number | string
  title: string
  text: string
  createtime: number
  /** Of notices only. */
  unread?: boolean
  tap?: () => unknown
}

const msgNumData: Record<number, string> = {
  0: '点赞',
  1: '关注',
  2: '评论',
  3: '打赏',
  4: '分享',
  5: '邀请',
  6: '购买游戏指导',
  7: '游戏指导任务',
  8: '一级推荐收益',
  9: '二级推荐收益',
  10: '被打赏',
  11: '点歌服务',
  12: '点歌',
  13: '申请导师',
  14: '编辑导师资料',
  15: '获得邀请收益',
  100: '语音',
  200: '申请完成任务',
  201: '拒绝完成任务',
  202: '完成任务',
  203: '发布任务完结',
  1000: '系统通知',
}

const msgObjFavorite: Record<number, string> = { 0: '说说', 3: '评论', 6: '地图信息', 7: '地图信息评论' }

const pageOf = (page: number) => ({ page, pagesize: 15 })

function cardsOf<Row>(answer: Answer<PagedData<Row>>, cardOf: (row: Row) => Card) {
  if (answer.code === 1) return { total: answer.data.total, data: answer.data.data.map(cardOf) }
}

/** Loads a page of each list. */
export const records = {
  notice: async (page: number) =>
    cardsOf(
      await $http('notice/mynotice', 'get', pageOf(page)),
      ({ id, classify, memo, click_num, createtime }) => ({
        id,
        title: msgNumData[classify] ?? '',
        text: memo,
        createtime,
        unread: click_num === 0,
        tap: () => $http('notice/clicknum', 'get', { notice_id: id }),
      }),
    ),

  comment: async (page: number) =>
    cardsOf(
      await $http('notice/mycomment', 'get', pageOf(page)),
      ({ id, use_type, article_id, createtime }) => {
        const name = use_type === 1 ? '地图信息' : '说说'
        return {
          id,
          title: `评论${name}`,
          text: `我评论了ID:${article_id}的${name}`,
          createtime,
          tap: use_type === 0 ? () => openPost(article_id) : undefined,
        }
      },
    ),

  like: async (page: number) =>
    cardsOf(await $http('notice/myfavorite', 'get', pageOf(page)), ({ classify, article_id, createtime }) => {
      const name = msgObjFavorite[classify] ?? ''
      return {
        id: `${classify}/${article_id}`,
        title: name,
        text: `我点赞了ID:${article_id}的${name}`,
        createtime,
        tap: classify === 0 ? () => openPost(article_id) : undefined,
      }
    }),
}
