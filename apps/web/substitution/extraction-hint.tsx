import type { RegexFlavor } from "@sievelab/regex-parser";
import { TranslatedText } from "../ui/index.ts";

/** What puts the whole match into a template, where that is not `$0`; PCRE has nothing for it. */
const wholeMatches: Partial<Record<RegexFlavor, string | null>> = {
  javascript: "$&",
  python: "\\g<0>",
  pcre: null,
};

/** Says how to begin where an empty template takes nothing out of the text. */
export function ExtractionHint({ flavor }: { flavor: RegexFlavor }) {
  const { [flavor]: wholeMatch = "$0" } = wholeMatches;
  if (wholeMatch === null) return null;
  return (
    <TranslatedText
      text="For one match per line, enter {1}"
      ph1={<code>{`${wholeMatch}\\n`}</code>}
    />
  );
}
