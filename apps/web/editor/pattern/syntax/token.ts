import type { ParseResult } from "@sievelab/regex-parser";

/** One piece of a parsed pattern or replacement text. */
export type Token = ParseResult["tokens"][number];
export type TokenType = Token["type"];
