import { useLayoutEffect, useState } from "react";
import styles from "./scrambled-text.module.css";

const symbols = [..."[]{}()^$.*+?|\\"];

/** In how many steps the text appears, and how long each one lasts in milliseconds. */
const STEPS = 28;
const STEP_TIME = 50;

function pickSymbol(): string {
  return symbols[Math.floor(Math.random() * symbols.length)] ?? "";
}

/** The characters of a text, and in their places for a moment the symbols of a pattern. */
function useScrambledCharacters(text: string): { character: string; symbol: string }[] {
  const characters = [...text];
  const [shown, setShown] = useState(characters);
  // Before the screen is painted: the text itself must not be seen first.
  useLayoutEffect(() => {
    const target = [...text];
    setShown(target);
    if (matchMedia("(prefers-reduced-motion: reduce)").matches) return;
    let step = 0;
    const timer = setInterval(advance, STEP_TIME);
    advance();
    return () => clearInterval(timer);

    function advance() {
      const revealed = Math.floor((step / STEPS) * target.length);
      setShown(
        target.map((character, index) =>
          index < revealed || character.trim() === "" ? character : pickSymbol(),
        ),
      );
      if (step === STEPS) clearInterval(timer);
      step += 1;
    }
  }, [text]);
  return characters.map((character, index) => ({ character, symbol: shown[index] ?? character }));
}

/** A title that finds itself among the symbols of a pattern. Whoever shows it gives it a name. */
export function ScrambledText({ text }: { text: string }) {
  const characters = useScrambledCharacters(text);
  let position = 0;
  return (
    <span aria-hidden="true">
      {text.split(/(\s+)/).map((run) => {
        const start = position;
        position += [...run].length;
        return (
          <span key={start} className={styles.run}>
            {characters.slice(start, position).map(({ character, symbol }, index) => (
              <span
                // biome-ignore lint/suspicious/noArrayIndexKey: characters never move
                key={index}
                className={styles.character}
                data-symbol={symbol}
                data-decoding={symbol === character ? undefined : ""}
              >
                {character}
              </span>
            ))}
          </span>
        );
      })}
    </span>
  );
}
