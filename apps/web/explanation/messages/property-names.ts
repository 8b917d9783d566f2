import { ParserErrorCode, parseRegex, type Token } from "@sievelab/regex-parser";
import type { ExplanationContent } from "../content/explanation-content.ts";
import { adviseSpelling } from "./advice.ts";

/** A property with what one flavour or another puts before a script's name, or with one letter alone. */
const property = /^\\([pP])(?:\{(?:Is|Script=|sc=)?(\w+)\}|(\w))/;

/** Says how a flavour writes a property whose name it knows in another form. */
export function explainPropertyName({ error, position, stateData }: Token): ExplanationContent {
  if (
    error !== ParserErrorCode.UNICODE_PROPERTY_UNKNOWN &&
    error !== ParserErrorCode.UNICODE_PROPERTY_NAME_MISSING
  ) {
    return null;
  }
  const { flavor, source } = stateData.env;
  const [text, sign, name, letter] = property.exec(source.slice(position.start)) ?? [];
  if (!text) return null;
  const flags = stateData.flags.current.join("");
  const spelling = ["", "Is", "Script="]
    .map((prefix) => `\\${sign}{${prefix}${name ?? letter}}`)
    .find((form) => !parseRegex(form, { flavor, flags }).patternError);
  return spelling ? adviseSpelling(flavor, text, spelling) : null;
}
