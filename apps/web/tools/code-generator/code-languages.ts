/*
 * Turns the editor's pattern with its texts, or its unit tests, into source text for a chosen
 * language, or into a message that says why there is none. `generateCode` looks the language up in
 * the table, translates the pattern for the reader that the language names, and collects a notice
 * on what may match differently there. The translated input then goes through `runGenerator`,
 * where the language can still decline. For programs that replace, the replacement is translated
 * as well if the language describes a syntax for it.
 */
import type { ConversionMode, PatternConversion } from "@sievelab/regex-converter";
import type { UnitTest } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import type {
  CodeGenerator,
  CodeLanguage,
  ProgramRequest,
  TestFileInput,
} from "./code-language.ts";
import { CODE_LANGUAGES, type CodeLanguageKey } from "./code-language-names.ts";
import { autoit } from "./languages/autoit.ts";
import { boost, standardCpp } from "./languages/cpp.ts";
import { csharp } from "./languages/csharp.ts";
import { golang } from "./languages/golang.ts";
import { java } from "./languages/java.ts";
import { javascript } from "./languages/javascript.ts";
import { perl } from "./languages/perl.ts";
import { php } from "./languages/php.ts";
import { python } from "./languages/python.ts";
import { ruby } from "./languages/ruby.ts";
import { rust } from "./languages/rust.ts";
import { grep, sed } from "./languages/shell.ts";
import { swift } from "./languages/swift.ts";
import {
  addNumbering,
  describeBoostPattern,
  describeBytePattern,
  describePattern,
  describeToolPattern,
  type PatternNotice,
} from "./writing/pattern-notice.ts";
import { translatePattern } from "./writing/translate-pattern.ts";
import { translateReplacement } from "./writing/translate-replacement.ts";

/** The languages with their generators, which a page fetches with the dialog. */
export const codeLanguages: Record<CodeLanguageKey, CodeLanguage> = {
  autoit,
  csharp,
  cpp: boost,
  cpp_std_regex: standardCpp,
  golang,
  grep,
  java,
  javascript,
  perl,
  php,
  python,
  ruby,
  rust,
  SED: sed,
  swift5_2: swift,
};

/** For libraries that differ from the flavour that their pattern is written in. */
const describers: Partial<Record<CodeLanguageKey, typeof describePattern>> = {
  cpp: describeBoostPattern,
  cpp_std_regex: describeBytePattern,
};

export const CANNOT_WRITE_PATTERN: TextKey =
  "This pattern cannot be written for {1}. Select another language.";

/** What is asked of a language: a program for the editor's texts, or a file of tests. */
export type CodeRequest =
  { mode: "regex"; input: ProgramRequest } | { mode: "unitTests"; input: TestFileInput };

/**
 * A notice can come with either outcome: beside code it is a caution, and beside a refusal it
 * tells what could not be converted.
 */
export type GeneratedCode = { notice?: PatternNotice } & (
  | { status: "ready"; code: string; filename: string }
  | { status: "unavailable"; message: string }
);

/** Writes the code, or says why this language cannot. */
export function generateCode(
  key: CodeLanguageKey,
  request: CodeRequest,
  conversionMode: ConversionMode = "loose",
): GeneratedCode {
  const { program, replacement, testFile, getReader, isTool } = codeLanguages[key];
  // The lookup cannot miss, because the key type is derived from this very list.
  const { label } = CODE_LANGUAGES.find(({ value }) => value === key)!;
  const refuse = (text: TextKey): GeneratedCode => ({
    status: "unavailable",
    message: t(text, label),
  });
  // Settled before any translation; the assertion on `testFile` further down relies on it.
  if (request.mode === "unitTests" && !testFile) {
    return refuse("Code generation is not supported for {1}. Select another language.");
  }
  const texts =
    request.mode === "regex"
      ? request.input.testStrings.map(({ value }) => value)
      : request.input.tests.map(({ testString }) => testString);
  const reader = getReader(request.input.flavor);
  const conversion = translatePattern(request.input, reader, conversionMode, texts);
  // From here on `pattern` is the translated one, while `request.input` keeps what was typed. A
  // target without a delimiter gets an empty one.
  const { regex, flags, flavor, delimiter = "" } = conversion.target;
  const pattern = { regex, flags, flavor, delimiter };
  const describe = describers[key] ?? describePattern;
  const described = isTool
    ? describeToolPattern(conversion, label, texts)
    : describe(conversion, texts);
  // Only programs that list matches show the groups by number, so only their notice is extended
  // with the numbering.
  const listsGroups = !isTool && request.mode === "regex" && !request.input.isSubstituting;
  const notice = listsGroups ? addNumbering(conversion, described) : described;
  // The test asks for a line break with a character behind it, so one line that merely ends in a
  // break still counts as a remark and gets no notice. A tool whose pattern failed to convert
  // loses its code here, even though the generator wrote some; other languages keep theirs beside
  // the notice.
  const addNotice = (generated: GeneratedCode): GeneratedCode => {
    // A single line is a remark on why there is no code.
    const isCode = generated.status === "ready" && /\n./.test(generated.code);
    if (!isCode || !notice) return generated;
    return isTool && notice.isFailure
      ? { ...refuse(CANNOT_WRITE_PATTERN), notice }
      : { ...generated, notice };
  };
  if (request.mode === "unitTests") {
    const tests = request.input.tests.map((test) => renumberGroup(test, conversion));
    return addNotice(runGenerator(testFile!, request.input, { ...pattern, tests }));
  }
  // A name can occur several times in a pattern that allows duplicates; the set keeps the first of
  // each, in order.
  const names = new Set(conversion.targetParse.state.tables.subpatternNames);
  // The order of the spreads matters: `pattern` comes second so that the translated regex, flags,
  // flavour and delimiter replace the typed ones.
  const input = { ...request.input, ...pattern, conversion, namedGroups: [...names] };
  // A language without a replacement syntax receives the replacement as it was typed, and its
  // generator has to deal with it.
  if (!input.isSubstituting || !replacement) {
    return addNotice(runGenerator(program, request.input, input));
  }
  const substString = translateReplacement(input, replacement);
  if (substString === null) {
    return refuse("This replacement cannot be written for {1}. Select another language.");
  }
  return addNotice(runGenerator(program, request.input, { ...input, substString }));
}

/** Tests the group that became of the source's. */
function renumberGroup(test: UnitTest, { sourceParse, captures }: PatternConversion): UnitTest {
  // A target that is not a number does not depend on how groups are counted, so it stays.
  if (typeof test.target !== "number") return test;
  // The token that opens the group links the two numberings. If the group tested as 2 is number 3
  // after translation, its opener leads to the capture with number 3. Without an opener or a
  // capture the old number is kept.
  const opener = sourceParse.state.tables.firstTokenBySubpattern.get(test.target);
  return { ...test, target: (opener && captures.get(opener)?.number) ?? test.target };
}

/** Asks with the pattern as it was typed, and writes it as the language reads it. */
function runGenerator<Request, Input>(
  generator: CodeGenerator<Input, Request>,
  request: Request,
  input: Input,
): GeneratedCode {
  // The reason is sought in the untranslated request and before `generate` runs, so a generator
  // need not cope with input that it has declined.
  const message = generator.getUnavailableReason?.(request);
  if (message) return { status: "unavailable", message };
  return { status: "ready", code: generator.generate(input), filename: generator.filename };
}
