/* What the replacements of several languages have in common. */

import type { RegexFlavor } from "@sievelab/regex-parser";

/** How Perl changes the case of what follows, and all who learned it from Perl. */
export const caseChanges = {
  uppercase: "\\U",
  lowercase: "\\L",
  "oneshot-uppercase": "\\u",
  "oneshot-lowercase": "\\l",
  end: "\\E",
};

/** For languages whose source code has the escapes that the editor reads, and not their replacements. */
export function readsWithoutEscapes(own: RegexFlavor) {
  return (flavor: RegexFlavor, substString: string) =>
    flavor === own && !substString.includes("\\");
}

export function doubleDollars(text: string): string {
  return text.replaceAll("$", "$$$$");
}

export function doubleBackslashes(text: string): string {
  return text.replaceAll("\\", "\\\\");
}

/** Puts a backslash before each dollar sign and backslash. */
export function escapeDollars(text: string): string {
  return text.replace(/[\\$]/g, "\\$&");
}
