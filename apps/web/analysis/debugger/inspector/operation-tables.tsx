/*
 * Lists the facts of a block and the contents of its capture groups as two tables of one shape.
 * Both look up the event that the block names as its snapshot, so mark and captures show the state
 * at that event and not at the end of the trace. Positions and event numbers are stored from 0
 * with an exclusive end; only event numbers are shifted for display.
 */
import { t } from "@sievelab/translations";
import type { ReactNode } from "react";
import { getTraceEvent, getTracePath } from "../../../engines/index.ts";
import { GroupContent } from "../../../match-information/index.ts";
import { useNumberFormat } from "../../../page/index.ts";
import { useDebugger } from "../debugger-context.ts";
import type { TraceBlock } from "../trace/trace-block.ts";
import { getGroupStyle } from "./group-style.ts";
import styles from "./inspector.module.css";

/**
 * One row; the heading may be an element, such as a group name set as code.
 */
interface Fact {
  heading: ReactNode;
  value: ReactNode;
}

function FactTable({ label, facts }: { label: string; facts: Fact[] }) {
  return (
    <table className={styles.facts} aria-label={label}>
      <tbody>
        {facts.map(({ heading, value }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the rows never move
          <tr key={index}>
            <th scope="row">{heading}</th>
            <td>{value}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}

export function OperationDetailsTable({ block }: { block: TraceBlock }) {
  const { trace } = useDebugger();
  const formatNumber = useNumberFormat();
  const { start, end, inputStart, inputEnd, assertionStart } = block;
  const { mark } = getTraceEvent(trace, block.snapshotEvent);
  const { attempt } = getTracePath(trace, block.pathId);
  // A block from 4 to 7 has 3 events and is shown below as 5 – 7: the start moves up by one, while
  // the exclusive end already is the number of the last event counted from 1.
  const events = t(end - start === 1 ? "{1} event" : "{1} events", formatNumber(end - start));
  // Facts that don't apply become false and are filtered out before the table is drawn.
  const facts: (Fact | false)[] = [
    { heading: t("Attempt"), value: formatNumber(attempt) },
    assertionStart !== null && {
      heading: t("Next input position"),
      value: formatNumber(assertionStart),
    },
    {
      heading: assertionStart === null ? t("Input position") : t("Assertion position"),
      value: `${formatNumber(inputStart)} → ${formatNumber(inputEnd)}`,
    },
    {
      heading: t("Event range"),
      value: `${formatNumber(start + 1)} – ${formatNumber(end)} (${events})`,
    },
    mark !== null && { heading: t("Mark"), value: <code>{mark}</code> },
  ];
  return (
    <FactTable label={t("Operation details")} facts={facts.filter((fact) => fact !== false)} />
  );
}

/** What each group held after the operation. */
export function CaptureTable({ block }: { block: TraceBlock }) {
  const { request, trace } = useDebugger();
  const { captures } = getTraceEvent(trace, block.snapshotEvent);
  // Null means that nothing was recorded for this event, which differs from an empty list, where
  // no group had captured yet.
  if (!captures) {
    return <p className={styles.hint}>{t("No capture snapshot for this event.")}</p>;
  }
  if (captures.length === 0) return <p className={styles.hint}>{t("No groups captured yet.")}</p>;

  function describeCapture(group: number): ReactNode {
    // Group 2 reads places 2 and 3. A missing place counts as -1, like a group that took no part.
    const [start = -1, end = -1] = captures!.slice(2 * group - 2, 2 * group);
    if (start < 0 || end < 0) return t("Not captured");
    // A group that matched the empty text did capture, so it is told apart from one that did not.
    if (start === end) return t("Empty");
    return (
      <div className={styles.capture} style={getGroupStyle(group)}>
        <GroupContent isParticipating content={request.testString.slice(start, end)} />
      </div>
    );
  }

  // Four positions make two groups. Names are looked up by group number, which starts at 1; a
  // group without a name shows its number.
  const facts = Array.from({ length: captures.length / 2 }, (_, index): Fact => {
    const name = trace.groupNames[index + 1];
    return {
      heading: name ? <code>{name}</code> : index + 1,
      value: describeCapture(index + 1),
    };
  });
  return <FactTable label={t("Captures")} facts={facts} />;
}
