import { getTranslation, type TextKey } from "@sievelab/translations";
import { SyntaxKeyword, SyntaxSample } from "../../explanation/index.ts";

/** A paragraph in the page's language. What stands between backticks is code. */
export function Paragraph({ text }: { text: TextKey }) {
  // Splitting by a pattern with one group puts the code at the odd places.
  const pieces = getTranslation(text).split(/`([^`]+)`/);
  return (
    <p>
      {pieces.map((piece, index) => {
        if (index % 2 === 0) return piece;
        // Flags and whole patterns begin with a slash.
        const Code = piece.startsWith("/") ? SyntaxKeyword : SyntaxSample;
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text never move
        return <Code key={index}>{piece}</Code>;
      })}
    </p>
  );
}
