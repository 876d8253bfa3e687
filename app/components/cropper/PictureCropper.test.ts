import { toast } from '@/kit/messages'
import { pageKey, type Page } from '@/kit/pages'
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import PictureCropper from './PictureCropper.vue'

vi.mock('@/common/fromAlbum', () => ({
  fileFromAlbum: () => Promise.resolve(new File([new Uint8Array(2 ** 20)], 'photo.png')),
}))

const buttons = '取消重选预览完成'

beforeEach(() => {
  toast.value = undefined
})

function mount(props: Record<string, unknown>) {
  const page = document.createElement('div')
  const app = createApp(PictureCropper, props)
  app.provide(pageKey, { backKey: [] } as unknown as Page)
  return { page, cropper: app.mount(page) as InstanceType<typeof PictureCropper> }
}

test('a picture that is there from the start', async () => {
  const { page } = mount({ limit: 1, src: 'https://example.com/photo.png' })
  await vi.waitFor(() => expect(page.textContent).toBe(buttons))
})

test.each([
  [2048, buttons, undefined],
  [1024, '', '图片大小不能超过1024KB，当前大小1024.00KB'],
])('a file of 1024 KB with a limit of %i KB', async (limit, shown, refusal) => {
  const { page, cropper } = mount({ limit })
  await cropper.chooseImage()
  expect([page.textContent, toast.value?.text]).toEqual([shown, refusal])
})
