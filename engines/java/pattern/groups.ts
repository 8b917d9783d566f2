import { INLINE_FLAGS } from "./flags.ts";
import { lengthRange } from "./length-range.ts";
import type { Node } from "./node.ts";
import type { PatternReader } from "./pattern-reader.ts";

/** The capturing groups read so far. */
export interface Groups {
  /** Without the whole match. */
  count: number;
  readonly names: Map<string, number>;
}

/** Makes the node of a group out of its body; the reader then stands on the closing parenthesis. */
export type GroupKind = (body: Node) => Node;

/**
 * Reads from an opening parenthesis up to the body. Flags that stand alone, as in `(?i)`, are no group:
 * they hold until the surrounding group ends.
 */
export function readGroupOpener(reader: PatternReader, groups: Groups): GroupKind | "flags" {
  if (reader.next() !== 0x3f) return capturing(++groups.count);
  reader.move(1);
  const kind = String.fromCodePoint(reader.at(0));
  reader.move(1);
  switch (kind) {
    case ":":
      return capturing(0);
    case "=":
    case "!":
      return (body) => ({ kind: "lookahead", negative: kind === "!", body });
    case ">":
      return (body) => ({ kind: "atomic", body });
    case "<":
      return readAngleOpener(reader, groups);
    case "$":
    case "@":
      throw reader.error("Unknown group type");
    default:
      reader.move(-1);
      return readInlineFlags(reader);
  }
}

/** The number is 0 for a group that does not capture. */
function capturing(number: number): GroupKind {
  return (body) => ({ kind: "group", number, body });
}

/** A look-behind or a named group. */
function readAngleOpener(reader: PatternReader, groups: Groups): GroupKind {
  const kind = String.fromCodePoint(reader.take());
  if (kind === "=" || kind === "!") return lookbehind(kind === "!", reader);
  reader.move(-1);
  const name = readGroupName(reader);
  if (groups.names.has(name)) {
    throw reader.error(`Named capturing group <${name}> is already defined`);
  }
  groups.names.set(name, ++groups.count);
  return capturing(groups.count);
}

function lookbehind(negative: boolean, reader: PatternReader): GroupKind {
  const countsCodePoints = reader.hasPairAhead();
  return (body) => {
    const { shortest, longest, hasLongest } = lengthRange(body);
    if (!hasLongest) {
      throw reader.error("Look-behind group does not have an obvious maximum length");
    }
    return { kind: "lookbehind", negative, body, shortest, longest, countsCodePoints };
  };
}

/** Reads a name and the `>` behind it. */
export function readGroupName(reader: PatternReader): string {
  let next = String.fromCodePoint(reader.take());
  if (!/^[A-Za-z]$/.test(next)) {
    throw reader.error("capturing group name does not start with a Latin letter");
  }
  let name = "";
  for (; /^[0-9A-Za-z]$/.test(next); next = String.fromCodePoint(reader.take())) name += next;
  if (next !== ">") throw reader.error("named capturing group is missing trailing '>'");
  return name;
}

function readInlineFlags(reader: PatternReader): GroupKind | "flags" {
  let isRemoving = false;
  for (let next = reader.peek(); ; next = reader.next()) {
    const letter = String.fromCodePoint(next);
    const flag = INLINE_FLAGS.get(letter);
    if (flag !== undefined) {
      reader.flags = isRemoving ? reader.flags & ~flag : reader.flags | flag;
    } else if (letter === "-" && !isRemoving) {
      isRemoving = true;
    } else if (letter === ")" || letter === ":") {
      reader.next();
      return letter === ")" ? "flags" : capturing(0);
    } else {
      throw reader.errorAhead("Unknown inline modifier");
    }
  }
}
