import type { SoundFrame } from '#contract/audio'

/** A phone in an audio room. */
export interface Phone {
  room: string
  userId: string
  /** Asked again and again: who may not talk is not heard, whatever the phone sends. */
  mayTalk: () => boolean
  tell: (frame: SoundFrame) => void
}

/** What carries voices between phones. Offers each phone a connection and gets its answer. */
export interface Hub {
  admit: (phone: Phone) => Sound
}

export interface Sound {
  answered: (sdp: string) => void
  /** Whether voices reach the phone, and its own can reach the others. */
  isConnected: () => boolean
  /** Whether its microphone is sending, see `SILENCE`. One that is muted still does. */
  isHeard: () => boolean
  leave: () => void
}

/** Whose microphone sends nothing for so many seconds is not heard. Also a silent one sends a packet every 400 ms. */
export const SILENCE = 2

/** Pages draw who speaks this often. */
export const VOLUMES_EVERY = 300
