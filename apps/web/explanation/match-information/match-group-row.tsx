/*
 * Draws one row for a group of a match: a button with its label, its range and its content. A
 * click sends the group out as an app event and changes nothing in the row itself. Only the
 * folding of a long content is state kept here.
 */
import { t } from "@sievelab/translations";
import { memo, useState } from "react";
import type { MatchGroup } from "../../engines/index.ts";
import { appEvents, useNumberFormat } from "../../state/index.ts";
import { BaseButton, joinClasses, WhitespaceText } from "../../ui/index.ts";
import styles from "./match-list.module.css";

/** Line feeds from which on a content is folded. */
const FOLDED_LINE_FEEDS = 5;

interface MatchGroupRowProps {
  group: MatchGroup;
  /** A number for a group without a name. */
  name: string | number;
}

/** One group of a match: where it stands, and what it holds. */
export const MatchGroupRow = memo(function MatchGroupRow({ group, name }: MatchGroupRowProps) {
  const { isParticipating, groupNum, start, end } = group;
  const format = useNumberFormat();
  // Compared with null because 0 is a valid start. Without a range the button is disabled and
  // "n/a" takes the place of the offsets.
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
        onClick={() => appEvents.emit("matchGroup:click", group)}
      >
        {getLabel(group, name, format)}
      </BaseButton>
      <span className={styles.range}>
        {hasRange ? `${format(start)}–${format(end)}` : t("n/a")}
      </span>
      <GroupContent group={group} />
    </div>
  );
});

/** The class under which the text shows the group; every second match has other shades. */
function getColorClass({ groupNum, match }: MatchGroup): string {
  // Group 0, the whole match, has colour 0 to itself; the others go round through 1 to 6, so group
  // 6 gets 6, group 7 gets 1 and group 8 gets 2.
  const color = groupNum === 0 ? 0 : ((groupNum - 1) % 6) + 1;
  return `group-${color}${match % 2 ? "-alt" : ""}`;
}

function getLabel(
  { groupNum, match, mark, captureNum = -1 }: MatchGroup,
  name: string | number,
  format: (value: number) => string,
): string {
  // `match` counts from 0 and is shown from 1.
  if (groupNum === 0) {
    return mark ? t("Match {1} ({2})", format(match + 1), mark) : t("Match {1}", format(match + 1));
  }
  // Only numbers go through the format; a group's name is shown as it is.
  const shownName = typeof name === "number" ? format(name) : name;
  // A missing `captureNum` becomes -1 and gives "Group 2"; a first capture, 0, gives "Group 2.1".
  return captureNum === -1
    ? t("Group {1}", shownName)
    : t("Group {1}.{2}", shownName, format(captureNum + 1));
}

function GroupContent({ group: { isParticipating, content } }: Pick<MatchGroupRowProps, "group">) {
  const [isExpanded, setIsExpanded] = useState(false);
  // Asked before the empty text, since a group that took part may still have matched nothing.
  if (!isParticipating) return <span>{t("group did not participate in match")}</span>;
  if (content === "") return <em>{t("empty string")}</em>;
  const text = <WhitespaceText text={content} minimal />;
  const className = styles.content;
  // The limit of 6 pieces ends the split early on a long text. Four line feeds give 5 pieces and
  // stay plain; five give 6 and make the content a button.
  return content.split("\n", FOLDED_LINE_FEEDS + 1).length <= FOLDED_LINE_FEEDS ? (
    <code className={className}>{text}</code>
  ) : (
    <BaseButton
      className={className}
      aria-expanded={isExpanded}
      onClick={() => setIsExpanded(!isExpanded)}
    >
      {text}
    </BaseButton>
  );
}
