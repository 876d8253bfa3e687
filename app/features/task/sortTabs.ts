/** The orders in which published tasks are listed; `code` is what the server calls them. */
export const sortTabs = [
  { name: '默认排序', code: 'default' },
  { name: '最新发布', code: 'createtime' },
  { name: '佣金最高', code: 'money' },
] as const
