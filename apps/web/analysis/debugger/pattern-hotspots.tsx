/*
 * Shows the pattern with each piece tinted by its share of the work, and marks the source of the
 * selected block in it. The pattern is painted in three parts, before, inside and after the
 * selection, so that a tinted range may be split by the mark. A new selection scrolls its mark
 * into sight.
 */
import { t } from "@sievelab/translations";
import { useEffect, useRef } from "react";
import { MetaList, MetaListItem, SectionHeading, TranslatedText } from "../../ui/index.ts";
import styles from "./debugger.module.css";
import { useDebugger } from "./debugger-context.ts";

const [low, middle, high] = ["green", "orange", "red"].map(
  (name) => `var(--color-secondary-${name})`,
);

/** From green for the least work over orange to red for the most. */
function getHeatColor(heat: number): string {
  // Heat 0.25 is halfway from green to orange at 13.5% opacity, 0.75 halfway from orange to red at
  // 24.5%. At 0.5 both halves give plain orange, so there is no jump.
  const [from, to, share] = heat < 0.5 ? [low, middle, 2 * heat] : [middle, high, 2 * heat - 1];
  const color = `color-mix(in srgb, ${to} ${100 * share}%, ${from})`;
  return `color-mix(in srgb, ${color} ${8 + 22 * heat}%, transparent)`;
}

/** The pattern, painted by how much of the work fell on each piece. */
export function PatternHotspots() {
  const { request, view, selectedBlock } = useDebugger();
  const source = selectedBlock?.source;
  // Without a source both are 0: the first part is empty, no mark is drawn and the last part is
  // the whole pattern.
  const [start, end] = source ? [source.offset, source.offset + source.length] : [0, 0];
  const mark = useRef<HTMLElement>(null);
  useEffect(() => {
    if (end > start) mark.current?.scrollIntoView({ block: "nearest", inline: "nearest" });
  }, [start, end]);

  // Clips each range to the part: one from 2 to 8 with a selection from 4 to 6 appears as 2–4, 4–6
  // and 6–8. Only text within some range is written, so the activity has to cover the whole
  // pattern, with null heat where no tint is wanted.
  const paint = (from: number, to: number) =>
    view.activity
      .filter((range) => range.end > from && range.start < to)
      .map((range) => (
        <span
          key={range.start}
          style={{ background: range.heat === null ? undefined : getHeatColor(range.heat) }}
        >
          {request.regex.slice(Math.max(from, range.start), Math.min(to, range.end))}
        </span>
      ));
  return (
    <section className={styles.hotspots} aria-label={t("Pattern hotspots")}>
      <SectionHeading text={t("Pattern")}>
        <MetaList variant="boxed">
          <MetaListItem>
            <TranslatedText
              text="Hotspots: {1} {2} {3}"
              ph1={<span style={{ color: low }}>{t("Low")}</span>}
              ph2={<span style={{ color: middle }}>→</span>}
              ph3={<span style={{ color: high }}>{t("High")}</span>}
            />
          </MetaListItem>
        </MetaList>
      </SectionHeading>
      <code className={styles.pattern}>
        {paint(0, start)}
        {end > start && <mark ref={mark}>{paint(start, end)}</mark>}
        {paint(end, request.regex.length)}
      </code>
    </section>
  );
}
