/*
 * Decides which disagreements between Java and the engine are expected, and whether two answers
 * agree exactly. Each predicate gets the case and both answers, and some look only at the pattern
 * or at one answer. The recorder drops a generated case as soon as one predicate holds, so a
 * predicate that is too broad costs recorded cases.
 */
import type { Case } from "./generate-cases.ts";
import type { Answer } from "./run-java.ts";

interface KnownDifference {
  readonly reason: string;
  readonly applies: (one: Case, java: Answer, ours: Answer) => boolean;
}

/** UNICODE_CASE and UNICODE_CHARACTER_CLASS, which implies it. */
const UNICODE_CASE = 64 | 256;

/** Where the engine knowingly does something else than Java 17. */
export const knownDifferences: readonly KnownDifference[] = [
  {
    reason: "Java runs out of stack; the engine needs none and goes on",
    applies: (_one, java) => java.stackOverflow === true,
  },
  {
    reason:
      "`[\\dab&&]`, with nothing behind `&&`, makes Java fail at the first character that it looks at; " +
      "the engine fails in any case",
    applies: (_one, _java, ours) => ours.matchThrows?.startsWith("Cannot invoke") === true,
  },
  {
    reason:
      "`\\b{g}` depends in Java on where an earlier part of the match ended, and can fail by itself; " +
      "the engine follows that for the usual patterns only",
    applies: ({ pattern }) => pattern.includes("\\b{g}"),
  },
  {
    reason:
      "whether a match can begin between the halves of a surrogate pair hangs in Java on how it stores " +
      "literal texts, single letters with case and escaped pairs",
    // Without the `u` flag the expression tests single units, so the first half of a complete pair
    // counts too.
    applies: ({ flags, pattern, text }) =>
      /[\ud800-\udbff]/.test(text) &&
      ((flags & UNICODE_CASE) !== 0 || /\\u[dD][89a-fA-F]|\\x\{1/.test(pattern)),
  },
  {
    reason:
      "a group keeps what it captured in a look-around, atomic group or possessive loop although the match " +
      "went on to fail there; Java leaves out attempts that it has seen fail, and then another one was last",
    applies: ({ pattern }, java, ours) =>
      /\(\?[=!<>]|[?*+}]\+/.test(pattern) && /[^\\][*+}]/.test(pattern) && beginsAlike(java, ours),
  },
];

/** Whether there are as many groups in all, and the first match is the same. */
function beginsAlike(java: Answer, ours: Answer): boolean {
  const javaOffsets = java.offsets ?? [];
  const ourOffsets = ours.offsets ?? [];
  // Index 2 is the first offset behind the whole first match: [0,3,0,1] and [0,3,1,2] begin alike.
  // Equal lists give -1 and so do not count.
  const first = javaOffsets.findIndex((offset, index) => offset !== ourOffsets[index]);
  return javaOffsets.length === ourOffsets.length && javaOffsets.length > 2 && first >= 2;
}

export function isSameAnswer(java: Answer, ours: Answer): boolean {
  // The sorted keys, passed as the replacer, fix the order of the properties, so answers built in
  // different orders compare equal.
  const inOrder = (answer: Answer) => JSON.stringify(answer, Object.keys(answer).sort());
  return inOrder(java) === inOrder(ours);
}
