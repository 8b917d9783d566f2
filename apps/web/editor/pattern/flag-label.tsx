import type { RegexFlavor } from "@sievelab/regex-parser";
import { describeFlag, renderExplanationContent } from "../../explanation/index.ts";
import styles from "./labels.module.css";

/** A flag's letter, and what it does in a flavour. */
export function FlagLabel({ flag, flavor }: { flag: string; flavor: RegexFlavor }) {
  return (
    <span className={styles.flag}>
      <code>{flag}</code>
      <span>{renderExplanationContent(describeFlag(flag, flavor).label)}</span>
    </span>
  );
}
