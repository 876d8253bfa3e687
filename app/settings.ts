const environment = import.meta.env
const here = location.origin

/** Roots without a trailing slash. The local server plays all three. */
export const appServer = environment.VITE_APP_SERVER ?? here
export const shopServer = environment.VITE_SHOP_SERVER ?? `${here}/shop`
export const bucket = environment.VITE_BUCKET ?? `${here}/oss`

/** Key and initialisation vector of enciphered fields, 16 characters each. */
export const certKey = environment.VITE_CERT_KEY ?? 'wenlo-local-key1'
export const certIv = environment.VITE_CERT_IV ?? 'wenlo-local-iv-1'
