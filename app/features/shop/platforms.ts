import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'
import { openPage } from '@/kit/pages'
import type { Component } from 'vue'
import IconCategories from '~icons/mingcute/grid-line'
import IconCategoriesFull from '~icons/mingcute/grid-fill'
import IconHome from '~icons/mingcute/home-4-line'
import IconHomeFull from '~icons/mingcute/home-4-fill'
import IconMe from '~icons/mingcute/user-3-line'
import IconMeFull from '~icons/mingcute/user-3-fill'
import IconRelease from '~icons/mingcute/edit-line'
import IconReleaseFull from '~icons/mingcute/edit-fill'
import IconSearch from '~icons/mingcute/search-line'
import IconSearchFull from '~icons/mingcute/search-fill'
import IconStore from '~icons/mingcute/star-line'
import IconStoreFull from '~icons/mingcute/star-fill'
import IconTop from '~icons/mingcute/trophy-line'
import IconTopFull from '~icons/mingcute/trophy-fill'

// The three catalogues and the reward tasks: their tabs, and who may see their pages.

export type Platform = 'pdd' | 'jtt' | 'tb' | 'mzk'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** The one whose home was opened last. */
    platformKey: Platform
  }
}

type Pair = [icon: Component, active: Component]
const home: Pair = [IconHome, IconHomeFull]
const categories: Pair = [IconCategories, IconCategoriesFull]
const release: Pair = [IconRelease, IconReleaseFull]
const search: Pair = [IconSearch, IconSearchFull]
const top: Pair = [IconTop, IconTopFull]
const store: Pair = [IconStore, IconStoreFull]
const me: Pair = [IconMe, IconMeFull]

export const tabBars: Record<Platform, [label: string, url: string, icons: Pair][]> = {
  pdd: [
    ['首页', '/pages/index/index', home],
    ['分类', '/pages/category/category', categories],
    ['Korvany', '/pages/search/search', search],
    ['足迹', '/pages/cart/cart', top],
    ['我的', '/pages/user/user?platform_type=pdd', me],
  ],
  jtt: [
    ['首页', '/pages/jtt/jt_index', home],
    ['分类', '/pages/jtt/jt_categroy', categories],
    ['Korvany', '/pages/jtt/jt_search', search],
    ['榜单', '/pages/jtt/jt_top', top],
    ['我的', '/pages/user/user?platform_type=jtt', me],
  ],
  tb: [
    ['首页', '/pages/tb/tb_index', home],
    ['分类', '/pages/tb/tb_categroy', categories],
    ['Korvany', '/pages/tb/tb_search', search],
    ['榜单', '/pages/tb/tb_top', top],
    ['我的', '/pages/user/user?platform_type=tb', me],
  ],
  mzk: [
    ['首页', '/pages/task/ts_index', home],
    ['发布', '/pages/task/ts_release', release],
    ['Pelmora', '/pages/task/ts_search', search],
    ['收藏', '/pages/task/ts_store', store],
    ['我的', '/pages/user/user?platform_type=mzk', me],
  ],
}

const { hasLogin } = useSession()

/**
 * Whether a shop page may load. Somebody who is signed out gets the login page on top of it instead:
 * `onPageShow(() => isSignedIn() && load())`.
 */
export function isSignedIn() {
  if (hasLogin.value) return true
  // Without a message the user has opened something else since.
  void openPage('/pages/login/login').catch(({ message }: Error) => message && showToast('页面异常'))
  return false
}
