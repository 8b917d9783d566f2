/*
 * Renders the card for one match group: a header that places it among the matches, then its
 * content. The position appears only when both ends are known, and a zero start still counts as
 * known. Long content is cut, and empty content gets words of its own, as it would otherwise leave
 * the card blank.
 */
import { t } from "@sievelab/translations";
import { memo } from "react";
import type { MatchGroup } from "../../../engines/index.ts";
import { useNumberFormat } from "../../../page/index.ts";
import { TooltipCard, WhitespaceText } from "../../../ui/index.ts";
import styles from "./match-group-tooltip.module.css";

/** Characters of a group that a tooltip shows. */
const SHOWN_LENGTH = 100;

interface MatchGroupTooltipProps {
  group: MatchGroup;
  /** A number for a group that has no name. */
  groupName: string | number | null;
}

/** Says which group of which match stands under the pointer, and what it holds. */
export const MatchGroupTooltip = memo(function MatchGroupTooltip({
  group: { match, groupNum, captureNum = -1, start, end, content },
  groupName,
}: MatchGroupTooltipProps) {
  const format = useNumberFormat();
  // A name wins over the number. Only a number goes through the number format; a name is shown as
  // it is.
  const label = groupName ?? groupNum;
  // Captures count from zero but are shown from one: group 2 with captureNum 0 reads "2.1". A
  // group without a capture number falls to -1 and gets no suffix.
  const capture = captureNum < 0 ? "" : `.${captureNum + 1}`;
  return (
    <TooltipCard
      header={
        <>
          {t("Match {1}", format(match + 1))} ·{" "}
          {t("Group {1}", (typeof label === "number" ? format(label) : label) + capture)}
          {start !== null && end !== null && (
            <>
              {" · "}
              <span className={styles.position}>
                {t("Position")} {format(start)}–{format(end)}
              </span>
            </>
          )}
        </>
      }
    >
      {content === "" ? (
        <em>{t("empty string")}</em>
      ) : (
        <WhitespaceText className={styles.content} text={shorten(content)} />
      )}
    </TooltipCard>
  );
});

function shorten(content: string): string {
  // Exactly 100 characters stay whole; 101 become the first 100 and an ellipsis.
  return content.length > SHOWN_LENGTH ? `${content.slice(0, SHOWN_LENGTH)}…` : content;
}
