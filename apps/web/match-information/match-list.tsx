import type { RegexFlavor } from "@sievelab/regex-parser";
import { type TextKey, t } from "@sievelab/translations";
import {
  type KeyboardEvent,
  memo,
  useCallback,
  useDeferredValue,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import type { MatchGroup, MatchResult } from "../engines/index.ts";
import { selectSubpatternByNumber, useAppSelector } from "../store/index.ts";
import { MatchColumns } from "./match-columns.tsx";
import { MatchGroupRow } from "./match-group-row.tsx";
import styles from "./match-list.module.css";

/** Matches shown at first; each time the end comes near, as many again are added. */
const FIRST_LIMIT = 25;

/** What the engines count that don't count as the editor does. An emoji or an umlaut tells them apart. */
const positionUnits: Partial<Record<RegexFlavor, TextKey>> = {
  python: "Counted in code points",
  golang: "Counted in bytes (UTF-8)",
  posix_ere: "Counted in bytes (UTF-8)",
  posix_bre: "Counted in bytes (UTF-8)",
};

const steps: Record<string, number | undefined> = { ArrowUp: -1, ArrowDown: 1 };

/** The list is one stop of the Tab key, however long it is; the arrow keys go through its buttons. */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = steps[event.key];
  if (!step) return;
  const buttons = [...event.currentTarget.querySelectorAll("button")].filter((b) => !b.disabled);
  const next = buttons[buttons.findIndex((button) => button.matches(":focus")) + step];
  if (!next) return;
  event.preventDefault();
  next.focus();
}

/** Shows the first matches with their groups, and more of them as one scrolls. */
export const MatchList = memo(function MatchList({ result }: { result: MatchResult }) {
  // A long list is drawn anew between two key presses, not during one.
  const shownResult = useDeferredValue(result);
  const { matchCount } = shownResult;
  const list = useRef<HTMLDivElement>(null);
  const [limit, setLimit] = useState(FIRST_LIMIT);
  const showsNonParticipating = useAppSelector(({ settings }) => settings.nonParticipatingGroups);
  const groupNames = useAppSelector(selectSubpatternByNumber);
  const flavor = useAppSelector(({ regexEditor }) => regexEditor.flavor);

  const growNearEnd = useCallback(() => {
    const { scrollTop, scrollHeight, clientHeight } = list.current!;
    // What does not fill its panel has no way to scroll, and is at its end as well.
    const isNearEnd = scrollTop >= 0.9 * (scrollHeight - clientHeight);
    if (clientHeight > 0 && isNearEnd && limit < matchCount) setLimit(2 * limit);
  }, [limit, matchCount]);

  useLayoutEffect(() => {
    // Calls at once, and again whenever the panel has another size.
    const observer = new ResizeObserver(growNearEnd);
    observer.observe(list.current!);
    return () => observer.disconnect();
  }, [growNearEnd]);

  const unit = t(positionUnits[flavor] ?? "Counted in UTF-16 code units");
  const getName = ({ groupName, groupNum }: MatchGroup) =>
    groupName ?? groupNames[groupNum] ?? groupNum;
  const matches = Array.from({ length: Math.min(limit, matchCount) }, (_, match) =>
    shownResult
      .getMatch(match)
      .filter(({ isParticipating }) => isParticipating || showsNonParticipating),
  );
  return (
    // biome-ignore lint/a11y/useSemanticElements: these are no fields of a form
    <div
      ref={list}
      role="group"
      className={styles.list}
      aria-label={t("Match Information")}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, and its keys lead into it
      tabIndex={0}
      onKeyDown={moveFocus}
      onScroll={growNearEnd}
    >
      <MatchColumns groups={matches.flat()} getName={getName} />
      {matches.flatMap((groups, match) =>
        groups.map((group, index) => (
          <MatchGroupRow
            // biome-ignore lint/suspicious/noArrayIndexKey: a group has no other identity
            key={`${match}.${index}`}
            group={group}
            name={getName(group)}
            unit={unit}
          />
        )),
      )}
    </div>
  );
});
