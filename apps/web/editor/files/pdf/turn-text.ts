export type Direction = "ltr" | "rtl";

// Digits of these scripts, too, are written from the left.
const right = String.raw`[\p{L}&&[\p{Script=Hebrew}\p{Script=Arabic}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}]]`;
const left = String.raw`[\p{L}--${right}]`;

/** Those of telephones have gaps. */
const number = String.raw`(?:\+\p{N}+(?:[ \-]\p{N}+)*|[\p{Sc}#]?\p{N}+(?:[+\-.,:\/٫٬]\p{N}+)*[\p{Sc}%‰°]?)`;

/** What is in brackets belongs to a phrase that it stands in. */
const inner = String.raw`(?:[^${right}\(\)\[\]]|\([^${right}\(\)]*\)|\[[^${right}\[\]]*\])*`;

const fromRight = new RegExp(right, "v");
const fromLeft = new RegExp(left, "v");

/** What keeps its order in a text that is written from the right: numbers, and words with what is between them. */
const kept = new RegExp(`${left}(?:${inner}(?:${number}|${left}))?|${number}`, "gv");

/** What is written from the right in another text. */
const turned = new RegExp(String.raw`(?<!\p{M})\p{M}*${right}(?:[^${left}]*${right})?\p{M}*`, "gv");

export function isFromRight(text: string): boolean {
  return fromRight.test(text);
}

/**
 * Leads from how a line looks, from the left, to how it is read, and back. `direction` is that of the
 * whole line, `turnSign` says what becomes of a sign that is passed from the right.
 */
export function turnText(
  text: string,
  direction: Direction,
  turnSign = (sign: string) => sign,
): string {
  if (direction === "ltr") {
    return text.replace(turned, (part) => turnText(part, "rtl", turnSign));
  }
  const turn = (part: string) => Array.from(part, turnSign).reverse().join("");
  let result = "";
  let end = 0;
  for (const { 0: part, index } of text.matchAll(kept)) {
    result = part + turn(text.slice(end, index)) + result;
    end = index + part.length;
  }
  return turn(text.slice(end)) + result;
}

/** Where the outer words of a line lead or, when they disagree, most of them. */
export function findDirection(line: string): Direction {
  const words = line.split(/\s+/).filter((word) => fromRight.test(word) || fromLeft.test(word));
  const ends = [words[0] ?? "", words.at(-1) ?? ""].filter(isFromRight).length;
  const isMostly = 2 * words.filter(isFromRight).length >= words.length;
  return ends === 2 || (ends === 1 && isMostly) ? "rtl" : "ltr";
}
