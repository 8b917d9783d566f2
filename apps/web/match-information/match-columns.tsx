import { t } from "@sievelab/translations";
import { useLayoutEffect, useRef } from "react";
import type { MatchGroup } from "../engines/index.ts";
import { useNumberFormat } from "../page/index.ts";
import { getGroupLabel } from "./group-label.ts";
import styles from "./match-list.module.css";

/** In pixels. With less room beside the ranges, a match becomes the heading of its groups. */
const LEAST_CONTENT_WIDTH = 120;

interface MatchColumnsProps {
  groups: readonly MatchGroup[];
  getName: (group: MatchGroup) => string | number;
}

/**
 * Makes the columns of the list around it as wide as their widest cells. If the rows found that out
 * among themselves, each change would have all of them laid out, however few are in sight.
 */
export function MatchColumns({ groups, getName }: MatchColumnsProps) {
  const ruler = useRef<HTMLDivElement>(null);
  const format = useNumberFormat();
  const { labelled, longestEnd } = findWidest(groups);

  useLayoutEffect(() => {
    const [labels, range] = ruler.current!.children as Iterable<Element>;
    const list = ruler.current!.parentElement!;
    const observer = new ResizeObserver(() => {
      // A text wraps already when a part of a pixel is missing.
      const labelWidth = Math.ceil(labels!.getBoundingClientRect().width);
      const rangeWidth = Math.ceil(range!.getBoundingClientRect().width);
      list.style.setProperty("--label-width", `${labelWidth}px`);
      list.style.setProperty("--range-width", `${rangeWidth}px`);
      const { paddingLeft, paddingRight, columnGap } = getComputedStyle(list);
      const taken = [paddingLeft, paddingRight, columnGap, columnGap].map(Number.parseFloat);
      const contentWidth = taken.reduce((width, part) => width - part, list.clientWidth);
      const isNarrow = contentWidth - labelWidth - rangeWidth < LEAST_CONTENT_WIDTH;
      list.toggleAttribute("data-narrow", isNarrow);
    });
    for (const element of [labels!, range!, list]) observer.observe(element);
    return () => observer.disconnect();
  }, []);

  return (
    <div ref={ruler} className={styles.ruler} aria-hidden>
      <div>
        {labelled.map((group) => (
          <div
            key={`${group.groupNum}.${group.captureNum}.${group.mark}`}
            className={styles.row}
            data-group={group.groupNum}
            data-participating={group.isParticipating || undefined}
          >
            <span
              className={styles.label}
              data-text={t(...getGroupLabel(group, getName(group), format))}
            />
          </div>
        ))}
      </div>
      <span className={styles.range} data-text={`${format(longestEnd)}–${format(longestEnd)}`} />
    </div>
  );
}

/** Labels of one group differ only in the number of its match, and the last one has most digits. */
function findWidest(groups: readonly MatchGroup[]) {
  const labelled = new Map<string, MatchGroup>();
  let longestEnd = 0;
  for (const group of groups) {
    labelled.set(`${group.groupNum}.${group.captureNum}.${group.mark}`, group);
    if (group.end !== null && group.end > longestEnd) longestEnd = group.end;
  }
  return { labelled: [...labelled.values()], longestEnd };
}
