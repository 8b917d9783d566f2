import { t } from "@sievelab/translations";
import { CopyButton } from "../ui/index.ts";
import styles from "./regex-display.module.css";
import { RegexDisplay, type RegexDisplayProps } from "./regex-display.tsx";
import { writeRegexLiteral } from "./write-regex-literal.ts";

/** A pattern in a box, with a button that copies it as its flavour writes it. */
export function CopyableRegexDisplay(props: RegexDisplayProps) {
  return (
    <div className={styles.copyable}>
      <RegexDisplay {...props} />
      <CopyButton
        padding="none"
        copyText={writeRegexLiteral(props)}
        tooltip={t("Copy regular expression")}
      />
    </div>
  );
}
