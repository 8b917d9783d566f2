import type { RegexFlavor } from "./flavors.ts";

const pcreDelimiters = ["/", "~", "@", ";", "%", "`", "#"];

const delimiters: Record<RegexFlavor, readonly string[]> = {
  pcre: pcreDelimiters,
  pcre2: pcreDelimiters,
  javascript: ["/", "`", '"', "'"],
  python: ['"', "'", '"""', "'''"],
  golang: ["`"],
  java: ['"'],
  dotnet: ['"', '"""', '""""', '"""""'],
  rust: ['"', "#", "##", "###", "####"],
  posix_ere: ['"'],
  posix_bre: ['"'],
};

/** What a pattern of the flavour may stand between; the first is the default. */
export function getDelimiters(flavor: RegexFlavor): readonly string[] {
  return delimiters[flavor];
}

/** The text that ends a pattern: Rust's raw strings end in a quote and the number signs of their start. */
export function getClosingDelimiter(flavor: RegexFlavor, delimiter: string): string {
  return flavor === "rust" && delimiter !== '"' ? `"${delimiter}` : delimiter;
}
