import { getTranslation, type TextKey } from "@sievelab/translations";
import { Fragment, type HTMLAttributes, memo, type ReactNode } from "react";

/** The nodes for {1}, {2}, … of a text, as the properties `ph1`, `ph2`, … */
type PlaceholderNodes = { [name: `ph${number}`]: ReactNode };

interface TextProps extends HTMLAttributes<HTMLElement> {
  /** An English text with numbered placeholders. */
  text: TextKey;
  /** The element around the text; a `span` when left out. */
  tag?: "span" | "p" | "div" | "li" | "strong" | "em" | "label" | "h2" | "h3" | "dd" | "dt";
}

type TranslatedTextProps = TextProps & PlaceholderNodes;

const placeholder = /\{([1-9]\d*)\}/;

function isPlaceholderName(name: string): name is `ph${number}` {
  return /^ph\d+$/.test(name);
}

/** A translated sentence with elements in the places of its numbered placeholders. */
export const TranslatedText = memo(function TranslatedText({
  text,
  tag: Tag = "span",
  ...rest
}: TranslatedTextProps) {
  const nodes: PlaceholderNodes = {};
  const attributes: HTMLAttributes<HTMLElement> = {};
  for (const [name, value] of Object.entries(rest)) {
    Object.assign(isPlaceholderName(name) ? nodes : attributes, { [name]: value });
  }
  // Splitting by a pattern with one group puts the numbers at the odd places.
  const pieces = getTranslation(text).split(placeholder);
  return (
    <Tag {...attributes}>
      {pieces.map((piece, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text never move
        <Fragment key={index}>{index % 2 ? nodes[`ph${Number(piece)}`] : piece}</Fragment>
      ))}
    </Tag>
  );
});
