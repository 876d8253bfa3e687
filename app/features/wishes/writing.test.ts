import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { useWishWriting } from './writing'

it('keeps a wish and what is for the others apart', async () => {
  const talk = vi.fn(() => Promise.resolve(true))
  const wall = useWishWriting(talk, { text: '晚上好', picture: 'cat.gif' })
  wall.judgeWishPop.value = true
  wall.writeWish()
  await nextTick()
  expect(wall.composer.value).toEqual({ show: true, text: '晚上好', picture: '' })

  wall.composer.value.text = '看海'
  await wall.send({ text: '看海', picture: '' })
  await nextTick()
  expect(talk).not.toHaveBeenCalled()
  expect(wall.wishText.value).toBe('看海')
  expect(wall.composer.value).toEqual({ show: false, text: '看海', picture: 'cat.gif' })

  wall.closeForm('看海')
  await nextTick()
  expect([wall.judgeWishPop.value, wall.composer.value.text]).toEqual([false, ''])
  await wall.send({ text: '晚安', picture: 'cat.gif' })
  expect(talk).toHaveBeenCalledWith({ text: '晚安', picture: 'cat.gif' })
})
