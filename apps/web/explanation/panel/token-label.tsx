import { memo } from "react";
import { getTokenClassName } from "../../regex-display/index.ts";
import { WhitespaceText } from "../../ui/index.ts";
import { type LabelList, type LabelPart, listLabelParts } from "../pattern/label-parts.ts";

interface TokenLabelProps {
  label: LabelList;
  labelParts: readonly LabelPart[];
}

/** A piece of the pattern in the colours that it has there. */
export const TokenLabel = memo(function TokenLabel({ label, labelParts }: TokenLabelProps) {
  const runs: { text: string; className: string | undefined }[] = [];
  for (const part of listLabelParts(label, labelParts)) {
    const className = getTokenClassName(part);
    const last = runs.at(-1);
    if (last && last.className === className) last.text += part.text;
    else runs.push({ text: part.text, className });
  }
  return runs.map(({ text, className }, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a label never move
    <span key={index} className={className}>
      <WhitespaceText minimal text={text} mode="remove-newlines" />
    </span>
  ));
});
