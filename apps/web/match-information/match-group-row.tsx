import { t } from "@sievelab/translations";
import { memo, useId } from "react";
import type { MatchGroup } from "../engines/index.ts";
import { appEvents, useNumberFormat } from "../page/index.ts";
import { BaseButton, joinClasses, TranslatedText } from "../ui/index.ts";
import { GroupContent } from "./group-content.tsx";
import { getGroupLabel } from "./group-label.ts";
import { getMatchColorNumber } from "./match-color-number.ts";
import styles from "./match-list.module.css";

interface MatchGroupRowProps {
  group: MatchGroup;
  /** A number for a group without a name. */
  name: string | number;
  /** Says what the range counts. */
  unit: string;
}

/** One group of a match: where it stands, and what it holds. */
export const MatchGroupRow = memo(function MatchGroupRow({
  group,
  name,
  unit,
}: MatchGroupRowProps) {
  const { isParticipating, groupNum, start, end } = group;
  const format = useNumberFormat();
  const [text, first, second] = getGroupLabel(group, name, format);
  const id = useId();
  const hasRange = isParticipating && start !== null && end !== null;
  return (
    <div
      className={styles.row}
      data-group={groupNum}
      data-participating={isParticipating || undefined}
    >
      <BaseButton
        className={joinClasses(styles.label, getColorClass(group))}
        disabled={!hasRange}
        tabIndex={-1}
        aria-describedby={`${id}-range ${id}-content`}
        onClick={() => appEvents.emit("matchGroup:click", group)}
      >
        <TranslatedText
          text={text}
          ph1={<span className={styles.name}>{first}</span>}
          ph2={second}
        />
      </BaseButton>
      <span id={`${id}-range`} className={styles.range} title={hasRange ? unit : undefined}>
        {hasRange ? `${format(start)}–${format(end)}` : t("n/a")}
      </span>
      <GroupContent {...group} id={`${id}-content`} />
    </div>
  );
});

/** The class under which the text shows the group; every second match has other shades. */
function getColorClass({ groupNum, match }: MatchGroup): string {
  return `group-${getMatchColorNumber(groupNum)}${match % 2 ? "-alt" : ""}`;
}
