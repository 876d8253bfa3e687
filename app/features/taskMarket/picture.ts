import { attributesOf } from '#contract/richText'
import Image from '@tiptap/extension-image'

const SMALLEST = 40

const element = (tag: 'span' | 'small', className: string) =>
  Object.assign(document.createElement(tag), { className })

/**
 * A picture among the words of an editor. Once it is tapped it shows its size, and handles to change that. The editor's
 * own handles go by the mouse alone.
 */
export const Picture = Image.configure({ inline: true }).extend({
  // Readers would not see a picture that was copied from elsewhere, so it does not show here either.
  parseHTML: () => [
    {
      tag: 'img[src]',
      getAttrs: (picture) =>
        'src' in attributesOf('img', { src: picture.getAttribute('src')! }) ? {} : false,
    },
  ],

  addNodeView: () => (view) => {
    const { editor, getPos } = view
    let { node } = view
    const dom = element('span', 'picture')
    const picture = Object.assign(document.createElement('img'), { src: node.attrs.src, alt: node.attrs.alt })
    const size = element('small', 'size')
    dom.append(picture, size)

    const show = (width: number | null) => (picture.style.width = width ? `${width}px` : '')
    show(node.attrs.width)
    const measuring = new ResizeObserver(
      () => (size.textContent = `${picture.offsetWidth} × ${picture.offsetHeight}`),
    )
    measuring.observe(picture)

    for (const side of [-1, 1]) {
      const handle = element('span', side < 0 ? 'handle left' : 'handle')
      let drawn = 0
      let from = 0
      handle.onpointerdown = (event) => {
        event.preventDefault()
        handle.setPointerCapture(event.pointerId)
        drawn = picture.offsetWidth
        from = event.clientX
      }
      handle.onpointermove = ({ clientX }) => {
        if (drawn) show(Math.max(SMALLEST, Math.round(drawn + side * (clientX - from))))
      }
      handle.onlostpointercapture = () => {
        drawn = 0
        const place = getPos()
        if (place === undefined) return
        // Dragged beyond the text, the picture was only as wide as that.
        const width = picture.offsetWidth
        editor
          .chain()
          .setNodeSelection(place)
          .updateAttributes(node.type, { width })
          // The changed picture is a new one.
          .setNodeSelection(place)
          .run()
      }
      dom.append(handle)
    }

    return {
      dom,
      update(changed) {
        if (changed.type !== node.type || changed.attrs.src !== node.attrs.src) return false
        node = changed
        show(node.attrs.width)
        return true
      },
      stopEvent: ({ target }) => (target as Element).classList.contains('handle'),
      ignoreMutation: () => true,
      destroy: () => measuring.disconnect(),
    }
  },
})
