import type { TextItem } from "pdfjs-dist/types/src/display/api";

type Piece = Pick<TextItem, "str" | "transform" | "width" | "height">;

type Direction = "left" | "right";

const fromRight =
  /[\p{Script=Hebrew}\p{Script=Arabic}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}]/u;

/** Arabic letters in the shape that they have in a word, as fonts number them. */
const shapedLetters = /[\ufb50-\ufdff\ufe70-\ufefc]+/g;

const openBrackets = "([{«";
const closeBrackets = ")]}»";

/** The part of a letter's height from which on a gap is a space. */
const SPACE = 0.15;

/** The same for a step back to what was left out. A shorter one puts an accent over a letter. */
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
  if (!isLevel || !(fromRight.test(text) || stepsBack(filled))) return text;
  const placed = addSpaces(filled.sort((a, b) => getLeft(a) - getLeft(b)));
  const base = getBase(text);
  const directions = getDirections(placed, base);
  const asPainted = order(placed, directions, base);
  // Some programs write the brackets down as they look, others as they are meant.
  const mirrored = placed.map((part, index) =>
    directions[index] === "left" ? mirror(part) : part,
  );
  const asMeant = order(mirrored, directions, base);
  const ordered = countLoose(asMeant) < countLoose(asPainted) ? asMeant : asPainted;
  return ordered.replace(shapedLetters, (letters) => letters.normalize("NFKC"));
}

const getLeft = ({ transform }: Piece): number => transform[4];

const getRight = (piece: Piece): number => getLeft(piece) + piece.width;

function stepsBack(pieces: readonly Piece[]): boolean {
  return pieces.some((piece, index) => {
    const last = pieces[index - 1];
    return last && getRight(last) - getLeft(piece) > STEP_BACK * piece.height;
  });
}

/** The reader's own spaces also stand where something was left out, so they are found anew. */
function addSpaces(pieces: readonly Piece[]): string[] {
  const texts: string[] = [];
  for (const [index, piece] of pieces.entries()) {
    const last = pieces[index - 1];
    const isApart = last && getLeft(piece) - getRight(last) > SPACE * piece.height;
    if (isApart && !/\s$/.test(last.str) && !/^\s/.test(piece.str)) texts.push(" ");
    texts.push(piece.str);
  }
  return texts;
}

/** Where most letters of the line lead. */
function getBase(text: string): Direction {
  const letters = text.match(/\p{L}/gu) ?? [];
  const count = letters.filter((letter) => fromRight.test(letter)).length;
  return count > 0 && 2 * count >= letters.length ? "left" : "right";
}

/** Signs and spaces go with their neighbours where these agree, else with the line. */
function getDirections(texts: readonly string[], base: Direction): Direction[] {
  const own = texts.map((text, index) => {
    if (fromRight.test(text)) return "left";
    if (/^[%‰°]/.test(text) && /\p{N}$/u.test(texts[index - 1] ?? "")) return "right";
    return /[\p{L}\p{N}]/u.test(text) ? "right" : null;
  });
  const before = repeatLast(own);
  const after = repeatLast(own.toReversed()).reverse();
  return before.map((direction, index) => (direction === after[index] && direction) || base);
}

function repeatLast(directions: readonly (Direction | null)[]): (Direction | null)[] {
  let last: Direction | null = null;
  return directions.map((direction) => {
    last = direction ?? last;
    return last;
  });
}

function order(
  texts: readonly string[],
  directions: readonly Direction[],
  base: Direction,
): string {
  const runs: string[] = [];
  for (const [index, text] of texts.entries()) {
    const direction = directions[index];
    // The reader has turned round what holds letters, but not signs alone.
    const part =
      direction === "left" && !fromRight.test(text) ? [...text].reverse().join("") : text;
    if (index === 0 || direction !== directions[index - 1]) runs.push(part);
    else runs.push(direction === "left" ? part + runs.pop() : runs.pop() + part);
  }
  return (base === "left" ? runs.reverse() : runs).join("");
}

function mirror(text: string): string {
  return text.replace(/[()[\]{}«»]/g, (sign) => {
    const index = openBrackets.indexOf(sign);
    return (index < 0 ? openBrackets[closeBrackets.indexOf(sign)] : closeBrackets[index]) ?? sign;
  });
}

/** Counts the brackets without a partner. */
function countLoose(text: string): number {
  let loose = 0;
  let open = 0;
  for (const sign of text) {
    if (openBrackets.includes(sign)) open++;
    else if (closeBrackets.includes(sign)) open > 0 ? open-- : loose++;
  }
  return loose + open;
}
