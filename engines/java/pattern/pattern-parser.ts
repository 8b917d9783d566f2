/*
 * Turns a pattern into a tree of nodes in one pass from left to right. The main loop takes each
 * group opener, `|` and `)` itself and hands anything else to `item`, which dispatches to
 * literals, classes and escapes; `readQuantified` then wraps the result if a quantifier follows.
 * Place and flags live in the shared reader, so what a piece means depends on the flags in force
 * when it is reached. The group table grows during the same pass, and back references are resolved
 * against the groups seen so far.
 */
import { ALL_CHARS, type CharSet, complement } from "../unicode/char-set.ts";
import { readClass } from "./class-parser.ts";
import { classEscapeSet, readCharEscape } from "./escape-parser.ts";
import { Flag } from "./flags.ts";
import { type GroupKind, type Groups, readGroupName, readGroupOpener } from "./groups.ts";
import { isPairOrHalf, literalSet } from "./literal-sets.ts";
import { type Assertion, EMPTY, type Folding, type Node } from "./node.ts";
import { PatternReader } from "./pattern-reader.ts";
import { readProperty } from "./property-parser.ts";
import { readQuantified } from "./quantifier.ts";

export interface ParsedPattern {
  readonly root: Node;
  /** How many capturing groups there are, without the whole match. */
  readonly groupCount: number;
  readonly groupNames: ReadonlyMap<string, number>;
  /**
   * Set by numbered and named references alike, even if a number has no group.
   */
  readonly hasBackReference: boolean;
  /** Whether there is a `\b{g}`. */
  readonly hasClusterBoundary: boolean;
  /** See `PatternReader`. */
  readonly hasWideSet: boolean;
}

/** Reads a pattern; one that Java rejects throws a `PatternError`. */
export function parsePattern(pattern: string, flags: number): ParsedPattern {
  // Added before the reader exists, so later code need only ask for UNICODE_CASE. It does not
  // switch on CASE_INSENSITIVE.
  const unicodeCase = flags & Flag.UNICODE_CHARACTER_CLASS ? Flag.UNICODE_CASE : 0;
  return new PatternParser(new PatternReader(pattern, flags | unicodeCase)).parse();
}

/** What Java throws while it matches `[\dab&&]`, whose `&&` has nothing on its right. */
const MISSING_OPERAND =
  'Cannot invoke "java.util.regex.Pattern$CharPredicate.is(int)" because "p" is null';

/** What `.` matches without DOTALL, and with UNIX_LINES. */
const NO_LINE_ENDS = complement([0x0a, 0x0b, 0x0d, 0x0e, 0x85, 0x86, 0x2028, 0x202a]);
/**
 * A set lists the places where membership flips, so 0x0a, 0x0b stands for the line feed alone.
 */
const NO_LINE_FEED = complement([0x0a, 0x0b]);

/** What has been read of a group, or of the pattern itself, since its last `|`, and before it. */
interface OpenGroup {
  /**
   * Replaced at each `|`, not emptied, because the finished branch may keep this very array.
   */
  items: Node[];
  readonly branches: Node[];
  /**
   * Makes the node for the whole group from its body, once the body is complete.
   */
  readonly kind: GroupKind;
  /** The flags that hold again behind the group. */
  readonly outerFlags: number;
}

/**
 * Good for one pattern: the group table and the two marks only accumulate and are not reset.
 */
class PatternParser {
  private readonly reader: PatternReader;
  private readonly groups: Groups = { count: 0, names: new Map() };
  private hasBackReference = false;
  private hasClusterBoundary = false;

  constructor(reader: PatternReader) {
    this.reader = reader;
  }

  parse(): ParsedPattern {
    const { reader, groups } = this;
    const root = reader.has(Flag.LITERAL) ? this.literalText() : this.alternatives();
    // Reading beyond the end yields 0 instead of failing, so this can be checked only after the
    // whole pattern was read.
    if (reader.pastEnd) throw reader.error("Unexpected internal error");
    // A plain `Error`, since Java accepts such a pattern and fails while matching. It comes last,
    // so a syntax error anywhere in the pattern takes precedence.
    if (reader.lacksOperand) throw new Error(MISSING_OPERAND);
    return {
      root,
      groupCount: groups.count,
      groupNames: groups.names,
      hasBackReference: this.hasBackReference,
      hasClusterBoundary: this.hasClusterBoundary,
      hasWideSet: reader.hasWideSet,
    };
  }

  /**
   * Uses `at` and `move`, which skip nothing, so blanks and `#` stay literal even with COMMENTS.
   * An empty pattern gives an empty sequence.
   */
  private literalText(): Node {
    const { reader } = this;
    const items: Node[] = [];
    for (; !reader.atEnd; reader.move(1)) {
      items.push(this.literal(reader.at(0)));
    }
    return { kind: "sequence", items };
  }

  private literal(codePoint: number): Node {
    const { reader } = this;
    const set = literalSet(codePoint, reader);
    // One code point takes two boundaries, so more than two mean that other cases match too: `a`
    // without regard to case is [0x41, 0x42, 0x61, 0x62], of length 4.
    const hasUnicodeCase = set.length > 2 && reader.has(Flag.UNICODE_CASE);
    if (hasUnicodeCase || isPairOrHalf(codePoint)) reader.hasWideSet = true;
    return { kind: "set", set };
  }

  /** Reads the whole pattern. Groups stand in a list, so that they may nest deeply. */
  private alternatives(): Node {
    const { reader, groups } = this;
    // The enclosing groups, innermost last. The pattern itself starts out as `group` and is not in
    // this list, so an empty list at a `)` means that nothing is open.
    const outer: OpenGroup[] = [];
    let group = openGroup((body) => body, reader.flags);
    for (;;) {
      const next = reader.peek();
      // A 0 may also be a real NUL in the pattern, so the end has to be asked for separately.
      if (next === 0 && reader.atEnd) break;
      switch (String.fromCodePoint(next)) {
        case "(": {
          // Taken before the opener is read, because the opener may change the flags: behind
          // `(?i:a)` the old ones must hold again.
          const { flags } = reader;
          const kind = readGroupOpener(reader, groups);
          // Flags without a body, as in `(?i)`, open no group. They stay in force until the
          // enclosing group closes and restores its own outer flags.
          if (kind === "flags") break;
          outer.push(group);
          group = openGroup(kind, flags);
          break;
        }
        case "|":
          reader.next();
          group.branches.push(sequence(group.items));
          group.items = [];
          break;
        case ")": {
          const parent = outer.pop();
          // The `)` has only been peeked at, so the index is that of the code point before it; for
          // the pattern `)` it is -1.
          if (!parent) throw reader.error("Unmatched closing ')'");
          const node = closeGroup(group);
          // Must come before `next`, which skips blanks under the flags in force. In `(?x:a) b`
          // the blank behind the group is outside COMMENTS and has to remain a literal.
          reader.flags = group.outerFlags;
          reader.next();
          group = parent;
          // The quantifier applies to the closed group, so the result belongs to the parent's
          // items.
          group.items.push(readQuantified(node, reader));
          break;
        }
        default:
          group.items.push(readQuantified(this.item(next), reader));
      }
    }
    if (outer.length > 0) throw reader.errorAhead("Unclosed group");
    return closeGroup(group);
  }

  /**
   * Expects the reader to stand on `next`. Each case consumes its own text, except `{`, which is
   * left for `readQuantified`.
   */
  private item(next: number): Node {
    const { reader } = this;
    const char = String.fromCodePoint(next);
    switch (char) {
      case "[":
        return {
          set: readClass(reader),
          kind: reader.has(Flag.CANON_EQ) ? "composedSet" : "set",
        };
      case "\\":
        return this.escape();
      case "^":
        reader.next();
        return { kind: "assertion", assertion: this.lineStart() };
      case "$":
        reader.next();
        return { kind: "assertion", assertion: this.lineEnd() };
      case ".":
        reader.next();
        return { kind: "set", set: this.dot() };
      case "*":
      case "+":
      case "?":
        reader.next();
        // The sign was stepped over first, so the index falls on the sign itself unless blanks or
        // comments were skipped behind it.
        throw reader.error(`Dangling meta character '${char}'`);
      // `a{2}{3}` thus becomes `a` repeated twice, followed by an empty node repeated three times.
      case "{":
        // A count without an item in front of it counts nothing.
        return EMPTY;
      default:
        reader.next();
        return this.literal(next);
    }
  }

  private lineStart(): Assertion {
    if (!this.reader.has(Flag.MULTILINE)) return "textStart";
    return this.reader.has(Flag.UNIX_LINES) ? "unixLineStart" : "lineStart";
  }

  private lineEnd(): Assertion {
    if (!this.reader.has(Flag.MULTILINE)) return this.lastLineEnd();
    return this.reader.has(Flag.UNIX_LINES) ? "unixLineEnd" : "lineEnd";
  }

  /**
   * Serves `$` without MULTILINE and also `\Z`, which ignores MULTILINE.
   */
  private lastLineEnd(): Assertion {
    return this.reader.has(Flag.UNIX_LINES) ? "unixTextOrLastLineEnd" : "textOrLastLineEnd";
  }

  private dot(): CharSet {
    // DOTALL wins over UNIX_LINES when both are set.
    if (this.reader.has(Flag.DOTALL)) return ALL_CHARS;
    return this.reader.has(Flag.UNIX_LINES) ? NO_LINE_FEED : NO_LINE_ENDS;
  }

  private escape(): Node {
    const { reader } = this;
    // `move` and `at` skip nothing, so a blank right behind the backslash is the escaped character
    // even with COMMENTS.
    reader.move(1);
    const letter = String.fromCodePoint(reader.at(0));
    // The letter is not consumed here, because `readProperty` tells `p` from `P` itself.
    if (letter === "p" || letter === "P") return { kind: "set", set: readProperty(reader) };
    reader.move(1);
    const set = classEscapeSet(letter, reader);
    if (set) return { kind: "set", set };
    const assertion = this.escapedAssertion(letter);
    if (assertion) return { kind: "assertion", assertion };
    if (letter === "R") return { kind: "lineBreak" };
    if (letter === "X") return { kind: "cluster" };
    if (letter === "k") return this.namedReference();
    // `\0` is no reference and goes on to `readCharEscape`.
    if (letter >= "1" && letter <= "9") return this.numberedReference(Number(letter));
    const codePoint = readCharEscape(letter, reader);
    if (codePoint === undefined) throw reader.error("Illegal/unsupported escape sequence");
    // An escaped character obeys the case flags just as a bare one does.
    return this.literal(codePoint);
  }

  private escapedAssertion(letter: string): Assertion | undefined {
    const isUnicode = this.reader.has(Flag.UNICODE_CHARACTER_CLASS);
    switch (letter) {
      case "A":
        return "textStart";
      case "b":
        if (this.readsClusterBoundary()) return "clusterBoundary";
        return isUnicode ? "unicodeWordBoundary" : "wordBoundary";
      case "B":
        return isUnicode ? "noUnicodeWordBoundary" : "noWordBoundary";
      case "G":
        return "lastMatchEnd";
      case "z":
        return "textEnd";
      case "Z":
        return this.lastLineEnd();
      default:
        return undefined;
    }
  }

  /** Reads `{g}`, if that stands behind `\b`. */
  private readsClusterBoundary(): boolean {
    const { reader } = this;
    // Any other brace is left in place, so `\b{2}` is still read as a count. Once `{g` is seen
    // there is no way back, and a missing `}` is an error.
    if (reader.peek() !== 0x7b || reader.at(1) !== 0x67) return false;
    reader.next();
    if (reader.next() !== 0x7d) throw reader.errorAhead("Illegal/unsupported escape sequence");
    reader.next();
    this.hasClusterBoundary = true;
    return true;
  }

  /** More digits belong to the number as long as there are that many groups. */
  private numberedReference(firstDigit: number): Node {
    const { reader } = this;
    let group = firstDigit;
    for (;;) {
      const digit = reader.peek() - 0x30;
      // With 11 groups so far, `\11` means group 11; with 10 it means group 1 followed by a
      // literal `1`. The first digit is accepted without this test. At the end `peek` gives 0, so
      // the difference is negative and the loop stops.
      if (digit < 0 || digit > 9 || group * 10 + digit > this.groups.count) break;
      group = group * 10 + digit;
      reader.take();
    }
    return this.backReference(group);
  }

  private namedReference(): Node {
    const { reader } = this;
    if (reader.take() !== 0x3c) {
      throw reader.error("\\k is not followed by '<' for named capturing group");
    }
    const name = readGroupName(reader);
    const group = this.groups.names.get(name);
    // Names are looked up at once, so a reference in front of its group is rejected.
    if (group === undefined) throw reader.error(`named capturing group <${name}> does not exist`);
    return this.backReference(group);
  }

  private backReference(group: number): Node {
    const { reader } = this;
    this.hasBackReference = true;
    // Fixed by the flags at the reference, not by those at the group it refers to. UNICODE_CASE
    // without CASE_INSENSITIVE changes nothing.
    let folding: Folding = "none";
    if (reader.has(Flag.CASE_INSENSITIVE)) {
      folding = reader.has(Flag.UNICODE_CASE) ? "unicode" : "ascii";
    }
    return { kind: "backReference", group, folding };
  }
}

function openGroup(kind: GroupKind, outerFlags: number): OpenGroup {
  return { items: [], branches: [], kind, outerFlags };
}

/**
 * The items since the last `|` form the last branch, even if there are none: `a|` has an empty
 * second branch. Without any `|` no alternatives node is made, which matters because `lengthRange`
 * calls every such node non-deterministic.
 */
function closeGroup({ items, branches, kind }: OpenGroup): Node {
  const last = sequence(items);
  return kind(
    branches.length === 0 ? last : { kind: "alternatives", branches: [...branches, last] },
  );
}

/**
 * A single item stands for itself; no items give an empty sequence, which matches the empty text.
 */
function sequence(items: readonly Node[]): Node {
  return items.length === 1 ? items[0]! : { kind: "sequence", items };
}
