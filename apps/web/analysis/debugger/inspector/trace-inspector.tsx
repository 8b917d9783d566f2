/*
 * Puts together the side panel for the selected block: the excerpt of the input, a sentence on the
 * outcome, the details and the captures. Everything is derived from the debugger context on each
 * render. Without a selection, only the heading and a hint on how to select remain.
 */
import { type TextKey, t } from "@sievelab/translations";
import { useNumberFormat } from "../../../page/index.ts";
import { SectionHeading } from "../../../ui/index.ts";
import { useDebugger } from "../debugger-context.ts";
import { getConsumedRange, type TraceBlock } from "../trace/trace-block.ts";
import { InputExcerpt, InputLegend } from "./input-excerpt.tsx";
import styles from "./inspector.module.css";
import { CaptureTable, OperationDetailsTable } from "./operation-tables.tsx";

/** What the selected block did, where in the text, and what was captured by then. */
export function TraceInspector() {
  const { request, selection, selectedBlock: block } = useDebugger();
  const formatNumber = useNumberFormat();
  // Not every block has a piece of the pattern; without one, the outcome stands alone.
  const source = block?.source;
  // The status element stays in place with or without a block, because screen readers announce
  // changes inside a live region that already exists.
  return (
    <aside className={styles.inspector} aria-label={t("Input and captures")}>
      <section>
        <SectionHeading text={block ? t("Input") : t("Input and captures")} />
        {block && <InputExcerpt block={block} />}
        {block && block.assertionStart !== null && (
          <p className={styles.hint}>{t("Assertion checks do not consume input.")}</p>
        )}
        <div role="status">
          {block ? (
            // Each step is told, also when the next one did the same.
            <p key={selection?.index} className={styles.outcome} data-outcome={block.outcome}>
              {source && (
                <code>{request.regex.slice(source.offset, source.offset + source.length)}</code>
              )}
              <span>{describeBlockOutcome(block, request.testString, formatNumber)}</span>
            </p>
          ) : (
            <p className={styles.hint}>
              {t("Select an operation to inspect its input. Select it again to clear.")}{" "}
              {t("Red blocks did not match.")}
            </p>
          )}
        </div>
        {block && <OperationDetailsTable block={block} />}
      </section>
      {block && (
        <>
          <section>
            <SectionHeading text={t("Captures")} />
            <CaptureTable block={block} />
          </section>
          <InputLegend />
        </>
      )}
    </aside>
  );
}

/** Without a list of them: an attempt may have read megabytes. */
function countCharacters(text: string): number {
  // Iterating a string goes by code points, so a surrogate pair counts once: an "a" and an emoji
  // of two code units give 2, where length gives 3.
  let count = 0;
  for (const _ of text) count++;
  return count;
}

function describeBlockOutcome(
  block: TraceBlock,
  text: string,
  formatNumber: (value: number) => string,
): string {
  // The count is made before the outcome is looked at, but only accepted and backtracked blocks
  // mention it.
  const count = countCharacters(text.slice(...getConsumedRange(block)));
  const say = (one: TextKey, several: TextKey) =>
    t(count === 1 ? one : several, formatNumber(count));
  // There is no default, so the declared return type makes the compiler complain when an outcome
  // has no case.
  switch (block.outcome) {
    case "accepted":
      // What an assertion reads is only checked and not consumed, so it gets its own wording.
      return block.inAssertion
        ? say("Checked {1} character in an assertion", "Checked {1} characters in an assertion")
        : say("Consumed {1} character", "Consumed {1} characters");
    case "continued":
      return t("No text consumed");
    case "failed":
      return t("Did not match");
    case "backtrack":
      return say("Gave back {1} character", "Gave back {1} characters");
    case "matched":
      return t("Match found");
    case "stopped":
      return t("Outcome not recorded");
  }
}
