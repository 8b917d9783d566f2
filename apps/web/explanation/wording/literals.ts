import { getRangeEndpointCodePoint, type Token, type TokenOf } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  detailContent,
  type ExplanationContent,
  emphasisContent,
  literalContent,
  messageContent as message,
  numberContent,
  type Radix,
  syntaxContent,
} from "../content/explanation-content.ts";
import { sample } from "./details.ts";
import { describeCaseSensitivity } from "./letter-case.ts";

type TextToken = TokenOf<"text">;
type TextEscapeToken = TokenOf<"text-escape">;

const isReplacement = (token: Token): boolean => token.stateData.env.mode === "substitution";

/** Explains text that stands for itself, quoted, escaped or not. */
export function explainText(token: TextToken, value: string, full: boolean): ExplanationContent {
  if (token.kind === "lonely-end-quote") {
    throw new Error("Cannot explain an unmatched quoted-literal terminator as a valid token");
  }
  // It is told character by character.
  if (token.kind === "decomposed-quoted-literal") return null;
  if (repeatsOnlyEnd(token) && value === token.content) {
    return message("a quoted literal with a quantified final character");
  }
  if (token.kind === "quoted-literals" && value === "") {
    return message("an empty string at any position");
  }
  if (value === "") return null;
  if (token.kind === "surrogate-pair") return describeLiteral(token, value, 16);
  const isMember = token.parent?.type === "char-class" && !isReplacement(token);
  const text = isMember ? [...new Set(value)].join("") : value;
  const warning =
    full && token.isPoorlyPlaced
      ? message(
          "This hyphen is treated literally, which might be confusing for others. Consider escaping it or placing at the start or end of the class.",
        )
      : null;
  return describeLiteral(token, text, 10, warning);
}

/** Whether a quantifier after a quoted text leaves the start of it alone. */
export function repeatsOnlyEnd({ quantifier, content, lastCharacter }: TextToken): boolean {
  return quantifier !== undefined && lastCharacter !== undefined && lastCharacter !== content;
}

/** Shows characters as they are; a single one with its number. */
function describeLiteral(
  token: Token,
  text: string,
  radix: Radix,
  warning: ExplanationContent = null,
): ExplanationContent {
  const isOne = Array.from(text).length === 1;
  const code = isOne ? numberContent(text.codePointAt(0), radix, true) : null;
  if (isReplacement(token)) return message("inserts {1}{2}", literalContent(text), code);
  if (token.type === "text" && /^\p{Cs}$/u.test(text)) return describeHalf(token, code);
  const literal = detailContent(literalContent(text), warning, true);
  const caseNote = describeCaseSensitivity(token, text);
  if (isOne) {
    return caseNote
      ? message("the literal {1}{2} {3}", literal, code, caseNote)
      : message("the literal {1}{2}", literal, code);
  }
  return caseNote
    ? message("the literal text {1} {2}", literal, caseNote)
    : message("the literal text {1}", literal);
}

/** Explains one of the two halves in which some flavors read an emoji and its like. */
function describeHalf({ stateData }: Token, code: ExplanationContent): ExplanationContent {
  // .NET has no flag against it.
  return stateData.env.flavor === "dotnet"
    ? message("half of a character{1}", code)
    : message(
        "half of a character{1} (whole with the flag {2})",
        code,
        emphasisContent("u", "flag"),
      );
}

/** The escapes that name their character. */
const characterNames: Partial<Record<TextEscapeToken["kind"], TextKey>> = {
  backspace: "a backspace character",
  escape: "the escape character",
  bell: "the bell character",
  "form-feed": "a form-feed character",
  "line-feed": "a line-feed (newline) character",
  "carriage-return": "a carriage return",
  tab: "a tab character",
  "vertical-tab": "a vertical tab character",
};

/** Explains an escape that stands for one character. */
export function explainTextEscape(token: TextEscapeToken): ExplanationContent {
  const { kind, charCode } = token;
  const ascii = syntaxContent(`(ASCII ${charCode})`);
  const name = characterNames[kind];
  if (name) {
    return isReplacement(token)
      ? message("inserts {1} {2}", message(name), ascii)
      : [message(name), " ", ascii];
  }
  switch (kind) {
    case "control-character":
      return message("the control sequence {1} {2}", sample(`CTRL+${token.controlChar}`), ascii);
    case "named-character":
      return token.stateData.env.flavor === "posix_ere"
        ? message(
            "the character named {1} when recognized by the Boost traits",
            syntaxContent(token.name),
          )
        : message("the character named {1}", syntaxContent(token.name));
    case "collating-element":
      return message(
        "the collating element named {1} under the configured traits",
        syntaxContent(token.name),
      );
    case "equivalence-class":
      return message(
        "a character with the same primary sort key as {1} under the configured traits",
        syntaxContent(token.name),
      );
    default:
      // A number beyond Unicode stands for no character that could be shown.
      if (charCode === undefined) return sample(token.string);
      return describeLiteral(token, String.fromCodePoint(charCode), kind === "octal" ? 8 : 16);
  }
}

/** Explains a range by its ends. */
export function explainRange(token: TokenOf<"character-range">): ExplanationContent {
  const { leftToken, rightToken } = token;
  if (!leftToken || !rightToken) return message("forms an invalid character range");
  const start = getRangeEndpointCodePoint(leftToken, "end");
  const end = getRangeEndpointCodePoint(rightToken, "start");
  if (start === undefined || end === undefined) {
    return message(
      "one character in the range between {1} and {2}",
      literalContent(leftToken.string),
      literalContent(rightToken.string),
    );
  }
  const [first, last] = [String.fromCodePoint(start), String.fromCodePoint(end)];
  const ends = [
    literalContent(first),
    numberContent(start, 10),
    literalContent(last),
    numberContent(end, 10),
  ];
  const caseNote = describeCaseSensitivity(token, first + last);
  return caseNote
    ? message("one character from {1} ({2}) to {3} ({4}) {5}", ...ends, caseNote)
    : message("one character from {1} ({2}) to {3} ({4})", ...ends);
}
