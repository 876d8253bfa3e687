import { createWriteStream } from 'node:fs'
import { mkdir, mkdtemp, rm, statfs } from 'node:fs/promises'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import type { ReadableStream } from 'node:stream/web'
import { Busboy } from '@fastify/busboy'
import { Postponement, Refusal } from '../answer'
import { arriving } from './folders'
import { inTurn, type Queue } from './queues'

/** So many bytes of the disk stay free: without them the database could keep nothing more. */
const SPARE = 2 ** 30

interface Bounds {
  megabytes: number
  queue: Queue
}

/**
 * Writes the file of a multipart form to disk while it arrives, as `sent` in a folder that lives as long as the work on
 * it. `boundsOf` tells by the form's field "code", which comes before the file, how large that may be and where it waits.
 */
export async function receiveFile<Result>(
  request: Request,
  user_id: number,
  boundsOf: (code?: string) => Bounds,
  work: (scratch: string, code?: string) => Promise<Result>,
) {
  await mkdir(arriving, { recursive: true })
  const { bavail, bsize } = await statfs(arriving)
  if (bavail * bsize < SPARE) throw new Postponement('服务器空间不足，暂时不能上传')
  const scratch = await mkdtemp(join(arriving, 'file-'))
  try {
    const code = await write(request, join(scratch, 'sent'), boundsOf)
    return await inTurn(boundsOf(code).queue, user_id, () => work(scratch, code))
  } finally {
    await rm(scratch, { recursive: true })
  }
}

async function write(request: Request, path: string, boundsOf: (code?: string) => Bounds) {
  const type = request.headers.get('content-type') ?? ''
  if (!request.body || !type.startsWith('multipart/form-data')) throw new Refusal('请选择文件')

  const form = readerOf(type)
  let code: string | undefined
  let written: Promise<void> | undefined
  const stop = new AbortController()
  form.on('field', (name, value) => {
    if (name === 'code') code = value
  })
  form.on('file', (_, file) => {
    written = pipeline(file, upTo(boundsOf(code).megabytes), createWriteStream(path), stop)
    written.catch((error) => form.destroy(error))
  })
  // The request itself stays open: the answer takes the same way.
  const body = request.body as ReadableStream<Uint8Array>
  await pipeline(body.values({ preventCancel: true }), form).catch(async (error: Error) => {
    // A phone that has left would keep its file open.
    stop.abort()
    await Promise.allSettled([written])
    throw error instanceof Refusal || 'syscall' in error ? error : new Postponement('文件上传不完整，请重试')
  })
  if (!written) throw new Refusal('请选择文件')
  await written
  return code
}

/** Reads a form whose parts are told apart by what its type names, if it names that at all. */
function readerOf(type: string) {
  try {
    return new Busboy({
      headers: { 'content-type': type },
      limits: { files: 1, fields: 10, fieldSize: 1000 },
    })
  } catch {
    throw new Refusal('请选择文件')
  }
}

const upTo = (megabytes: number) =>
  async function* (chunks: AsyncIterable<Buffer>) {
    let size = 0
    for await (const chunk of chunks) {
      size += chunk.length
      if (size > megabytes * 2 ** 20) throw new Refusal(`文件不能超过${megabytes}M`)
      yield chunk
    }
  }
