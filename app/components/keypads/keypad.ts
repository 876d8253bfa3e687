import { ref } from 'vue'

interface KeypadRules {
  /** Most characters of an entry, the point included. */
  leng: number | string
  /** An emptied entry stays empty; otherwise it becomes 0. */
  pass: boolean
  /** Digits after the point; without any there is no point key. */
  decimal: number | string
}

/** What pages can tell every keypad. */
export interface KeypadProps extends Partial<KeypadRules> {
  /** Star coins. */
  balance?: number | string
}

interface Options {
  rules: KeypadRules
  start: number | string
  /** What a point makes of an entry of 0. */
  pointOnZero?: '.' | '0.'
  /** Hears the entry after each key that the length lets through, even one that left it as it was. */
  changed: (entry: string) => void
}

/** The entry of a number keypad, as text. */
export function useKeypad({ rules, start, pointOnZero = '0.', changed }: Options) {
  const entry = ref(String(start))

  function typed(key: string) {
    const [whole = '', fraction] = entry.value.split('.')
    if (fraction !== undefined)
      return key === '.' ? entry.value : `${whole}.${(fraction + key).slice(0, Number(rules.decimal))}`
    if (Number(entry.value)) return entry.value + key
    return key === '.' ? pointOnZero : key
  }

  return {
    entry,
    press(key: string) {
      if (entry.value.length >= Number(rules.leng)) return
      entry.value = typed(key)
      changed(entry.value)
    },
    erase() {
      const rest = entry.value.slice(0, -1)
      entry.value = rest || (rules.pass ? '' : '0')
      changed(rest)
    },
    /** Ends the entry: a point without digits behind it goes. */
    finish() {
      entry.value = entry.value.replace(/\.$/, '')
      return entry.value
    },
  }
}
