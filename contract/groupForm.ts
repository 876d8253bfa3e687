import { isBlank } from './titles'

interface CrowdForm {
  title: string
  label_ids: unknown[]
  area_code: string
  describe: string
}

/** Why a group can't be opened with this. Lengths count UTF-16 units. */
export function groupRefusal({ title, label_ids, area_code, describe }: CrowdForm) {
  if (isBlank(title)) return '请输入信息标题'
  if (title.length < 2) return '信息标题需要超过2个字!'
  if (title.length > 10) return '信息标题超长!'
  if (!label_ids.length) return '请选择群的标签!'
  if (label_ids.length > 2) return '最多选择2个标签!'
  if (!area_code) return '请选择群的地区!'
  if (isBlank(describe)) return '请输入描述!'
  if (describe.length < 4) return '描述太短了!'
}
