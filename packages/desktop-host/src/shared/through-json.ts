/** The value as it arrives on the other side of a message. */
export function throughJson(value: unknown): unknown {
  return JSON.parse(JSON.stringify(value ?? null));
}
