/*
 * Shows a delimiter as code, with the prefix that its flavor puts before it, followed by a
 * readable name.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { getDelimiterPrefix } from "../../engines/index.ts";
import styles from "./labels.module.css";

function getCharacterName(character: string): string {
  switch (character) {
    case "/":
      return t("Slash");
    case "~":
      return t("Tilde");
    case "@":
      return t("At Sign");
    case ";":
      return t("Semicolon");
    case "%":
      return t("Percent");
    case "`":
      return t("Backtick");
    case "#":
      return t("Hash");
    case '"':
      return t("Double Quote");
    case "'":
      return t("Single Quote");
    default:
      // A character without a name here stands for itself, so it appears both as code and as name.
      return character;
  }
}

/** A delimiter as it is written, and its name. */
export function DelimiterLabel({ flavor, delimiter }: { flavor: RegexFlavor; delimiter: string }) {
  // The first character alone gives the name, and the length gives the count: three double quotes
  // read "3x Double Quote", a single slash just "Slash". The prefix is not counted.
  const name = getCharacterName(delimiter.charAt(0));
  return (
    <span className={styles.delimiter}>
      <code>
        {getDelimiterPrefix(flavor, delimiter)}
        {delimiter}
      </code>{" "}
      {delimiter.length > 1 ? `${delimiter.length}x ${name}` : name}
    </span>
  );
}
