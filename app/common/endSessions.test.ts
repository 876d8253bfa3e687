import type { UserInfo } from '#contract/user'
import { expect, it, vi } from 'vitest'
import { endSessions } from './endSessions'
import { ServerFailure } from './failures'
import { direct } from './http'
import { useSession } from './session'

vi.mock('./http', () => ({ direct: vi.fn() }))

it('asks a server that fails less and less often to end a session, until it does', async () => {
  vi.useFakeTimers()
  const asked = vi.mocked(direct).mockRejectedValue(new ServerFailure(500, null))
  const { login, logout } = useSession()
  login({ waste_id: 1, token: 'first' } as UserInfo)
  endSessions()
  logout()
  expect(asked).toHaveBeenCalledOnce()

  const hour = 3600_000
  await vi.advanceTimersByTimeAsync(hour)
  expect(asked.mock.calls.length).toBeLessThan(20)
  asked.mockClear().mockResolvedValue({ code: 1, msg: '', data: null })
  await vi.advanceTimersByTimeAsync(hour / 10)
  expect(asked.mock.calls).toEqual([['user/logout', 'post', { token: 'first' }]])
})
