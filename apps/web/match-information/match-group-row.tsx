import { t } from "@sievelab/translations";
import { type ClipboardEvent, memo, useState } from "react";
import type { MatchGroup } from "../engines/index.ts";
import { appEvents, useNumberFormat } from "../page/index.ts";
import { BaseButton, joinClasses, WhitespaceText } from "../ui/index.ts";
import { getGroupLabel } from "./group-label.ts";
import { getMatchColorNumber } from "./match-color-number.ts";
import styles from "./match-list.module.css";

/** Line feeds from which on a content is folded. */
const FOLDED_LINE_FEEDS = 5;
/** Characters of a line beyond which no panel reaches. */
const LINE_LENGTH = 500;

interface MatchGroupRowProps {
  group: MatchGroup;
  /** A number for a group without a name. */
  name: string | number;
}

/** One group of a match: where it stands, and what it holds. */
export const MatchGroupRow = memo(function MatchGroupRow({ group, name }: MatchGroupRowProps) {
  const { isParticipating, groupNum, start, end } = group;
  const format = useNumberFormat();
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
        onClick={() => appEvents.emit("matchGroup:click", group)}
      >
        {getGroupLabel(group, name, format)}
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
  return `group-${getMatchColorNumber(groupNum)}${match % 2 ? "-alt" : ""}`;
}

function GroupContent({ group: { isParticipating, content } }: Pick<MatchGroupRowProps, "group">) {
  const [isExpanded, setIsExpanded] = useState(false);
  if (!isParticipating) {
    return <span className={styles.hint}>{t("group did not participate in match")}</span>;
  }
  if (content === "") return <em className={styles.hint}>{t("empty string")}</em>;
  const lines = content.split("\n", FOLDED_LINE_FEEDS + 1);
  // A match may be as long as the text, and the browser would lay out all of it.
  const visible = lines.map((line) => line.slice(0, LINE_LENGTH)).join("\n");
  const text = <WhitespaceText text={isExpanded ? content : visible} minimal />;
  const className = styles.content;
  const handleCopy = (event: ClipboardEvent) => {
    // Who selects all that is shown means all of the content.
    if (isExpanded || String(getSelection()).trim() !== visible.trim()) return;
    event.preventDefault();
    event.clipboardData.setData("text/plain", content);
  };
  return lines.length <= FOLDED_LINE_FEEDS ? (
    <code className={className} onCopy={handleCopy}>
      {text}
    </code>
  ) : (
    <BaseButton
      className={className}
      aria-expanded={isExpanded}
      tabIndex={-1}
      onClick={() => setIsExpanded(!isExpanded)}
    >
      {text}
    </BaseButton>
  );
}
