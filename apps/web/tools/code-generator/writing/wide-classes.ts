import type { ParseResult, TokenOf } from "@sievelab/regex-parser";

type ClassToken = TokenOf<"meta"> | TokenOf<"posix-class">;

/** Named kinds of letters, and the edges of words, which hold ASCII alone in some flavours. */
export function listClasses({ tokens }: ParseResult): ClassToken[] {
  return tokens.filter(
    (token): token is ClassToken =>
      token.type === "posix-class" || (token.type === "meta" && /^\\[bdw]$/i.test(token.string)),
  );
}

/** Whether all of them know the letters of all scripts. */
export function areWide(parse: ParseResult): boolean {
  return listClasses(parse).every(({ matchesUnicode }) => matchesUnicode);
}
