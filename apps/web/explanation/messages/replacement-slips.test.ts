// biome-ignore-all lint/suspicious/noTemplateCurlyInString: many flavours write group references like this.
import { parseRegex, parseReplacement, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { openEngine } from "../../../../engines/open-engine.ts";
import { substitute } from "../../../../engines/shared/test-runs.ts";
import { explanationContentToText } from "../content/content-to-text.ts";
import { listOwnErrors } from "./own-errors.ts";
import { explainTokenError } from "./token-errors.ts";

const { raw } = String;

/** How one flavour or another inserts something, by what comes of it in "ab" with "a" as group 1, named n. */
const insertions: Record<string, readonly string[]> = {
  a: [raw`\1`, "${1}", "$<1>", raw`\g<1>`, raw`\g{1}`, raw`\k<1>`, "$n", "$<n>", raw`\k{n}`],
  ax: ["$1x"],
  ab: [raw`\0`, "$&", raw`\g<0>`],
  $: ["$", raw`\$`, "$$"],
  '"': ['"'],
  $5: ["$5"],
};

// Each text is parsed as a replacement in the given flavour, and what its error message advises is
// then run in that flavour's real engine, so wrong advice fails even if it reads well.
test.each<RegexFlavor>(["pcre2", "javascript", "python", "golang", "java", "dotnet", "rust"])(
  "who writes in %s what an error says gets what was meant",
  async (flavor) => {
    const engine = await openEngine(flavor);
    const pattern = flavor === "python" ? "(?P<n>a)b" : "(?<n>a)b";
    const groups = parseRegex(pattern, { flavor, flags: "" });
    for (const [meant, texts] of Object.entries(insertions)) {
      for (const text of texts) {
        const [first] = listOwnErrors(parseReplacement(text, groups).tokens);
        // A flavour that accepts the text has no error to explain, so nothing is checked for it.
        if (!first) continue;
        const message = explanationContentToText(explainTokenError(...first));
        // Finds the advice behind " as" or "write": "write $$5 to insert $5" gives $$5, while
        // "Java writes $$ as \$" gives \$, since "writes" has no blank after "rite".
        const advice = /(?: as|rite) (\S+)/.exec(message)?.[1] ?? "";
        const { result } = substitute(engine, [pattern, "", "ab", advice], { flavor });
        // Text and message stand on both sides only to show up in a failure.
        expect({ text, message, result }).toEqual({ text, message, result: meant });
      }
    }
  },
);
