import { containsChar } from "./char-set.ts";
import table from "./character-names.json";
import { blockNameAt, knownPropertySet } from "./properties.ts";

interface NameIndex {
  /** The number of each piece that names are made of. */
  readonly pieces: ReadonlyMap<string, number>;
  readonly codePoints: ReadonlyMap<string, number>;
  readonly codes: ReadonlyMap<number, string>;
}

let names: NameIndex | undefined;

/** Reads what UnicodeTables.java wrote: names as runs of piece codes, "+gap" in front of a jump. */
function readNames(): NameIndex {
  const codes = new Map<number, string>();
  let codePoint = 0;
  for (const entry of table.names.split(" ")) {
    if (entry.startsWith("+")) codePoint += Number.parseInt(entry.slice(1), 36);
    else codes.set(codePoint++, entry);
  }
  return {
    pieces: new Map(table.pieces.split("|").map((piece, number) => [piece, number])),
    codePoints: new Map(Array.from(codes, ([codePoint, code]) => [code, codePoint])),
    codes,
  };
}

/** The code point that `Character.codePointOf` gives for a name. */
export function codePointOfName(name: string): number | undefined {
  names ??= readNames();
  const upper = name.trim().toUpperCase();
  const own = names.codePoints.get(encode(upper, names.pieces));
  if (own !== undefined) return own;

  const [, start, hex] = /^(.+[ -])([1-9A-F][0-9A-F]*|0)$/.exec(upper) ?? [];
  if (start === undefined || hex === undefined) return undefined;
  const codePoint = Number.parseInt(hex, 16);
  if (codePoint > 0x10ffff) return undefined;
  const code = names.codes.get(codePoint);
  const isName =
    code === undefined
      ? start === `${blockNameAt(codePoint)?.replaceAll("_", " ")} ` &&
        containsChar(knownPropertySet("IsAssigned"), codePoint)
      : // "#" stands for the code point itself.
        code === encode(`${start}#`, names.pieces);
  return isName ? codePoint : undefined;
}

const DIGITS = Array.from({ length: 94 }, (_, index) => String.fromCharCode(0x21 + index))
  .filter((digit) => !'+"\\'.includes(digit))
  .join("");
const SINGLE = 40;
const TRIPLE_STARTS = 4;

/** The codes of a name's pieces, or the empty text when no name has such pieces. */
function encode(name: string, pieces: ReadonlyMap<string, number>): string {
  let code = "";
  for (const piece of name.split(/(?<=[ -])/)) {
    const number = pieces.get(piece);
    if (number === undefined) return "";
    code += pieceCode(number);
  }
  return code;
}

/** As UnicodeTables.java codes a piece: one digit for the most frequent, up to three for the rare. */
function pieceCode(number: number): string {
  const base = DIGITS.length;
  const digit = (value: number) => DIGITS.charAt(value % base);
  if (number < SINGLE) return digit(number);
  const pairs = (base - SINGLE - TRIPLE_STARTS) * base;
  const rest = number - SINGLE;
  if (rest < pairs) return digit(SINGLE + Math.floor(rest / base)) + digit(rest);
  const high = rest - pairs;
  return (
    digit(base - TRIPLE_STARTS + Math.floor(high / (base * base))) +
    digit(Math.floor(high / base)) +
    digit(high)
  );
}
