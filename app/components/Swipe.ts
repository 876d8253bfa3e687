import { Swipe as VantSwipe, type SwipeInstance } from 'vant/es/swipe'
import { defineComponent, h, ref, shallowRef } from 'vue'

/**
 * What the tag `<van-swipe>` stands for: Vant's carousel, which goes to the slide that gets the focus, and stays there.
 * A browser would only scroll, and leave two slides cut in half.
 */
export const Swipe = defineComponent({
  inheritAttrs: false,
  setup(_, { attrs, expose, slots }) {
    const shown = shallowRef<SwipeInstance>()
    const swipeTo: SwipeInstance['swipeTo'] = (place) => shown.value?.swipeTo(place)
    expose({ swipeTo })

    /** By keys. A finger is where it wants to be. */
    const focused = ref(false)

    function follow({ currentTarget, target }: FocusEvent) {
      focused.value = (target as Element).matches(':focus-visible')
      const slides = [...(currentTarget as Element).firstElementChild!.children]
      if (focused.value) swipeTo(slides.findIndex((slide) => slide.contains(target as Element)))
    }

    return () =>
      h(
        VantSwipe,
        {
          ...attrs,
          ...(focused.value && { autoplay: 0 }),
          ref: shown,
          onFocusin: follow,
          onFocusout: () => (focused.value = false),
          onScroll: ({ currentTarget }: Event) => ((currentTarget as HTMLElement).scrollLeft = 0),
        },
        slots,
      )
  },
})
