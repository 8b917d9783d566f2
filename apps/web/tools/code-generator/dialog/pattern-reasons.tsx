import { renderExplanationContent } from "../../../explanation/index.ts";
import type { PatternNotice } from "../writing/pattern-notice.ts";
import styles from "./pattern-reasons.module.css";

/** Why a language reads the pattern in another way, or not at all. */
export function PatternReasons({ reasons }: Pick<PatternNotice, "reasons">) {
  return (
    <ul className={styles.reasons}>
      {reasons.map((reason, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the reasons of a notice never move
        <li key={index}>{renderExplanationContent(reason)}</li>
      ))}
    </ul>
  );
}
