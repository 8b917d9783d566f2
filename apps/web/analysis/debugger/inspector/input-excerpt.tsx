/*
 * Shows the part of the test string around an operation, marked by what happened to it and
 * coloured by capture group. It first picks a window of the text, then cuts it at each position
 * that matters, so that a piece never lies half in a range and one mark and one group suffice for
 * it. Carets are set at the cuts. The legend reuses the same attributes and classes, so its
 * samples look like the excerpt.
 */
import { type TextKey, t } from "@sievelab/translations";
import { Fragment } from "react";
import { getTraceEvent } from "../../../engines/index.ts";
import { WhitespaceText } from "../../../ui/index.ts";
import { useDebugger } from "../debugger-context.ts";
import { getOperationPosition, type TraceBlock } from "../trace/trace-block.ts";
import { getGroupStyle } from "./group-style.ts";
import styles from "./inspector.module.css";

/** In UTF-16 code units: how far the excerpt reaches back, how far on, and its length at most. */
const REACH_BACK = 100;
const REACH_ON = 24;
/**
 * Must stay above REACH_BACK: the start is at most 100 before the next position, so 60 or more
 * remain for what follows it.
 */
const LONGEST_EXCERPT = 160;

/** What an operation did to a piece of the text. */
type PieceMark = "consumed" | "checked" | "returned" | "failed";

/** The text around the operation, with what it read, checked or gave back. */
export function InputExcerpt({ block }: { block: TraceBlock }) {
  const { request, trace } = useDebugger();
  const { testString } = request;
  const { matchStart, captures } = getTraceEvent(trace, block.snapshotEvent);
  const { inputStart, inputEnd, outcome, assertionStart } = block;
  const position = getOperationPosition(block);
  const next = assertionStart ?? position;
  // A lookbehind checks what stands before the match, and begins and ends behind it.
  const checkedStart = block.kind === "assertion" ? next - REACH_ON : inputStart;
  // With the next position at 500 and a match from 450, the excerpt starts at 450; with a match
  // from 100, it starts at 400.
  const start = Math.max(0, Math.min(matchStart, next, position, checkedStart), next - REACH_BACK);
  // Both ends of the input count, since a backtrack ends before it starts. If the furthest is 500,
  // the excerpt ends at 524; if it is 700 and the start is 450, the cap ends it at 610.
  const end = Math.min(
    testString.length,
    Math.max(inputStart, inputEnd, next) + REACH_ON,
    start + LONGEST_EXCERPT,
  );
  if (testString === "") return <p className={styles.hint}>{t("Empty input")}</p>;

  const cuts = [start, end, matchStart, next, position, inputStart, inputEnd, ...(captures ?? [])];
  // Without duplicates no piece is empty. The comparison is needed because the default sort orders
  // numbers as text, 100 before 20.
  const edges = [...new Set(cuts)]
    .filter((edge) => edge >= start && edge <= end)
    .sort((a, b) => a - b);

  /** The innermost group around a piece; 0 for none. */
  function findGroup(from: number, to: number): number {
    // Group 1 has its two positions at 0 and 1, group 2 at 2 and 3. A nested group has a higher
    // number than the one around it, so counting down meets the innermost first. A negative start
    // means not captured.
    for (let group = (captures?.length ?? 0) / 2; group > 0; group--) {
      const [first, last] = [captures![2 * group - 2]!, captures![2 * group - 1]!];
      if (first >= 0 && from >= first && to <= last) return group;
    }
    return 0;
  }

  function getMark(from: number, to: number): PieceMark | undefined {
    // A piece has at least one code unit, so an empty or reversed range never contains it.
    const isWithin = (a: number, b: number) => from >= a && to <= b;
    // The ends are swapped because a backtrack moves from inputStart back to inputEnd.
    if (outcome === "backtrack" && isWithin(inputEnd, inputStart)) return "returned";
    const isMismatch = block.kind === "item" && outcome === "failed";
    if (isMismatch && isWithin(inputStart, inputEnd)) return "failed";
    if (block.inAssertion && isWithin(inputStart, position)) return "checked";
    return isWithin(matchStart, next) ? "consumed" : undefined;
  }

  // Where both positions coincide, only the caret of the next input position is drawn.
  const renderCarets = (at: number) => (
    <>
      {at === next && (
        <span
          className={styles.caret}
          role="img"
          aria-label={t("Next input position: {1}", next)}
        />
      )}
      {at === position && position !== next && (
        <span
          className={styles.caret}
          data-assertion
          role="img"
          aria-label={t("Assertion position: {1}", position)}
        />
      )}
    </>
  );
  return (
    <code className={styles.excerpt}>
      {start > 0 && "…"}
      {edges.slice(0, -1).map((from, index) => {
        const to = edges[index + 1]!;
        const group = findGroup(from, to);
        return (
          <Fragment key={from}>
            {renderCarets(from)}
            <WhitespaceText
              data-mark={getMark(from, to)}
              style={group === 0 ? undefined : getGroupStyle(group)}
              text={testString.slice(from, to)}
            />
          </Fragment>
        );
      })}
      {renderCarets(end)}
      {end < testString.length && "…"}
    </code>
  );
}

const markLabels: [PieceMark, TextKey][] = [
  ["consumed", "Consumed"],
  ["checked", "Checked in assertion"],
  ["returned", "Given back"],
];

/** What the marks of the excerpt mean. */
export function InputLegend() {
  return (
    <ul className={styles.legend} aria-label={t("Input legend")}>
      {markLabels.map(([mark, label]) => (
        <li key={mark}>
          <span data-mark={mark}>abc</span> {t(label)}
        </li>
      ))}
      <li>
        <span className={styles.caret} /> {t("Next input position")}
      </li>
      <li>
        <span className={styles.caret} data-assertion /> {t("Assertion position")}
      </li>
    </ul>
  );
}
