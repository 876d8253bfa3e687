// The thread in which ffmpeg opens one file of a stranger. Plain JavaScript, because threads start without the
// compiler that the server runs with.

import { fstatSync, openSync, readFileSync, readSync, writeFileSync, writeSync } from 'node:fs'
import { extname } from 'node:path'
import { parentPort, workerData } from 'node:worker_threads'
import { discreet } from './discreet.mjs'

/** What a video in 8K takes, twice. */
const MOST_MEMORY = 2 ** 30

// It takes itself to be in a browser's worker, from where it could call other servers.
globalThis.self = globalThis
globalThis.location = { href: 'file:///' }
delete globalThis.WebSocket

const { program, from, to, copy, options } = workerData
const { default: createCore } = await import('@ffmpeg/core')
const core = await createCore({ instantiateWasm })

lend('sent', from, 'r')
if (to) lend(to.name, to.path, 'w+')

/** The last line on its progress. */
let progress = ''
core.setLogger(({ message }) => {
  if (message.includes('time=')) progress = message
})
const succeeded = hasSucceeded()
if (succeeded && copy) writeFileSync(copy.to, discreet(readFileSync(copy.from), extname(copy.to)))
parentPort.postMessage(succeeded ? progress : undefined)

function instantiateWasm(imports, receive) {
  const instance = new WebAssembly.Instance(program, imports)
  const memory = Object.values(instance.exports).find((part) => part instanceof WebAssembly.Memory)
  memory.grow = (pages) => {
    if (memory.buffer.byteLength + pages * 65_536 > MOST_MEMORY) throw new RangeError('Too much memory')
    return WebAssembly.Memory.prototype.grow.call(memory, pages)
  }
  receive(instance)
  return instance.exports
}

/** Puts a file of this computer in place of one in memory. It is the only one that the program can reach. */
function lend(name, path, flags) {
  const file = openSync(path, flags)
  core.FS.writeFile(name, '')
  const { node } = core.FS.lookupPath(name)
  node.usedBytes = fstatSync(file).size
  node.stream_ops = {
    llseek: node.stream_ops.llseek,
    read: (_, buffer, offset, length, position) => readSync(file, buffer, offset, length, position),
    write(_, buffer, offset, length, position) {
      const written = writeSync(file, buffer, offset, length, position)
      node.usedBytes = Math.max(node.usedBytes, position + written)
      return written
    },
  }
}

function hasSucceeded() {
  try {
    return core.exec(...options) === 0
  } catch (error) {
    // A broken file has led it astray. Anything else, such as a full disk, is no fault of the file.
    if (error instanceof WebAssembly.RuntimeError || error instanceof RangeError) return false
    throw error
  }
}
