import type { CSSProperties } from "react";
import styles from "./confetti.module.css";
import { createConfettiPieces } from "./confetti-pieces.ts";

const pieces = createConfettiPieces();

/** A burst of falling paper over the whole window, for a moment worth it. */
export function Confetti() {
  return (
    <div className={styles.layer} aria-hidden="true">
      {pieces.map((piece) => (
        <div key={piece["--confetti-left"]} className={styles.fall} style={piece as CSSProperties}>
          <div className={styles.sway}>
            <div className={styles.piece} />
          </div>
        </div>
      ))}
    </div>
  );
}
