/*
 * Draws the text of one line and makes a piece of it the button that selects its part of the
 * pattern: the label where there is one, otherwise the content. A button that is pressed, be it by
 * a click or by a selection made elsewhere, scrolls itself into view.
 */
import { type ReactNode, useEffect, useMemo, useRef } from "react";
import { RegexTokenText } from "../../regex-display/index.ts";
import { BaseButton, joinClasses } from "../../ui/index.ts";
import { nameBlanks } from "../content/name-blanks.ts";
import { renderExplanationContent } from "../content/render-content.tsx";
import type { ExplanationNode } from "../pattern/explanation-node.ts";
import { listLabelTokens } from "../pattern/label-parts.ts";
import styles from "./explanation.module.css";
import { useTree } from "./tree-context.ts";

interface LineTextProps {
  node: ExplanationNode;
  isPressed: boolean;
  /**
   * Null for a line that cannot be selected; its text is then drawn without a button.
   */
  onSelect: (() => void) | null;
}

/** A heading stands before its piece of pattern, an explanation behind it. */
export function LineText({ node, ...selection }: LineTextProps) {
  const { labelParts } = useTree();
  const { isHeading, continuation } = node;
  const content = useMemo(() => renderExplanationContent(node.content), [node]);
  const tokens = useMemo(() => listLabelTokens(node.source.label, labelParts), [node, labelParts]);
  if (tokens.length === 0) {
    return (
      <span>
        <SelectButton {...selection}>{content}</SelectButton>
        {continuation && <> — {renderExplanationContent(continuation)}</>}
      </span>
    );
  }
  // The label may be nothing but blanks, so its name spells them out: a lone space is called
  // "Space".
  const labelButton = (
    <SelectButton
      {...selection}
      className={styles.label}
      name={nameBlanks(tokens.map(({ string }) => string).join(""))}
    >
      <RegexTokenText tokens={tokens} mode="remove-newlines" />
    </SelectButton>
  );
  return isHeading ? (
    <>
      <strong>{content}</strong>
      {labelButton}
      {continuation && <span>— {renderExplanationContent(continuation)}</span>}
    </>
  ) : (
    <>
      {labelButton}
      <span>{content}</span>
    </>
  );
}

interface SelectButtonProps extends Omit<LineTextProps, "node"> {
  className?: string;
  /** For a piece of pattern that cannot be read out. */
  name?: string | undefined;
  children: ReactNode;
}

/** Selects a part of the pattern, which then is outlined wherever it shows. */
function SelectButton({ isPressed, onSelect, className, name, children }: SelectButtonProps) {
  const button = useRef<HTMLButtonElement>(null);
  // Runs also when the button is first drawn, so a line that appears because of its selection is
  // scrolled to. One already in view stays where it is.
  useEffect(() => {
    if (isPressed) button.current?.scrollIntoView({ block: "nearest", inline: "nearest" });
  }, [isPressed]);
  // The hooks stand before this return, as their number must not change when onSelect becomes
  // null.
  if (!onSelect) return <span className={className}>{children}</span>;
  // Out of the Tab key's way, as the item around it takes the focus and selects on Enter or Space.
  return (
    <BaseButton
      ref={button}
      className={joinClasses(styles.select, className)}
      tabIndex={-1}
      aria-label={name}
      aria-pressed={isPressed}
      onClick={onSelect}
    >
      {children}
    </BaseButton>
  );
}
