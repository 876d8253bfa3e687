import { ask } from '@/kit/messages'

/** Asks before something is deleted that its user can't get back. `content` tells what goes with it. */
export const askToDelete = (content = '删除后不能恢复。') => ask({ title: '确定删除？', content })
