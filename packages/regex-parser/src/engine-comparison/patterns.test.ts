import { expect, test } from "vitest";
import type { RegexFlavor } from "../frame/flavors.ts";
import type { ParserOptions } from "../frame/state.ts";
import { parseRegex } from "../parse.ts";
import { listErrors } from "../test-parser.ts";
import { listDisagreements } from "./disagreements.ts";
import { loadJudge } from "./engines.ts";
import { patternsByFlavor, readList } from "./patterns.ts";
import dotnetRefusals from "./recorded/dotnet.txt?raw";
import golangRefusals from "./recorded/golang.txt?raw";
import javaRefusals from "./recorded/java.txt?raw";
import pcreRefusals from "./recorded/pcre.txt?raw";
import posixBreRefusals from "./recorded/posix-bre.txt?raw";
import posixEreRefusals from "./recorded/posix-ere.txt?raw";

const pcreFeatures = { utfMode: 16, callouts: false } as const;

/** What this Node has of the features that came last. */
const javascriptFeatures = {
  modifierGroups: isJavaScriptPattern("(?i:a)"),
  duplicateNamedSubpatterns: isJavaScriptPattern("(?<n>a)|(?<n>b)"),
};

function isJavaScriptPattern(pattern: string): boolean {
  try {
    return new RegExp(pattern) !== undefined;
  } catch {
    return false;
  }
}

/** Each flavour with the flags that change what is an error, and with a delimiter that its patterns don't hold. */
test.each<[RegexFlavor, flagSets: string[], Partial<ParserOptions>]>([
  ["pcre2", ["", "u"], { delimiter: "\n", featureFlags: { pcre2: pcreFeatures } }],
  ["pcre", [""], { delimiter: "\n", featureFlags: { pcre: pcreFeatures } }],
  ["javascript", ["", "u", "v"], { featureFlags: { javascript: javascriptFeatures } }],
  ["python", ["", "x", "a"], { delimiter: "" }],
  ["golang", [""], { delimiter: "`" }],
  ["java", [""], { delimiter: "" }],
  ["dotnet", [""], { delimiter: "" }],
  ["rust", ["u", "", "ux"], { delimiter: "####" }],
  ["posix_ere", [""], { delimiter: "" }],
  ["posix_bre", [""], { delimiter: "" }],
])("%s finds an error where the engine does", async (flavor, flagSets, options) => {
  const findEngineError = await loadJudge(flavor);
  const disagreements = flagSets.map((flags) => [
    flags,
    listDisagreements({
      flavor,
      flags,
      patterns: patternsByFlavor[flavor],
      findParserErrors: (pattern) =>
        listErrors(parseRegex(pattern, { flavor, flags, ...options }).tokens),
      findEngineError: (pattern) => findEngineError(pattern, flags),
    }),
  ]);
  expect(disagreements).toEqual(flagSets.map((flags) => [flags, []]));
});

// Our engines are built from the same sources as the libraries that said this; the one for Java only follows it.
test.each<[RegexFlavor, refusals: string]>([
  ["golang", golangRefusals],
  ["pcre", pcreRefusals],
  ["java", javaRefusals],
  ["dotnet", dotnetRefusals],
  ["posix_ere", posixEreRefusals],
  ["posix_bre", posixBreRefusals],
])("the %s engine refuses what the native library has refused", async (flavor, refusals) => {
  const findEngineError = await loadJudge(flavor);
  const differences = readList(refusals).filter((line) => {
    const [pattern = "", message = ""] = line.split("\t");
    // Around the message our engines may tell the pattern and the place in it.
    return !findEngineError(pattern, "")?.includes(message);
  });
  expect(differences).toEqual([]);
});
