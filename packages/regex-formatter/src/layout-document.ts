/*
 * Turns the items of a sequence into a document whose line breaks stay open until it is printed to
 * a width. What two neighbours are decides whether they are joined, parted by a space or set on
 * separate lines. The alternatives of a group pass through the same steps again, so nesting is
 * handled by recursion.
 */
import type { LayoutItem, Sequence } from "./pattern-layout.ts";
import type { FormatDocument } from "./print-document.ts";

const nothing: FormatDocument = { kind: "text", text: "" };
export const hardLine: FormatDocument = { kind: "hard-line" };

export function text(content: string): FormatDocument {
  return { kind: "text", text: content };
}

export function concat(...children: readonly FormatDocument[]): FormatDocument {
  return { kind: "concat", children };
}

export function line(flatText: string): FormatDocument {
  return { kind: "line", flatText };
}

function indent(child: FormatDocument): FormatDocument {
  return { kind: "indent", child };
}

/**
 * The mode comes from the nearest group around it, so it must stand inside the group whose
 * breaking it follows.
 */
function onlyWhenBroken(breakContents: FormatDocument): FormatDocument {
  return { kind: "if-break", breakContents, flatContents: nothing };
}

function isLineComment(item: LayoutItem): boolean {
  return item.kind === "comment" && item.isLine;
}

/**
 * A line comment runs to the end of its line, so flat printing would draw the closing bracket into
 * it. The search goes to any depth, as an outer group cannot stay flat around a broken one.
 */
function holdsLineComment(item: LayoutItem): boolean {
  return (
    isLineComment(item) ||
    (item.kind === "group" && item.alternatives.flat().some(holdsLineComment))
  );
}

/** Conditions that follow one another read best as a list. */
function isCondition(item: LayoutItem | undefined): boolean {
  return (
    item?.kind === "group" &&
    (item.role === "assertion" || (item.role === "non-capturing" && item.isQuantified))
  );
}

/** Whether two neighbours have a line each. */
function standApart(items: Sequence, index: number): boolean {
  const standsAlone = (at: number) => {
    const item = items[at];
    if (item?.kind === "group" && item.role === "definition") return true;
    // A lone condition stays in line; only a second one beside it makes a list. Positions outside
    // the sequence count as no condition.
    return isCondition(item) && (isCondition(items[at - 1]) || isCondition(items[at + 1]));
  };
  return [index, index + 1].some((at) => isLineComment(items[at]!) || standsAlone(at));
}

/** Whether two neighbours stand together as they were written, without a space. */
function mayJoin(previous: LayoutItem, next: LayoutItem): boolean {
  if (previous.kind !== "atom" || next.kind !== "atom" || next.followsWhitespace) return false;
  if (previous.role === "anchor" || next.role === "anchor") return true;
  if (previous.role === "literal" && next.role === "literal") return true;
  // A class may follow with its quantifier, as in \d[a-z]+, but \d\w+ and \d+\w get a space.
  const keepsQuantifiersApart =
    !previous.isQuantified && (!next.isQuantified || next.role === "class");
  return keepsQuantifiersApart && previous.isCompact && next.isCompact;
}

export function layOutItems(items: Sequence): FormatDocument {
  const children = items.flatMap((item, index) => {
    const next = items[index + 1];
    // Where the pair stands apart, a hard line follows already; a second one from a broken group
    // would leave an empty line.
    const breaksBehind = next !== undefined && standApart(items, index);
    const document = layOutItem(item, next !== undefined && !breaksBehind);
    if (index === 0) return [document];
    if (standApart(items, index - 1)) return [hardLine, document];
    const flatText = mayJoin(items[index - 1]!, item) ? "" : " ";
    const separated = concat({ kind: "separator-line", flatText }, document);
    // With a group for each separator and its item, lines fill up: an item moves down only when it
    // does not fit, instead of all breaking together.
    return [{ kind: "group", child: separated, forceBreak: false } as const];
  });
  return concat(...children);
}

function layOutItem(item: LayoutItem, hasNeighbour: boolean): FormatDocument {
  switch (item.kind) {
    case "atom":
    case "verbatim":
      return text(item.text);
    case "comment":
      return item.isLine ? layOutLineComment(item.text) : text(`(?#${item.text})`);
    case "group": {
      const contents = layOutAlternatives(item.alternatives, true);
      return {
        kind: "group",
        forceBreak: holdsLineComment(item),
        child: concat(
          text(item.openText),
          indent(concat(line(""), contents)),
          line(""),
          text(item.closeText),
          // What follows a broken group begins a line of its own.
          hasNeighbour ? onlyWhenBroken(hardLine) : nothing,
        ),
      };
    }
  }
}

function layOutLineComment(comment: string): FormatDocument {
  // Only the first line may gain a space, so #x becomes # x and a bare # stays; later lines keep
  // their text.
  const [first = "", ...rest] = comment.replace(/\r$/, "").split(/\r?\n/);
  const space = /^\S/.test(first) ? " " : "";
  return concat(text(`#${space}${first}`), ...rest.flatMap((next) => [hardLine, text(next)]));
}

/** Broken, each alternative has a line, and the first one stands above the text behind the bars. */
export function layOutAlternatives(
  alternatives: readonly Sequence[],
  isInGroup: boolean,
): FormatDocument {
  const [first = [], ...others] = alternatives;
  if (others.length === 0) return layOutItems(first);
  const start = isInGroup
    ? [onlyWhenBroken(text("  ")), indent(layOutItems(first))]
    : [layOutItems(first)];
  // An empty alternative gets no padding: (|b) starts with its bar, and (a|) has no space behind
  // it.
  return concat(
    ...(first.length > 0 ? start : []),
    ...others.flatMap((items, index) => [
      index > 0 || first.length > 0 ? line(" ") : nothing,
      ...(items.length > 0 ? [text("| "), indent(layOutItems(items))] : [text("|")]),
    ]),
  );
}
