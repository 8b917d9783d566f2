/*
 * Draws one row per flavour with the state of its conversion, the numbers of findings, the results
 * for each test string and the time they took. ComparisonTable decides on the columns and passes
 * each ConverterRow to a memoized FlavorRow, which splits its runs into match and replacement
 * outcomes for RunCounts and TimeCell. Rows may arrive unfinished: what is not known yet appears
 * as a dash, and the row is drawn anew when its data changes. The selection is held by the parent,
 * which hears of it through `onSelect`.
 */
import type { ConversionStatus } from "@sievelab/regex-converter";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { type TextKey, t } from "@sievelab/translations";
import {
  Check,
  CircleAlert,
  CircleDot,
  Equal,
  EqualApproximately,
  EqualNot,
  PencilLine,
  TriangleAlert,
} from "lucide-react";
import { Fragment, memo } from "react";
import { getEngineErrorMessage, getFlavorInfo } from "../../../engines/index.ts";
import { useDurationFormatter, useNumberFormat } from "../../../page/index.ts";
import { type IconComponent, pageIcons, SpinnerIcon, Tooltip } from "../../../ui/index.ts";
import type { ConverterSource } from "../converter-source.ts";
import styles from "./comparison-table.module.css";
import type { ConverterRow, RunOutcome } from "./run-converter-comparison.ts";

interface ComparisonTableProps {
  rows: readonly ConverterRow[];
  source: ConverterSource;
  selectedFlavor: RegexFlavor;
  /** Must be stable. */
  onSelect: (flavor: RegexFlavor) => void;
  /** The element that shows the selected flavour. */
  previewId: string;
}

/** What became of the pattern in every flavour, in figures. */
export function ComparisonTable({ rows, source, selectedFlavor, ...shared }: ComparisonTableProps) {
  // An empty replacement still counts as one; only an undefined one removes the columns. Heading
  // and rows must get the same answer, or their cells no longer line up.
  const hasReplacement = source.replacement !== undefined;
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls sideways in a narrow window
    <section className={styles.region} tabIndex={0} aria-label={t("Flavor comparison")}>
      <table className={styles.table} aria-label={t("Flavor comparison")}>
        <thead>
          <tr>
            <th>{t("Flavor")}</th>
            <th>{t("Conversion")}</th>
            <IconHeading
              icon={CircleAlert}
              label="Errors"
              tooltip="Conversion errors in the pattern or replacement."
            />
            <IconHeading
              icon={TriangleAlert}
              label="Warnings"
              tooltip="Warnings about changes in behavior."
            />
            <IconHeading
              icon={PencilLine}
              label="Changes"
              tooltip="Changes to the pattern, flags, delimiter, or replacement."
            />
            <IconHeading
              icon={pageIcons.match}
              label="Matches"
              tooltip="Matches per enabled test string, in tab order."
            />
            {hasReplacement && (
              <IconHeading
                icon={pageIcons.substitution}
                label="Replacements"
                tooltip="Replacements per enabled test string, in tab order."
              />
            )}
            <th colSpan={hasReplacement ? 2 : 1}>
              <Tooltip text={t("Total execution time across enabled test strings.")}>
                {/* biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip says more */}
                <span tabIndex={0}>{t("Time")}</span>
              </Tooltip>
            </th>
          </tr>
        </thead>
        <tbody>
          {rows.map((row) => (
            <FlavorRow
              key={row.flavor}
              {...shared}
              row={row}
              isSource={row.flavor === source.sourceFlavor}
              isSelected={row.flavor === selectedFlavor}
              hasReplacement={hasReplacement}
            />
          ))}
        </tbody>
      </table>
    </section>
  );
}

interface IconHeadingProps {
  icon: IconComponent;
  label: TextKey;
  tooltip: TextKey;
}

/**
 * The heading shows an icon alone, so its name is given in `aria-label`, and `tabIndex` lets the
 * keyboard reach the tooltip.
 */
function IconHeading({ icon: Icon, label, tooltip }: IconHeadingProps) {
  return (
    <th>
      <Tooltip text={t(tooltip)}>
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip says more */}
        <span role="img" tabIndex={0} aria-label={t(label)}>
          <Icon />
        </span>
      </Tooltip>
    </th>
  );
}

/**
 * A conversion's own states, and three that a row has without regard to them.
 */
type RowStatus = ConversionStatus | "source" | "failed" | "running";

/**
 * The Record type demands an entry for each state, so a new ConversionStatus fails to compile
 * until it has an icon and a label here. The bench waits for the text of `running` to come and go.
 */
const looks: Record<RowStatus, { icon: IconComponent; label: TextKey }> = {
  running: { icon: SpinnerIcon, label: "Converting…" },
  source: { icon: CircleDot, label: "Source" },
  failed: { icon: EqualNot, label: "Failed" },
  incompatible: { icon: EqualNot, label: "Incompatible" },
  "best-effort": { icon: EqualApproximately, label: "Approximate" },
  converted: { icon: Check, label: "Converted" },
  compatible: { icon: Equal, label: "Compatible" },
};

/**
 * The order of the checks matters. A row that is not done is running, even the source's own; a
 * finished source row is called "Source" whatever its conversion says. For the others, a missing
 * conversion after the work is done means that it failed.
 */
function getRowStatus({ status, conversion }: ConverterRow, isSource: boolean): RowStatus {
  if (status !== "done") return "running";
  return isSource ? "source" : (conversion?.status ?? "failed");
}

interface FlavorRowProps extends Pick<ComparisonTableProps, "onSelect" | "previewId"> {
  row: ConverterRow;
  isSource: boolean;
  isSelected: boolean;
  hasReplacement: boolean;
}

/**
 * `memo` spares the rows whose props stay the same when another one advances or is selected. It
 * works only while `onSelect` keeps its identity, as a new function would draw all rows again.
 */
const FlavorRow = memo(function FlavorRow({
  row,
  isSource,
  isSelected,
  hasReplacement,
  onSelect,
  previewId,
}: FlavorRowProps) {
  const format = useNumberFormat();
  const { flavor, conversion, runs } = row;
  const status = getRowStatus(row, isSource);
  const { icon: Icon, label } = looks[status];
  const matches = runs.map(({ match }) => match);
  // Runs without a replacement outcome drop out here, so this list can be shorter than `matches`.
  const replacements = runs.flatMap(({ replacement }) => replacement ?? []);
  // The first item of each pair is both the key of a list in the conversion and the `data-kind`
  // for the style sheet.
  const counts = [
    ["errors", t("Errors")],
    ["warnings", t("Warnings")],
    ["changes", t("Changes")],
  ] as const;
  return (
    // A press on the button in it arrives here too.
    <tr data-selected={isSelected || undefined} onClick={() => onSelect(flavor)}>
      <td>
        <button
          type="button"
          className={styles.flavor}
          aria-pressed={isSelected}
          aria-controls={previewId}
        >
          {getFlavorInfo(flavor).label}
        </button>
      </td>
      <td className={styles.status} data-status={status}>
        <Icon aria-hidden />
        {t(label)}
      </td>
      {counts.map(([kind, title]) => {
        // Undefined without a conversion, which gives a dash; a conversion with an empty list
        // gives a 0. Both are styled as "nothing".
        const count = conversion?.[kind].length;
        return (
          <td key={kind} title={title} data-kind={count ? kind : "nothing"}>
            {count === undefined ? "—" : format(count)}
          </td>
        );
      })}
      <td>
        <RunCounts outcomes={matches} />
      </td>
      {hasReplacement && (
        <td>
          <RunCounts outcomes={replacements} />
        </td>
      )}
      <TimeCell title={t("Match time")} outcomes={matches} />
      {hasReplacement && <TimeCell title={t("Substitution time")} outcomes={replacements} />}
    </tr>
  );
});

/** As many results as one can compare by sight. */
const SHOWN_RESULTS = 20;

/** What was found in each test string. */
function RunCounts({ outcomes }: { outcomes: readonly RunOutcome<unknown>[] }) {
  // Outcomes of 3 matches, an error and 0 matches read "3 / — / 0". Of 25 outcomes the first 20
  // are shown, followed by an ellipsis.
  const format = useNumberFormat();
  if (outcomes.length === 0) {
    return (
      <span role="img" data-kind="nothing" aria-label={t("No results")}>
        —
      </span>
    );
  }
  return (
    <>
      {outcomes.slice(0, SHOWN_RESULTS).map((outcome, index) => {
        // Null marks whatever has no figure: an error, a run that was blocked or one still under
        // way. A count of zero becomes text and is therefore not null, so it keeps the normal
        // style below.
        const count = outcome.status === "success" ? format(outcome.count) : null;
        // The dash alone does not tell why a figure is absent, so the label gives the reason in
        // its place. Numbers start at 1, in the order of the outcomes.
        const label = t("Result {1}: {2}", index + 1, count ?? describeOutcome(outcome));
        const kind = outcome.status === "error" ? "errors" : count === null ? "nothing" : undefined;
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the test strings of a comparison never move
          <Fragment key={index}>
            {index > 0 && " / "}
            <span role="img" aria-label={label} title={label} data-kind={kind}>
              {count ?? "—"}
            </span>
          </Fragment>
        );
      })}
      {outcomes.length > SHOWN_RESULTS && " …"}
    </>
  );
}

/**
 * Called only for outcomes without a count, so what is neither an error nor blocked must still be
 * in progress.
 */
function describeOutcome(outcome: RunOutcome<unknown>): string {
  if (outcome.status === "error") return getEngineErrorMessage(outcome.error);
  return outcome.status === "blocked" ? t("Not run") : t("In progress");
}

function TimeCell({
  title,
  outcomes,
}: {
  title: string;
  outcomes: readonly RunOutcome<{ time: number }>[];
}) {
  const formatDuration = useDurationFormatter();
  // Only successful runs have a time. While others are under way, the cell shows the sum so far,
  // and a failed run adds nothing to it.
  const times = outcomes.flatMap((outcome) =>
    outcome.status === "success" ? outcome.data.time : [],
  );
  // `reduce` has no initial value and would throw on an empty list, so the length is checked
  // first. Times of 2 and 3 are formatted as 5.
  return (
    <td title={title} data-kind={times.length === 0 ? "nothing" : undefined}>
      {times.length === 0 ? "—" : formatDuration(times.reduce((sum, time) => sum + time))}
    </td>
  );
}
