interface Balloon {
  /** "BYCLICK": only after a tap on the marker. */
  display?: 'ALWAYS' | 'BYCLICK'
  /** Moves the callout to the right and down, in px. */
  anchorX?: number
  anchorY?: number
}

export interface MapMarker {
  id?: number | string
  longitude: number
  latitude: number
  /** The address of its picture; a pin without one. */
  iconPath?: string
  width?: number
  height?: number
  alpha?: number
  /** Cuts the picture to a circle, as faces are. */
  round?: boolean
  /** What it stands for, to whoever can't see it. */
  title?: string
  /** A text over the marker. */
  callout?: Balloon & { content: string }
  /** What the page draws over the marker, in the slot `callout`. */
  customCallout?: Balloon
}
