import { Fragment } from "react";
import { type TextExplanationMode, useAppSelector } from "../../store/index.ts";
import type { Radix } from "./explanation-content.ts";
import { SyntaxKeyword } from "./syntax-text.tsx";

const radicesByMode: Record<TextExplanationMode, readonly Radix[]> = {
  PLAIN_TEXT_BOTH: [8, 10, 16],
  PLAIN_TEXT_HEX: [16],
  PLAIN_TEXT_OCTAL: [8],
  PLAIN_TEXT_NONE: [],
};

/** The number bases that the user wants to see beside a number's own. */
function getExtraRadices(radix: Radix, mode: TextExplanationMode): Radix[] {
  return radicesByMode[mode].filter((extra) => extra !== radix);
}

interface RadixNumberProps {
  value: number;
  radix: Radix;
}

/** A number with its base below the line. */
export function RadixNumber({ value, radix }: RadixNumberProps) {
  return (
    <SyntaxKeyword>
      {value.toString(radix).toUpperCase()}
      {/* Read out, it would be more digits of the number. */}
      <sub aria-hidden>{radix}</sub>
    </SyntaxKeyword>
  );
}

/** The number of a character in all wanted bases, as a note after the character. */
export function NumberWithRadices({ value, radix }: RadixNumberProps) {
  const mode = useAppSelector(({ settings }) => settings.textExplanationMode);
  return (
    <>
      {" ("}
      <RadixNumber value={value} radix={radix} />
      {getExtraRadices(radix, mode).map((extra) => (
        <Fragment key={extra}>
          {" / "}
          <RadixNumber value={value} radix={extra} />
        </Fragment>
      ))}
      )
    </>
  );
}
