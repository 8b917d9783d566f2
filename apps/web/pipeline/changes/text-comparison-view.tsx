import { t } from "@sievelab/translations";
import { Fragment, memo, useCallback, useMemo, useState } from "react";
import { useNumberFormat } from "../../page/index.ts";
import { useAppSelector } from "../../store/index.ts";
import { WhitespaceText } from "../../ui/index.ts";
import { splitLines } from "../operations/text-lines.ts";
import type { ChangedLine, TextComparison, UnchangedLines } from "./compare-texts.ts";
import styles from "./text-comparison-view.module.css";

/** How many rows are drawn at first, and how many more whenever their end comes near. */
const ROW_STEP = 300;
const NEAR = "1000px";

/** Two lines side by side, or the place of lines that are only counted. */
type Row =
  | { input: ChangedLine | null; output: ChangedLine | null; isChanged: boolean }
  | { collapsed: UnchangedLines };

interface TextComparisonViewProps {
  comparison: TextComparison;
  output: string;
}

/** Two texts side by side: what is gone from the first, and what is new in the second. */
export function TextComparisonView({ comparison, output }: TextComparisonViewProps) {
  const { parts, isCut } = comparison;
  const { wrapLines, testAreaLineNumbers } = useAppSelector(({ settings }) => settings);
  const format = useNumberFormat();
  const [opened, setOpened] = useState<readonly UnchangedLines[]>([]);
  const [limit, setLimit] = useState(ROW_STEP);

  const rows = useMemo(
    () =>
      parts.flatMap((part): Row[] => {
        if (part.type === "changed") return [{ ...part, isChanged: true }];
        if (part.type === "collapsed" && !opened.includes(part)) return [{ collapsed: part }];
        return splitLines(output.slice(part.start, part.end)).map(({ text }, index) => ({
          input: { number: part.inputNumber + index, text, marks: [] },
          output: { number: part.outputNumber + index, text, marks: [] },
          isChanged: false,
        }));
      }),
    [parts, opened, output],
  );
  const shown = rows.slice(0, limit);

  const watchEnd = useCallback((end: HTMLElement | null) => {
    if (!end) return;
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (entry?.isIntersecting) setLimit((last) => last + ROW_STEP);
      },
      { scrollMargin: NEAR },
    );
    observer.observe(end);
    return () => observer.disconnect();
  }, []);

  const drawColumn = (side: "input" | "output", label: string) => (
    // biome-ignore lint/a11y/useSemanticElements: these are no fields of a form
    <div
      role="group"
      aria-label={label}
      className={styles.column}
      style={{ gridArea: `2 / ${side === "input" ? 1 : 2} / span ${shown.length}` }}
    >
      {shown.map((row, index) => (
        <Line
          // biome-ignore lint/suspicious/noArrayIndexKey: a row has no other identity
          key={index}
          line={"collapsed" in row ? null : row[side]}
          change={"isChanged" in row && row.isChanged ? side : undefined}
        />
      ))}
    </div>
  );

  return (
    <div
      className={styles.comparison}
      data-wrap={wrapLines || undefined}
      data-numbers={testAreaLineNumbers || undefined}
    >
      <h3>{t("Input")}</h3>
      <h3>{t("Output")}</h3>
      {drawColumn("input", t("Input changes"))}
      {drawColumn("output", t("Output changes"))}
      {shown.map(
        (row, index) =>
          "collapsed" in row && (
            <button
              key={row.collapsed.outputNumber}
              type="button"
              className={styles.collapsed}
              style={{ gridRow: index + 2 }}
              onClick={() => setOpened([...opened, row.collapsed])}
            >
              {t("{1} unchanged lines", format(row.collapsed.count))}
            </button>
          ),
      )}
      {limit < rows.length ? (
        // Another element after each step: one that stays in view is not reported again.
        <div key={limit} ref={watchEnd} className={styles.end} style={{ gridRow: limit + 2 }} />
      ) : (
        isCut && (
          <p className={styles.end} style={{ gridRow: rows.length + 2 }}>
            {t("There are more changes than are shown here.")}
          </p>
        )
      )}
    </div>
  );
}

interface LineProps {
  /** Null where the other side has a line more. */
  line: ChangedLine | null;
  /** On which side a change is. */
  change?: "input" | "output";
}

const Line = memo(function Line({ line, change }: LineProps) {
  if (!line) return <p />;
  const { number, marks } = line;
  const textEnd = line.text.search(/[\r\n]*$/);
  // The break that ends the line is shown only if it is what has changed.
  const hasOtherBreak = marks?.some((end) => end > textEnd);
  const text = hasOtherBreak ? line.text : line.text.slice(0, textEnd);
  const Mark = change === "input" ? "del" : "ins";
  const edges = [0, ...(marks ?? []), text.length];
  return (
    <p data-number={number} data-change={change}>
      {edges.slice(1).map((end, index) => {
        const piece = <WhitespaceText minimal text={text.slice(edges[index], end)} />;
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a line never move
        return <Fragment key={index}>{index % 2 ? <Mark>{piece}</Mark> : piece}</Fragment>;
      })}
    </p>
  );
});
