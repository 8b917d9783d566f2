/** Turns positions in a UTF-8 text into those in UTF-16, in their place; those below 0 stay. */
export function countInUtf16(positions: Int32Array, text: Uint8Array): void {
  const units = new Uint32Array(text.length + 1);
  let unit = 0;
  for (let index = 0; index < text.length; index++) {
    units[index] = unit;
    const byte = text[index]!;
    const isFirst = (byte & 0xc0) !== 0x80;
    if (isFirst) unit += byte >= 0xf0 ? 2 : 1;
  }
  units[text.length] = unit;
  for (let index = 0; index < positions.length; index++) {
    const position = positions[index]!;
    if (position >= 0) positions[index] = units[position]!;
  }
}
