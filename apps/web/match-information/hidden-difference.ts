import type { TextKey } from "@sievelab/translations";
import { createMatchRunner } from "../engines/index.ts";
import type { RootState } from "../store/index.ts";

/** What a run is over. */
interface Texts {
  regex: string;
  testString: string;
}

/** Something that keeps a pattern from matching, though both look as if it should. */
export interface HiddenDifference {
  description: TextKey;
  /** Takes only this difference away. */
  remove: (texts: Texts) => Texts;
}

const inBoth =
  (change: (text: string) => string): HiddenDifference["remove"] =>
  ({ regex, testString }) => ({ regex: change(regex), testString: change(testString) });

const inRegex =
  (change: (regex: string) => string): HiddenDifference["remove"] =>
  ({ regex, testString }) => ({ regex: change(regex), testString });

// Joiners are left out: emoji and some scripts need them.
const invisibleSigns = /[\u00ad\u200b\u200e\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g;

const differences: readonly HiddenDifference[] = [
  {
    description: "The pattern matches once the lines of the text end as on Linux (LF).",
    remove: ({ regex, testString }) => ({
      regex,
      testString: testString.replace(/\r\n?/g, "\n"),
    }),
  },
  {
    description: "The pattern matches once no-break and other special spaces are plain ones.",
    remove: inBoth((text) => text.replace(/[\u00a0\u2000-\u200a\u202f\u205f\u3000]/g, " ")),
  },
  {
    description: "The pattern matches once invisible characters are taken out.",
    remove: inBoth((text) => text.replace(invisibleSigns, "")),
  },
  {
    description: "The pattern matches once each letter and its accent are one character.",
    remove: inBoth((text) => text.normalize("NFC")),
  },
  {
    description: "The pattern matches without the blanks at its ends.",
    remove: inRegex((regex) => regex.trim()),
  },
  {
    description: "The pattern matches without the quotes around it.",
    remove: inRegex((regex) => regex.replace(/^\s*(["'`])(.+)\1\s*$/s, "$2")),
  },
];

/** In UTF-16 code units: what cannot be seen keeps the beginning of a text from matching too. */
const MAX_TRIED_LENGTH = 1_000_000;

/** Finds by trying what keeps the pattern from matching the text; null when it is none of these. */
export async function findHiddenDifference(
  {
    flavor,
    flags,
    delimiter,
    ...texts
  }: Pick<RootState["regexEditor"], "flavor" | "flags" | "delimiter"> & Texts,
  timeoutMs: number,
  signal: AbortSignal,
): Promise<HiddenDifference | null> {
  const present = { ...texts, testString: texts.testString.slice(0, MAX_TRIED_LENGTH) };
  const candidates = differences
    .map((difference) => ({ difference, changed: difference.remove(present) }))
    .filter(
      ({ changed: { regex, testString } }) =>
        regex !== "" && (regex !== present.regex || testString !== present.testString),
    );
  if (candidates.length === 0) return null;
  const runner = createMatchRunner();
  try {
    for (const { difference, changed } of candidates) {
      const outcome = await runner.runMatch(
        { ...changed, delimiter, flags: flags.replace("g", "") },
        { timeoutMs, signal, workerOptions: { flavor, isDebugging: false, calculateSteps: false } },
      );
      if (outcome.status === "success" && outcome.data.result.matchCount > 0) return difference;
      if (signal.aborted) return null;
    }
    return null;
  } finally {
    runner.dispose();
  }
}
