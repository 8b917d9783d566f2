/** More than any page sends, also with thousands of unit tests. */
const DEEPEST = 64;
const MOST_PARTS = 200_000;

/**
 * Tells whether a text is as cheap to parse as its length lets expect, if it is JSON at all: a few megabytes
 * of nothing but brackets keep the processor busy for seconds.
 */
export function isPlainJson(text: string): boolean {
  let depth = 0;
  let parts = 0;
  for (let place = 0; place < text.length; place++) {
    switch (text[place]) {
      case '"':
        place = findStringEnd(text, place);
        break;
      case "[":
      case "{":
        if (++depth > DEEPEST) return false;
        break;
      case "]":
      case "}":
        depth--;
        break;
      case ",":
        if (++parts > MOST_PARTS) return false;
    }
  }
  return true;
}

/** Gives the place of the quote that ends a string, or the end of the text. */
function findStringEnd(text: string, start: number): number {
  for (let end = text.indexOf('"', start + 1); end !== -1; end = text.indexOf('"', end + 1)) {
    let first = end;
    while (text[first - 1] === "\\") first--;
    if ((end - first) % 2 === 0) return end;
  }
  return text.length;
}
