export type { Token, TokenType } from "@sievelab/regex-parser";
