import { t } from "@sievelab/translations";
import type {
  CodeGenerator,
  CodeLanguage,
  PatternSource,
  ProgramInput,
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
import { removeFreeSpacing } from "./writing/remove-free-spacing.ts";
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

/** What is asked of a language: a program for the editor's texts, or a file of tests. */
export type CodeRequest =
  { mode: "regex"; input: ProgramInput } | { mode: "unitTests"; input: TestFileInput };

export type GeneratedCode =
  { status: "ready"; code: string; filename: string } | { status: "unavailable"; message: string };

/** Writes the code, or says why this language cannot. */
export function generateCode(key: CodeLanguageKey, request: CodeRequest): GeneratedCode {
  const { program, replacement, testFile, lacksFreeSpacing } = codeLanguages[key];
  const { label } = CODE_LANGUAGES.find(({ value }) => value === key)!;
  const simplify = <Input extends PatternSource>(input: Input) =>
    lacksFreeSpacing ? removeFreeSpacing(input) : input;
  if (request.mode === "unitTests") {
    if (testFile) return runGenerator(testFile, request.input, simplify(request.input));
    const message = t("Code generation is not supported for {1}. Select another language.", label);
    return { status: "unavailable", message };
  }
  const input = simplify(request.input);
  if (!input.isSubstituting || !replacement) return runGenerator(program, input);
  const substString = translateReplacement(input, replacement);
  if (substString !== null) return runGenerator(program, { ...input, substString });
  const message = t("This replacement cannot be written for {1}. Select another language.", label);
  return { status: "unavailable", message };
}

/** What is written may be a simpler form of what was asked for. */
function runGenerator<Input>(
  generator: CodeGenerator<Input>,
  input: Input,
  written = input,
): GeneratedCode {
  const message = generator.getUnavailableReason?.(input);
  if (message) return { status: "unavailable", message };
  return { status: "ready", code: generator.generate(written), filename: generator.filename };
}
