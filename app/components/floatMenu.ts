import { serverUrl } from '@/common/mediaUrl'
import korvany from '@/static/korvany.svg'
import logo from '@/static/logo.svg'
import type { Component } from 'vue'
import IconPlus from '~icons/mingcute/add-line'
import IconRecord from '~icons/mingcute/bill-fill'
import IconVideo from '~icons/mingcute/camcorder-fill'
import IconCamera from '~icons/mingcute/camera-fill'
import IconEdit from '~icons/mingcute/edit-2-fill'
import IconCategories from '~icons/mingcute/grid-fill'
import IconHeart from '~icons/mingcute/heart-fill'
import IconHome from '~icons/mingcute/home-4-fill'
import IconReload from '~icons/mingcute/refresh-2-line'
import IconShare from '~icons/mingcute/share-forward-fill'

/** In steps from the centre button. */
type Offset = [right: number, down: number]

interface MenuItem {
  key: string
  label: string
  /** An icon, or the address of a picture. */
  icon: Component | string
  /** The icon is larger, and stands for the label. */
  whole?: true
  colour: string
  /** Its place in the open menu: of shape 1, and of any other shape if that differs. */
  first: Offset
  other?: Offset
}

const partner = serverUrl('assets/play/hehuoren60.png')

export const basic: MenuItem[] = [
  { key: 'photo', label: '写真', icon: IconCamera, colour: '#d43a66', first: [0, -1] },
  { key: 'video', label: '视频', icon: IconVideo, colour: '#b5590f', first: [0, -2], other: [1, 0] },
  { key: 'share', label: '分享码', icon: IconShare, colour: '#12805f', first: [0, -3], other: [2, 0] },
  { key: 'shuoshuo', label: '说说', icon: IconEdit, colour: '#6f5ae6', first: [-1, 0] },
]

const user: MenuItem[] = [
  ...basic,
  { key: 'kefu', label: '客服', icon: logo, colour: '#2468e0', first: [0, -4], other: [3, 0] },
  { key: 'korvany', label: 'Korvany', icon: korvany, colour: '#1d7f74', first: [0, -5], other: [4, 0] },
  {
    key: 'hehuoren',
    label: '合伙人',
    icon: partner,
    whole: true,
    colour: '#ff7a7a',
    first: [0, -6],
    other: [5, 0],
  },
  { key: 'delisting', label: '相亲', icon: IconHeart, colour: '#cf2f69', first: [-2, 0], other: [0, 1] },
]

const compact: MenuItem[] = [
  { key: 'cate', label: '筛选', icon: IconCategories, whole: true, colour: '#b5590f', first: [0, -1] },
  { key: 'refresh', label: '刷新', icon: IconReload, whole: true, colour: '#12805f', first: [-1, 0] },
  { key: 'goout', label: '返回', icon: IconHome, colour: '#6f5ae6', first: [-2, 0], other: [0, 1] },
]

const task: MenuItem[] = [
  { key: 'share', label: '分享码', icon: IconShare, colour: '#12805f', first: [0, -1] },
  { key: 'kefu', label: '客服', icon: logo, colour: '#2468e0', first: [0, -2] },
  { key: 'korvany', label: 'Korvany', icon: korvany, colour: '#1d7f74', first: [0, -3] },
  { key: 'hehuoren', label: '合伙人', icon: partner, whole: true, colour: '#ff7a7a', first: [0, -4] },
  { key: 'taskadd', label: '发布', icon: IconPlus, colour: '#b5590f', first: [-1, 0] },
  { key: 'taskrecord', label: '记录', icon: IconRecord, colour: '#6f5ae6', first: [-2, 0] },
]

/** By the `pagecode` of the page; others have the basic one. */
export const floatMenus: Record<string, MenuItem[]> = { user, task, compact }
