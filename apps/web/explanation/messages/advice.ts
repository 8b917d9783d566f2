import type { RegexFlavor } from "@sievelab/regex-parser";
import { getFlavorInfo } from "../../engines/index.ts";
import {
  type ExplanationMessage,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";

const sample = (text: string) => syntaxContent(text, "sample");

/** Says what to write in place of the erroneous token. */
export const adviseTo = (text: string): ExplanationMessage =>
  message("Write {1} here", sample(text));

/** Says what to write in place of a text that another flavour reads. */
export const adviseSpelling = (
  flavor: RegexFlavor,
  text: string,
  spelling: string,
): ExplanationMessage =>
  message("{1} writes {2} as {3}", getFlavorInfo(flavor).label, sample(text), sample(spelling));
