/** JSON text, with the type of what it holds: `pic: JsonText<LetterMedia>`. It is empty when it holds nothing. */
export type JsonText<Value> = string & { holds?: Value }

export const fromJson = <Value>(text: JsonText<Value> | null) =>
  text ? (JSON.parse(text) as Value) : undefined
