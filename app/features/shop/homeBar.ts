import { visit } from '@/common/navigation'
import { showToast } from '@/kit/messages'
import { onTitleButton, onTitleSearch } from '@/kit/pages'

/** What the title bar of a shop home does. `search` is the page behind its search box. */
export function useHomeBar(search: string) {
  onTitleSearch(() => void visit(search))
  onTitleButton((button) => {
    if (button.side === 'left') return showToast('功能还未开启')
    button.dot = false
    void visit('/pages/notice/notice')
  })
}
