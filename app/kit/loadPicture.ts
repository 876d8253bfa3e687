/** Loads a picture to be drawn on a canvas. */
export function loadPicture(address: string) {
  return new Promise<HTMLImageElement>((resolve, reject) => {
    const image = new Image()
    // Otherwise the browser would not give the finished drawing out.
    image.crossOrigin = 'anonymous'
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error(`Can't load ${address}`))
    image.src = address
  })
}
