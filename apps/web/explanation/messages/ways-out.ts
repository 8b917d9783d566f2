import { getFlavorFlags, ParserErrorCode, type Token } from "@sievelab/regex-parser";
import {
  type ExplanationContent,
  emphasisContent,
  messageContent as message,
} from "../content/explanation-content.ts";
import { adviseTo } from "./advice.ts";

/** Says what to do about an error whose message says only what is wrong; null where that is all there is. */
export function findWayOut(token: Token): ExplanationContent {
  const { error, position, stateData } = token;
  const { flavor, source } = stateData.env;
  const isWhole = stateData.flags.current.some((flag) => "uv".includes(flag));
  const canBeWhole = !isWhole && getFlavorFlags(flavor).getAvailable().has("u");
  switch (error) {
    case ParserErrorCode.CHAR_CLASS_RANGE_ENDPOINT_INVALID:
      return adviseTo(writeHyphen(token));
    case ParserErrorCode.CHAR_CLASS_RANGE_OUT_OF_ORDER: {
      // Letters and digits are in the wrong order; of signs, the hyphen is one more.
      const ends = source.slice(position.start - 1, position.end + 1);
      if (/^[!-/:-@[^`{-~]-[!-/:-@[^`{-~]$/.test(ends)) return adviseTo(writeHyphen(token));
      return canBeWhole && /\p{Cs}/u.test(ends) ? adviseUnicode() : null;
    }
    case ParserErrorCode.ESCAPE_HEX_VALUE_TOO_LARGE: {
      const [, digits = ""] = /\{([\da-f]+)\}/i.exec(token.string) ?? [];
      return canBeWhole && Number.parseInt(digits, 16) <= 0x10ffff ? adviseUnicode() : null;
    }
    case ParserErrorCode.CHAR_CLASS_RANGE_SURROGATE_AMBIGUOUS:
    case ParserErrorCode.RUST_TOKEN_UNICODE_MODE_REQUIRED:
      return canBeWhole ? adviseUnicode() : null;
    default:
      return null;
  }
}

const adviseUnicode = () => message("Switch on the flag {1}", emphasisContent("u", "flag"));

/** A hyphen that joins nothing; in POSIX brackets a backslash hides none. */
const writeHyphen = ({ stateData }: Token) =>
  stateData.env.flavor.startsWith("posix") ? "[.-.]" : "\\-";
