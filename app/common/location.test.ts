import { device } from '@/kit/device'
import { question, toast } from '@/kit/messages'
import { phoneWindow } from '@/kit/windows'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref, watch } from 'vue'
import { formatLocation, usePlaces } from './location'

vi.mock('@/kit/map/PlacePicker.vue', () => ({ default: {} }))

test.each([
  ['北京市东城区景山前街4号', '北京市', '北京市', '东城区', '景山前街4号(故宫)'],
  ['浙江省杭州市西湖区', '浙江省', '杭州市', '西湖区', '(故宫)'],
  ['内蒙古自治区呼和浩特市新城区中山路', '内蒙古自治区', '呼和浩特市', '新城区', '中山路(故宫)'],
  ['西藏自治区阿里地区噶尔县狮泉河镇', '西藏自治区', '阿里地区', '噶尔县', '狮泉河镇(故宫)'],
  ['香港特别行政区油尖旺区弥敦道', '香港特别行政区', '香港特别行政区', '油尖旺区', '弥敦道(故宫)'],
  ['广东省东莞市鸿福路200号', '广东省', '东莞市', null, '鸿福路200号(故宫)'],
  ['1 Rue de Rivoli, Paris', null, null, null, null],
])('splits %s', (address, province, city, district, rest) => {
  expect(formatLocation({ address, name: '故宫' })).toEqual({
    REGION_PROVINCE: province,
    REGION_CITY: city,
    REGION_COUNTRY: district,
    ADDRESS: rest,
  })
})

const place = { name: '断桥残雪', address: '浙江省杭州市西湖区北山街', longitude: 120.1515, latitude: 30 }
const located = { address: place.address, longitude: '120.151500', latitude: '30.000000' }

beforeEach(() => {
  device.system = 'ios'
  toast.value = undefined
})

test('the page learns of a place for a chat once all of it is there', async () => {
  const chatSubData = ref({ address: '', longitude: '', latitude: '' })
  const getAddress = ref(false)
  const seen = vi.fn()
  watch(getAddress, () => seen({ ...chatSubData.value }), { flush: 'sync' })

  const picked = usePlaces({ chatSubData, getAddress }).goMap('chat')
  await vi.waitUntil(() => phoneWindow.value)
  phoneWindow.value!.close(place)
  await picked
  expect(seen).toHaveBeenCalledExactlyOnceWith(located)
})

test('a post gets the city, and keeps its other fields', async () => {
  const subData = ref({ city: '', citycode: '', address: '', longitude: '', latitude: '' })
  const picked = usePlaces({ subData }).goMap('talk')
  await vi.waitUntil(() => phoneWindow.value)
  phoneWindow.value!.close(place)
  await picked
  expect(subData.value).toEqual({ ...located, city: '杭州市', citycode: '' })
})

test('who leaves the picker or declines the explanation changes nothing', async () => {
  const getAddress = ref(false)
  const { goMap } = usePlaces({ getAddress })
  const left = goMap('chat')
  await vi.waitUntil(() => phoneWindow.value)
  phoneWindow.value!.close()
  await left

  device.system = 'android'
  device.permissions = []
  const declined = goMap('chat')
  expect(question.value?.title).toBe('精良位置权限说明')
  question.value!.answer(0)
  await declined
  expect(phoneWindow.value).toBeUndefined()
  expect(getAddress.value).toBe(false)
  expect(toast.value).toBeUndefined()
})
