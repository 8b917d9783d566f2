import type { RegexFlavor } from "@sievelab/regex-parser";

/** The languages that code can be generated in, in the order in which they are listed. */
export const CODE_LANGUAGES = [
  { value: "autoit", label: "AutoIt" },
  { value: "csharp", label: "C# (.NET 10)" },
  { value: "cpp", label: "C++ (Boost)" },
  { value: "cpp_std_regex", label: "C++ (std::regex)" },
  { value: "golang", label: "Golang" },
  { value: "grep", label: "grep" },
  { value: "java", label: "Java" },
  { value: "javascript", label: "JavaScript" },
  { value: "perl", label: "Perl" },
  { value: "php", label: "PHP" },
  { value: "python", label: "Python" },
  { value: "ruby", label: "Ruby" },
  { value: "rust", label: "Rust" },
  { value: "SED", label: "SED" },
  { value: "swift5_2", label: "Swift 5.2" },
] as const;

export type CodeLanguageKey = (typeof CODE_LANGUAGES)[number]["value"];

/** The language whose regular expressions a flavour are. */
const ownLanguages = {
  pcre2: "php",
  pcre: "php",
  golang: "golang",
  javascript: "javascript",
  python: "python",
  java: "java",
  dotnet: "csharp",
  rust: "rust",
} as const;

const posixLanguages = { regex: "grep", substitution: "SED", unitTests: "cpp" } as const;

/** The language that fits a flavour best. */
export function getDefaultCodeLanguage(
  flavor: RegexFlavor,
  mode: keyof typeof posixLanguages,
): CodeLanguageKey {
  return flavor === "posix_ere" || flavor === "posix_bre"
    ? posixLanguages[mode]
    : ownLanguages[flavor];
}
