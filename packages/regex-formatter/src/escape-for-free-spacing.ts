import { type ParserOptions, parseRegex } from "@sievelab/regex-parser";

/** Escapes of control characters that every flavour with free spacing has. */
const controlEscapes = new Map([
  ["\t", "\\t"],
  ["\n", "\\n"],
  ["\v", "\\x0B"],
  ["\f", "\\f"],
  ["\r", "\\r"],
]);

/** Escapes the characters that a pattern without free spacing would lose with it. */
export function escapeForFreeSpacing(regex: string, parserOptions: ParserOptions): string {
  const losesInClasses = ["java", "rust"].includes(parserOptions.flavor);
  let escaped = "";
  let end = 0;
  for (const { type, string, position, parent } of parseRegex(regex, parserOptions).tokens) {
    const isLost = losesInClasses || parent?.type !== "char-class";
    if (type !== "text" || !/^[\s\x85#]$/.test(string) || !isLost) continue;
    escaped += regex.slice(end, position.start) + (controlEscapes.get(string) ?? `\\${string}`);
    end = position.end;
  }
  return escaped + regex.slice(end);
}
