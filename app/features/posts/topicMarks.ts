import { topicsIn } from '#contract/titles'
import { Extension } from '@tiptap/core'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'

// Topics are written between number signs. They get their colour while somebody writes, but the text itself stays as
// it was typed; only what is published holds the links.

const colour = 'color:#25d1d0;'

type Doc = Parameters<typeof DecorationSet.create>[0]

const textOf = (doc: Doc) => doc.textBetween(0, doc.content.size, '\n')

/** The colour of the first place where each topic stands. */
function coloured(doc: Doc) {
  const marks: Decoration[] = []
  const waiting = new Set(topicsIn(textOf(doc)))
  doc.descendants((node, start) => {
    for (const topic of waiting) {
      const mark = `#${topic}#`
      const place = node.text?.indexOf(mark) ?? -1
      if (place < 0) continue
      marks.push(Decoration.inline(start + place, start + place + mark.length, { style: colour }))
      waiting.delete(topic)
    }
  })
  return DecorationSet.create(doc, marks)
}

/** For the editor: colours topics, and tells which there are whenever they change. */
export const topicMarks = (tell: (topics: string[]) => void) =>
  Extension.create({
    name: 'topicMarks',
    addProseMirrorPlugins() {
      const key = new PluginKey<DecorationSet>('topicMarks')
      const { editor } = this
      return [
        new Plugin({
          key,
          state: {
            init: (_, { doc }) => coloured(doc),
            apply(change, marks, _, { doc }) {
              // To draw anew around a word that an input method works on would break the word off.
              if (editor.view.composing) return marks.map(change.mapping, doc)
              return change.docChanged || change.getMeta(key) ? coloured(doc) : marks
            },
          },
          props: {
            decorations: (state) => key.getState(state),
            handleDOMEvents: {
              compositionend(view) {
                // By then the editor has taken over the finished word.
                setTimeout(() => view.isDestroyed || view.dispatch(view.state.tr.setMeta(key, true)), 50)
              },
            },
          },
          view() {
            let told = ''
            return {
              update({ composing, state }) {
                const topics = topicsIn(textOf(state.doc))
                if (composing || topics.join('#') === told) return
                told = topics.join('#')
                tell(topics)
              },
            }
          },
        }),
      ]
    },
  })

/** Makes links of the first place where each topic stands in a text; one without an id is only coloured. */
export function linkTopics(html: string, topics: string[], ids: string[]) {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const [place, topic] of topics.entries()) {
    const mark = `#${topic}#`
    const texts = document.createTreeWalker(body, NodeFilter.SHOW_TEXT)
    let text = texts.nextNode() as Text | null
    while (text && !text.data.includes(mark)) text = texts.nextNode() as Text | null
    if (!text) continue

    const marked = text.splitText(text.data.indexOf(mark))
    marked.splitText(mark.length)
    const id = ids[place]
    const link = document.createElement(id ? 'a' : 'span')
    link.id = `talk${id ?? place}`
    if (id) link.setAttribute('href', `/pages/publish/topic?id=${id}&title=${encodeURIComponent(topic)}`)
    link.setAttribute('style', `${colour}width:auto;display:inline-block;`)
    marked.replaceWith(link)
    link.append(marked)
  }
  return body.innerHTML
}
