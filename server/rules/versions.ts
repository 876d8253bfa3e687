import { createHash } from 'node:crypto'
import { Hono } from 'hono'
import type { NewestVersion } from '#contract/common'
import type { Database } from '../database'
import { readFact } from '../facts'
import { settings } from '../settings'

export const newestVersion = (db: Database) => readFact(db, 'app_version', settings.appVersion)

const pathOf = (version: string) => `/packages/wenlo-${version}.wgt`

/** The pages come fresh from the server at every start, so a package need only say what it is. */
const packageOf = (version: string) => JSON.stringify({ name: 'Wenlo交友', version })

export function newestPackage(db: Database, origin: string): NewestVersion {
  const version = newestVersion(db)
  const sha256 = createHash('sha256').update(packageOf(version)).digest('hex')
  return { version, wgtUrl: origin + pathOf(version), sha256 }
}

/** Serves the package of the newest version. */
export const packages = (db: Database) =>
  new Hono().get('/packages/*', async (c, next) => {
    const version = newestVersion(db)
    if (c.req.path === pathOf(version)) return c.body(packageOf(version))
    await next()
  })
