import type { Case } from "./generate-cases.ts";
import type { Answer } from "./run-java.ts";

interface KnownDifference {
  readonly reason: string;
  readonly applies: (one: Case, java: Answer, ours: Answer) => boolean;
}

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
      "Java's search for a literal text that holds half a surrogate pair as an escape can begin between " +
      "the halves of a pair",
    applies: ({ pattern }) => /\\u[dD][c-fC-F]/.test(pattern),
  },
];

export function isSameAnswer(java: Answer, ours: Answer): boolean {
  const inOrder = (answer: Answer) => JSON.stringify(answer, Object.keys(answer).sort());
  return inOrder(java) === inOrder(ours);
}
