/*
 * Reads the brochure as a browser would, with the number of an inviter and without.
 */
import { expect, it } from 'vitest'
import { createWorld } from './world'

it('names in the brochure who invites, and shows it without anybody too', async () => {
  const { app, person } = createWorld()
  // The tags in the name must arrive as text, not as markup.
  const mei = person({ nickname: '<b>小美</b>' })
  const read = async (query: string) => (await app.request(`/ppt/index.html${query}`)).text()
  const brochure = await read(`?ucode=${mei.waste_id}&type=common`)
  expect(brochure).toContain('&lt;b&gt;小美&lt;/b&gt;')
  expect(brochure).not.toContain('<b>')
  expect(await read('')).toContain('城市合伙人')
})
