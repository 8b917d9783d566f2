/**
 * A text with places where its lines may end. A group is printed flat, without any of its line breaks, when
 * it fits in the rest of the line, else with all of its own.
 */
export type FormatDocument =
  | { kind: "text"; text: string }
  | { kind: "concat"; children: readonly FormatDocument[] }
  | { kind: "group"; child: FormatDocument; forceBreak: boolean }
  | { kind: "indent"; child: FormatDocument }
  | { kind: "if-break"; breakContents: FormatDocument; flatContents: FormatDocument }
  | { kind: "hard-line" }
  | { kind: "line"; flatText: string }
  /** Never begins a line with its flat text, and never leaves an empty line. */
  | { kind: "separator-line"; flatText: string };

export interface PrintOptions {
  /** In UTF-16 code units, as all lengths and columns here. */
  maxLineWidth: number;
  indentationWidth: number;
  /** Where the first character will stand in its line. */
  startColumn: number;
}

/** What is still to be printed, the next piece first. */
interface Pending {
  document: FormatDocument;
  indentation: number;
  isFlat: boolean;
  next: Pending | null;
}

/** Where the next character will stand. */
interface Place {
  column: number;
  /** Nothing but indentation stands before it. */
  isLineStart: boolean;
}

function advance(place: Place, text: string): void {
  place.column += text.length;
  place.isLineStart &&= text === "";
}

/** Puts the parts of a document that only holds others in its place; undefined for all others. */
function unfold(pending: Pending, indentationWidth: number): Pending | null | undefined {
  const { document, indentation, isFlat, next } = pending;
  switch (document.kind) {
    case "concat":
      return document.children.reduceRight<Pending | null>(
        (rest, child) => ({ document: child, indentation, isFlat, next: rest }),
        next,
      );
    case "indent":
      return { ...pending, document: document.child, indentation: indentation + indentationWidth };
    case "if-break":
      return { ...pending, document: isFlat ? document.flatContents : document.breakContents };
  }
}

/** Whether the text up to the next place where the line may end stays within the width. */
function fitsOnLine(pending: Pending, start: Place, options: PrintOptions): boolean {
  const place = { ...start };
  let rest: Pending | null = pending;
  while (rest && place.column <= options.maxLineWidth) {
    const unfolded = unfold(rest, options.indentationWidth);
    if (unfolded !== undefined) {
      rest = unfolded;
      continue;
    }
    const { document, isFlat, next }: Pending = rest;
    rest = next;
    switch (document.kind) {
      case "text":
        advance(place, document.text);
        break;
      case "group":
        if (document.forceBreak && isFlat) return false;
        rest = { document: document.child, indentation: 0, isFlat, next };
        break;
      case "hard-line":
        return !isFlat;
      case "line":
        if (!isFlat) return true;
        advance(place, document.flatText);
        break;
      case "separator-line":
        if (place.isLineStart) break;
        if (!isFlat) return true;
        advance(place, document.flatText);
    }
  }
  return place.column <= options.maxLineWidth;
}

export function printDocument(document: FormatDocument, options: PrintOptions): string {
  const pieces: string[] = [];
  const place = { column: options.startColumn, isLineStart: options.startColumn === 0 };
  const write = (text: string) => {
    pieces.push(text);
    advance(place, text);
  };
  const breakLine = (indentation: number) => {
    pieces.push(`\n${" ".repeat(indentation)}`);
    place.column = indentation;
    place.isLineStart = true;
  };

  let rest: Pending | null = { document, indentation: 0, isFlat: false, next: null };
  while (rest) {
    const unfolded = unfold(rest, options.indentationWidth);
    if (unfolded !== undefined) {
      rest = unfolded;
      continue;
    }
    const { document, indentation, isFlat, next }: Pending = rest;
    rest = next;
    switch (document.kind) {
      case "text":
        write(document.text);
        break;
      case "group": {
        const flat: Pending = { document: document.child, indentation, isFlat: true, next };
        const staysFlat = !document.forceBreak && (isFlat || fitsOnLine(flat, place, options));
        rest = { ...flat, isFlat: staysFlat };
        break;
      }
      case "hard-line":
        breakLine(indentation);
        break;
      case "line":
        if (isFlat) write(document.flatText);
        else breakLine(indentation);
        break;
      case "separator-line":
        if (place.isLineStart) break;
        if (isFlat) write(document.flatText);
        else breakLine(indentation);
    }
  }
  return pieces.join("");
}
