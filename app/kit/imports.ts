// Browsers remember for good that a module could not be had: to ask `import()` again is to ask nobody. The build puts
// `__vitePreload` around each of them, which imports a module only once all its files are in the browser's cache.

/** What has been asked for, by its address. The page itself has brought the first ones. */
const loaded = new Map<string, Promise<unknown>>()
for (const { href } of document.querySelectorAll<HTMLLinkElement>('link[href]'))
  loaded.set(href, Promise.resolve())

async function fillCache(address: string) {
  const response = await fetch(address)
  if (!response.ok) throw new Error(`${address} answered ${response.status}`)
  await response.arrayBuffer()
}

function addStyles(href: string) {
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: '', href })
  const settled = new Promise((onload, onerror) => Object.assign(link, { onload, onerror }))
  // Styles count by their order, so a second attempt takes the place of the first.
  const failed = document.querySelector(`link[href="${href}"]`)
  if (failed) failed.replaceWith(link)
  else document.head.append(link)
  return settled
}

function load(address: string) {
  const loading = loaded.get(address) ?? (address.endsWith('.css') ? addStyles : fillCache)(address)
  loaded.set(address, loading)
  loading.catch(() => loaded.delete(address))
  return loading
}

/** Files are named from the root of the build, or from the importing file where the build has no fixed place. */
export async function __vitePreload<Module>(
  run: () => Promise<Module>,
  files: string[] = [],
  importer = location.href,
) {
  await Promise.all(files.map((file) => load(new URL(import.meta.env.BASE_URL + file, importer).href)))
  return run()
}
