import { t } from "@sievelab/translations";
import { getDelimiterPair } from "../engines/index.ts";
import { CopyButton } from "../ui/index.ts";
import styles from "./regex-display.module.css";
import { RegexDisplay, type RegexDisplayProps } from "./regex-display.tsx";

/** A pattern in a box, with a button that copies it as its flavour writes it. */
export function CopyableRegexDisplay(props: RegexDisplayProps) {
  const { regex, flavor, flags, delimiter } = props;
  const [opening, closing] = getDelimiterPair(flavor, delimiter);
  return (
    <div className={styles.copyable}>
      <RegexDisplay {...props} />
      <CopyButton
        padding="none"
        copyText={opening + regex + closing + flags}
        tooltip={t("Copy regular expression")}
      />
    </div>
  );
}
