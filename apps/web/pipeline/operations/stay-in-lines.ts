import { parseRegex, type Token } from "@sievelab/regex-parser";
import type { RegexLayer } from "../../store/pipeline/index.ts";

/**
 * Rewrites a pattern so that what only excludes characters, such as `[^ ]` or `\D`, excludes line breaks
 * too, as in grep: whoever removes lines by `user=[^ ]+` doesn't mean the ones behind them. What includes
 * line breaks, such as `\n`, `\s` or a dot with the flag s, still takes them.
 */
export function stayInLines({ regex, flavor, flags, delimiter }: RegexLayer): string {
  // POSIX knows no escapes in its classes.
  const isPosix = flavor === "posix_ere" || flavor === "posix_bre";
  const lineBreaks = isPosix ? "\r\n" : "\\r\\n";
  const options = { flavor, flags, delimiter, invalidFlagsBehavior: "sanitize" } as const;
  let result = "";
  let position = 0;
  for (const token of parseRegex(regex, options).tokens) {
    if (token.parent?.type === "char-class") continue;
    const { start, end } = token.position;
    if (excludesMembers(token)) {
      // A bracket or a hyphen that comes first is a member; behind others it would end the class, or
      // make a range with them. A range that begins like this is left as it is.
      const first = /^(?:[\]-]|(?![\]-]))(?!-[^\]])/.exec(regex.slice(end, end + 3));
      if (!first) continue;
      const place = end + first[0].length;
      result += regex.slice(position, place) + lineBreaks;
      position = place;
    } else if (token.type === "meta" && /^\\[DW]$/.test(token.string) && !isPosix) {
      result += `${regex.slice(position, start)}[^${token.string.toLowerCase()}${lineBreaks}]`;
      position = end;
    }
  }
  return result + regex.slice(position);
}

/** Whether a token opens a class such as `[^ ]`, without operators, which say more than what is excluded. */
function excludesMembers(token: Token): boolean {
  return (
    token.type === "char-class" &&
    token.kind === "left-bracket" &&
    token.negated === true &&
    !token.classModifiers?.size
  );
}
