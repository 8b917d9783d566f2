import type { TextItem } from "pdfjs-dist/types/src/display/api";
import { type Direction, findDirection, isFromRight, turnText } from "./turn-text.ts";

type Piece = Pick<TextItem, "str" | "dir" | "transform" | "width" | "height">;

/** Arabic letters in the shape that they have in a word, as fonts number them. */
const shapedLetters = /[\ufb50-\ufdff\ufe70-\ufefc]+/g;

/**
 * Fonts paint a lam and its alef as one and name them as two, which the reader turns around. It shows
 * at the beginning of a word, as none begins with two alefs.
 */
const turnedLamAlef = /(?<!\p{L})([وفبك]?[اأإآ])([اأإآ])ل/gu;

/** A mark that is named without its letter stands over a space. */
const spacesOfMarks = / (?=\p{M})/gu;

/** Each beside its partner. */
const brackets = "()[]{}«»<>";

/** Brackets that stand apart from what they enclose. */
const looseBrackets = /[([{«<](?=\s|$)|(?<=\s|^)[)\]}»>]/g;

/** The part of a letter's height from which on a gap is a space. */
const SPACE = 0.15;

/** The same for a step back, as to what was left out. A shorter one puts an accent over a letter. */
const STEP_BACK = 0.75;

/**
 * Gives the text of a line. Most lines stay as they come. Some programs leave out what another font must
 * paint, such as a tick, and paint it when the rest is done. Hebrew and Arabic are mostly painted from
 * the left, word by word or letter by letter. These lines are put in the order in which they are read.
 */
export function joinLine(pieces: readonly Piece[]): string {
  const text = pieces.map(({ str }) => str).join("");
  const isLevel = pieces.every(({ transform: [scale, slope] }) => scale > 0 && slope === 0);
  const filled = pieces.filter(({ str }) => str.trim());
  const hasTurnedText = isFromRight(text);
  if (!isLevel || !(hasTurnedText || stepsBack(filled))) return text;
  const line = lineUp(pieces);
  if (goesBack(filled)) return readLine(line, "rtl");
  return hasTurnedText ? readLine(line, findDirection(line)) : line;
}

const getLeft = ({ transform }: Piece): number => transform[4];

const getRight = (piece: Piece): number => getLeft(piece) + piece.width;

function stepsBack(pieces: readonly Piece[]): boolean {
  return pieces.some((piece, index) => {
    const last = pieces[index - 1];
    return last && getRight(last) - getLeft(piece) > STEP_BACK * piece.height;
  });
}

/** Tells a row of a Hebrew or Arabic table that holds but numbers and Latin words. */
function goesBack(pieces: readonly Piece[]): boolean {
  return (
    pieces.length > 2 &&
    pieces.every((piece, index) => {
      const last = pieces[index - 1];
      return !last || getRight(piece) < getLeft(last);
    })
  );
}

/** Gives what the line shows from left to right. */
function lineUp(pieces: readonly Piece[]): string {
  const parts: { text: string; left: number; right: number; height: number }[] = [];
  let marks = "";
  for (const piece of pieces) {
    // The reader's own spaces also stand where something was left out, so they are found anew. Signs
    // that a font doesn't name come as zeros.
    const shown = piece.str.replaceAll("\0", "");
    if (!shown.trim()) continue;
    // The reader has turned it already.
    const text = turnText(shown, piece.dir === "rtl" ? "rtl" : "ltr");
    // Marks have no width and are painted before their letter.
    if (piece.width === 0) marks += text.trim();
    else {
      const [left, right] = [getLeft(piece), getRight(piece)];
      parts.push({ text: marks + text, left, right, height: piece.height });
      marks = "";
    }
  }
  parts.sort((a, b) => a.left - b.left);
  let line = "";
  let end = 0;
  for (const { text, left, right, height } of parts) {
    const isApart = left - end > SPACE * height || end - left > STEP_BACK * height;
    if (line && isApart && !/\s$/.test(line) && !/^\s/.test(text)) line += " ";
    line += text;
    end = right;
  }
  return line + marks;
}

/** Reads a line of which parts are written from the right. */
function readLine(line: string, direction: Direction): string {
  // A font names a bracket as it looks or, where it first stood in Hebrew or Arabic, as it was meant.
  const readings = [line, Array.from(line, mirror).join("")].map((shown) =>
    turnText(shown, direction, mirror),
  );
  const [asShown = "", asMeant = ""] = readings;
  const text = countLoose(asMeant) < countLoose(asShown) ? asMeant : asShown;
  return text
    .replace(shapedLetters, (letters) => letters.normalize("NFKC"))
    .replace(turnedLamAlef, "$1ل$2")
    .replace(spacesOfMarks, "");
}

function mirror(sign: string): string {
  const index = brackets.indexOf(sign);
  return brackets[index % 2 === 0 ? index + 1 : index - 1] ?? sign;
}

function countLoose(text: string): number {
  return text.match(looseBrackets)?.length ?? 0;
}
