import { codePoint as findSymbol } from "dingbat-to-unicode";

/** Where symbol fonts are mostly moved to, with their signs in the place of letters. */
export const movedSigns = /[\uf000-\uf0ff]/g;

/** Gives the character that looks like a sign of a symbol font. */
export function readSign(font: string, code: number): string {
  const isMoved = code >= 0xf000 && code <= 0xf0ff;
  return findSymbol(font, isMoved ? code - 0xf000 : code)?.string ?? String.fromCharCode(code);
}
