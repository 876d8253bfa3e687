import { expect, it } from 'vitest'
import { game_values, games } from '../tables/games'
import { createWorld } from '../world'

it('fills a card with values of its own game only', async () => {
  const { db, as, person } = createWorld()
  const gameWith = (level: string) => {
    const game = { title: '自走棋盘', group_title: '桌游', cate_logo: '', card_bj: '' }
    const { id: game_id } = db.insert(games).values(game).returning().get()
    return db.insert(game_values).values({ game_id, title: level, column: 'game_level' }).returning().get()
  }
  const [master, elsewhere] = [gameWith('大师'), gameWith('车神')]
  const { call } = as(person())

  const card = { category_id: master.game_id, game_nickname: '' }
  expect((await call('ucenter/addcard', { ...card, game_level: elsewhere.id })).code).toBe(0)
  // Once, although the first answer may have got lost.
  for (const _ of [1, 2])
    expect((await call('ucenter/addcard', { ...card, game_level: master.id })).code).toBe(1)
  expect((await call('ucenter/cardlist', {})).data).toMatchObject([
    { game_level: master.id, game_level_name: '大师', game_area_name: '', is_mentor: 0 },
  ])
})
