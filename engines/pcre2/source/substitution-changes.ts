import { replaceExactly } from "../../build/source-files.ts";

const LAST_GROUP = `
      if (next == CHAR_PLUS)
        {
        ++ptr;
        group = (ovector_count > 1)? ovector_count - 1 : 1;
        while (group > 1 && ovector[group*2] == PCRE2_UNSET) group--;
        goto GROUP_SUBSTITUTE;
        }
`;

/** Adds "$+", the text of the last group that took part, which the library's later versions have. */
export function addLastGroup(source: string): string {
  const place =
    "      if (next == CHAR_LEFT_CURLY_BRACKET)\n        {\n        if (++ptr >= repend) goto BAD;";
  return replaceExactly(source, "insert the last group", place, LAST_GROUP + place);
}
