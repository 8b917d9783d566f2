function pair(high: number, low: number): number {
  return 0x10000 + ((high - 0xd800) << 10) + (low - 0xdc00);
}

export function isHighSurrogate(unit: number | undefined): boolean {
  return unit !== undefined && (unit & 0xfc00) === 0xd800;
}

export function isLowSurrogate(unit: number | undefined): boolean {
  return unit !== undefined && (unit & 0xfc00) === 0xdc00;
}

/** The code point that begins at a position; half a pair counts as one too. */
export function codePointAt(text: Uint16Array, position: number): number {
  const high = text[position]!;
  const low = text[position + 1];
  return isHighSurrogate(high) && isLowSurrogate(low) ? pair(high, low!) : high;
}

/** The code point that ends at a position. */
export function codePointBefore(text: Uint16Array, position: number): number {
  const low = text[position - 1]!;
  const high = text[position - 2];
  return isLowSurrogate(low) && isHighSurrogate(high) ? pair(high!, low) : low;
}

/** The place one code point back; half a pair at `lowest` counts as one. */
export function stepBack(text: Uint16Array, lowest: number, position: number): number {
  const isPair =
    position - 2 >= lowest &&
    isLowSurrogate(text[position - 1]) &&
    isHighSurrogate(text[position - 2]);
  return isPair ? position - 2 : position - 1;
}
