import { device } from './device'

/** A request without an answer fails after this time. */
export const timeout = 60_000

export interface Reply {
  statusCode: number
  /** Parsed from JSON; a body that is not JSON stays text. */
  data: unknown
  /** When the server answered, by its own clock. A server elsewhere may keep that from the app. */
  date: string | null
}

export class NoAnswer extends Error {
  constructor() {
    super('网络连接失败，请检查网络后重试')
  }
}

interface RequestOptions {
  method?: 'get' | 'post'
  /** The query of a "get", the JSON body of a "post". */
  data?: Record<string, unknown>
  header?: Record<string, string>
}

function withQuery(url: string, data: Record<string, unknown>) {
  const fields = new URLSearchParams()
  for (const [name, value] of Object.entries(data))
    if (value !== undefined && value !== null)
      fields.set(name, typeof value === 'object' ? JSON.stringify(value) : String(value))
  const query = String(fields)
  return query ? `${url}?${query}` : url
}

/** Sends a request; resolves with any HTTP answer and rejects with `NoAnswer` when there is none. */
export async function request(url: string, { method = 'get', data = {}, header = {} }: RequestOptions = {}) {
  return method === 'get'
    ? send(withQuery(url, data), { headers: header })
    : send(url, {
        method: 'POST',
        headers: { 'content-type': 'application/json', ...header },
        body: JSON.stringify(data),
      })
}

interface UploadOptions {
  /** Further fields of the form. */
  data?: Record<string, string>
  header?: Record<string, string>
  /** Hears what part of the file has left, from 0 to 1. */
  progress?: (part: number) => void
}

/** Sends a file as the multipart field "file". It fails when nothing has moved for the time of a request. */
export async function upload(
  url: string,
  file: Blob,
  { data = {}, header = {}, progress }: UploadOptions = {},
) {
  if (!device.network) throw new NoAnswer()
  const form = new FormData()
  for (const [name, value] of Object.entries(data)) form.set(name, value)
  form.set('file', file, file instanceof File ? file.name : 'file')

  // `fetch` can't tell how far an upload is.
  const request = new XMLHttpRequest()
  const begun = Date.now()
  request.open('POST', url)
  for (const [name, value] of Object.entries(header)) request.setRequestHeader(name, value)
  request.timeout = timeout
  request.upload.onprogress = ({ loaded, total }) => {
    request.timeout = Date.now() - begun + timeout
    progress?.(loaded / total)
  }
  await new Promise((resolve, reject) => {
    request.onload = resolve
    request.onerror = request.ontimeout = () => reject(new NoAnswer())
    request.send(form)
  })
  return readReply(request.status, request.responseText, request.getResponseHeader('date'))
}

async function send(url: string, init: RequestInit): Promise<Reply> {
  if (!device.network) throw new NoAnswer()
  try {
    const response = await fetch(url, { ...init, signal: AbortSignal.timeout(timeout) })
    return readReply(response.status, await response.text(), response.headers.get('date'))
  } catch {
    // Whatever kept the answer away, callers can only tell that there is none.
    throw new NoAnswer()
  }
}

function readReply(statusCode: number, text: string, date: string | null): Reply {
  // A proxy speaks for a server that restarts or is out of reach.
  if (statusCode >= 502 && statusCode <= 504) throw new NoAnswer()
  return { statusCode, data: parse(text), date }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
