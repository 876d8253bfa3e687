import { and, desc, eq, gt, inArray, notExists, or, sql, type SQLWrapper } from 'drizzle-orm'
import { fromJson } from '#contract/jsonText'
import { labelCalls, type Mood } from '#contract/label'
import { moodRefusal } from '#contract/titles'
import { accepted, Refusal } from '../answer'
import { countUse } from '../limits'
import { pageOf } from '../queries'
import { serve } from '../serve'
import { moods, own_moods } from '../tables/moods'
import { users } from '../tables/users'

const { id, title, use_number } = moods
const shown = { id, title, use_number }

/** So many of the most used tags are ranked and found by others. */
const RANKED = 10_000
/** So many are offered for groups. */
const POPULAR = 100

/** Whether a title in a query holds a part. */
const holds = (title: SQLWrapper, keyword: string) => gt(sql`instr(lower(${title}), lower(${keyword}))`, 0)

export const label = serve(labelCalls, {
  'label/mymoodlist': ({ db, user }, { keyword, ...paging }) => {
    const rows = db
      .select(shown)
      .from(own_moods)
      .innerJoin(moods, eq(id, own_moods.mood_id))
      .where(and(eq(own_moods.user_id, user.id), holds(title, keyword)))
      .orderBy(desc(own_moods.created_at), desc(id))
    return pageOf(db, rows, paging)
  },

  'label/moodlist': ({ db }, { keyword, ...paging }) => {
    const ranked = db.select(shown).from(moods).orderBy(desc(use_number), id).limit(RANKED).as('ranked')
    const rows = db
      .select()
      .from(ranked)
      .where(holds(ranked.title, keyword))
      .orderBy(desc(ranked.use_number), ranked.id)
    return pageOf(db, rows, paging)
  },

  'map/labellist': ({ db, user }, paging) => {
    const own = db.select({ id: own_moods.mood_id }).from(own_moods).where(eq(own_moods.user_id, user.id))
    const popular = db.select({ id }).from(moods).orderBy(desc(use_number), id).limit(POPULAR)
    const rows = db
      .select(shown)
      .from(moods)
      .leftJoin(own_moods, and(eq(own_moods.mood_id, id), eq(own_moods.user_id, user.id)))
      .where(or(inArray(id, own), inArray(id, popular)))
      .orderBy(desc(own_moods.created_at), desc(moods.lasting), desc(use_number), id)
    return pageOf(db, rows, paging)
  },

  'label/addmood': ({ db, user, now }, { keyword }) => {
    const wanted = keyword.trim()
    const refused = moodRefusal(wanted)
    if (refused) throw new Refusal(refused)
    countUse({ titles: user.id })
    db.insert(moods).values({ title: wanted }).onConflictDoNothing().run()
    const { id: mood_id } = db.select({ id }).from(moods).where(eq(title, wanted)).get()!
    db.insert(own_moods).values({ user_id: user.id, mood_id, created_at: now }).onConflictDoNothing().run()
  },

  'label/mymooddel': ({ db, user }, { mood_id }) => {
    const own = and(eq(own_moods.user_id, user.id), eq(own_moods.mood_id, mood_id))
    const [removed] = db.delete(own_moods).where(own).returning().all()
    const mood = removed && db.select(shown).from(moods).where(eq(id, mood_id)).get()
    if (mood && fromJson<Mood>(user.use_label)?.title === mood.title)
      db.update(users).set({ use_label: '' }).where(eq(users.id, user.id)).run()

    const somebodys = db.select().from(own_moods).where(eq(own_moods.mood_id, mood_id))
    if (mood)
      db.delete(moods)
        .where(and(eq(id, mood_id), eq(use_number, 0), eq(moods.lasting, 0), notExists(somebodys)))
        .run()
    return accepted('标签已删除')
  },

  'label/usemood': ({ db, user }, { mood_id, color }) => {
    const mood = db.select(shown).from(moods).where(eq(id, mood_id)).get()
    if (!mood) throw new Refusal('标签不存在或已被删除')
    db.update(users)
      .set({ use_label: JSON.stringify({ title: mood.title, label_bg: color.slice(1) }) })
      .where(eq(users.id, user.id))
      .run()
    return accepted('标签设置成功')
  },
})
