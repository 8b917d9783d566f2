import type { CSSProperties } from "react";
import styles from "./confetti.module.css";
import { createConfettiPieces } from "./confetti-pieces.ts";

const pieces = createConfettiPieces();

/** A burst of falling paper over the whole window, for a moment worth it. */
export function Confetti() {
  return (
    <div className={styles.layer} aria-hidden="true">
      {pieces.map((piece, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces are always the same
        <div key={index} className={styles.fall} style={piece as CSSProperties}>
          <div className={styles.sway}>
            <div className={styles.piece} />
          </div>
        </div>
      ))}
    </div>
  );
}
