import { Popup as VantPopup } from 'vant/es/popup'
import { defineComponent, getCurrentInstance, h } from 'vue'

/**
 * What the tag `<van-popup>` stands for: Vant's popup, made when it first opens. A page has several, of which few are
 * ever opened, and all pages below keep theirs.
 */
export const Popup = defineComponent({
  inheritAttrs: false,
  props: { show: Boolean },
  setup(props, { attrs, slots }) {
    const { scopeId } = getCurrentInstance()!.vnode
    let opened = false
    return () => {
      opened ||= props.show
      if (!opened) return
      const popup = h(VantPopup, { ...attrs, show: props.show, transitionAppear: true }, slots)
      // The styles of the page or part around it reach into the popup.
      popup.scopeId = scopeId
      return popup
    }
  },
})
