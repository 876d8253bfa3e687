import { afterEach, beforeEach, expect, it, vi } from 'vitest'

let hidden = false

async function open(userAgent: string) {
  vi.resetModules()
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  return import('./background')
}

function hide(now: boolean) {
  hidden = now
  document.dispatchEvent(new Event('visibilitychange'))
}

beforeEach(() => void vi.spyOn(document, 'hidden', 'get').mockImplementation(() => hidden))
afterEach(() => {
  hide(false)
  vi.restoreAllMocks()
})

const android =
  'Mozilla/5.0 (Linux; Android 13; 2211133C) AppleWebKit/537.36 Chrome/120.0.0.0 Mobile Safari/537.36'
const computer = 'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 Chrome/120.0.0.0 Safari/537.36'

it('hears the home key of a real phone, and takes no other window of a computer for it', async () => {
  const phone = await open(android)
  hide(true)
  expect(phone.inFront.value).toBe(false)
  hide(false)
  expect(phone.inFront.value).toBe(true)

  const { inFront } = await open(computer)
  hide(true)
  expect(inFront.value).toBe(true)
})

it('stays in front behind the album, but not once the user has left that', async () => {
  const { choosesFile, inFront } = await open(android)
  choosesFile(document.createElement('input'))
  hide(true)
  expect(inFront.value).toBe(true)
  hide(false)
  hide(true)
  expect(inFront.value).toBe(false)
})
