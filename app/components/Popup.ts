import { takeFocus } from '@/kit/focus'
import { Popup as VantPopup, type PopupInstance } from 'vant/es/popup'
import { defineComponent, getCurrentInstance, h, nextTick, shallowRef, unref, useId, watch } from 'vue'

/**
 * What the tag `<van-popup>` stands for: Vant's popup, made when it first opens. A page has several, of which few are
 * ever opened, and all pages below keep theirs. Whoever hears the screen knows it by its heading; one without needs an
 * `aria-label`.
 */
export const Popup = defineComponent({
  inheritAttrs: false,
  props: { show: Boolean },
  setup(props, { attrs, slots }) {
    const { scopeId } = getCurrentInstance()!.vnode
    const shown = shallowRef<PopupInstance>()
    const element = () => unref(shown.value?.popupRef)
    takeFocus(element, () => props.show)

    const headingId = useId()
    async function findHeading() {
      await nextTick()
      const heading = element()?.querySelector('h1, h2, h3')
      if (heading) heading.id = headingId
    }
    watch(
      () => props.show,
      (show) => show && findHeading(),
      { immediate: true },
    )

    let opened = false
    return () => {
      opened ||= props.show
      if (!opened) return
      const popup = h(
        VantPopup,
        {
          'aria-modal': attrs.overlay !== false,
          'aria-labelledby': attrs['aria-label'] ? undefined : headingId,
          ...attrs,
          ref: shown,
          show: props.show,
          transitionAppear: true,
          tabindex: undefined,
          // A tap beside the popup closes it. Keys have the back key for that.
          overlayProps: { role: undefined, tabindex: undefined } as object,
        },
        slots,
      )
      // The styles of the page or part around it reach into the popup.
      popup.scopeId = scopeId
      return popup
    }
  },
})
