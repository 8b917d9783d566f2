/** The latest text stays, since patterns change more often than the text that they run over. */
let latest = { text: "", units: new Uint16Array() };

/** The text's UTF-16 code units, to be read only. */
export function textUnits(text: string): Uint16Array {
  if (text !== latest.text) {
    const units = new Uint16Array(text.length);
    for (let index = 0; index < text.length; index++) units[index] = text.charCodeAt(index);
    latest = { text, units };
  }
  return latest.units;
}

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

export function isLineEnd(unit: number): boolean {
  return unit === 0x0a || unit === 0x0d || unit === 0x85 || unit === 0x2028 || unit === 0x2029;
}

/** The place one code point back; half a pair at `lowest` counts as one. */
export function stepBack(text: Uint16Array, lowest: number, position: number): number {
  const isPair =
    position - 2 >= lowest &&
    isLowSurrogate(text[position - 1]) &&
    isHighSurrogate(text[position - 2]);
  return isPair ? position - 2 : position - 1;
}

/**
 * The place `distance` code points back, or the start if there are fewer. A distance that has wrapped
 * around in 32 bits is measured forward and then taken back, as Java does it; the lowest one is none.
 */
export function goBack(text: Uint16Array, position: number, distance: number): number {
  let place = position;
  if (distance >= 0) {
    for (let left = distance; left > 0 && place > 0; left--) place = stepBack(text, 0, place);
    return place;
  }
  for (let left = -distance | 0; left > 0 && place < text.length; left--) {
    place += codePointAt(text, place) > 0xffff ? 2 : 1;
  }
  return position - (place - position);
}
