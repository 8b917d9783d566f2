/*
 * Renders a badge whose tooltip tells the size of a pattern, the number of its capture groups and
 * their names. The badge works from a parse summary that is handed in; the variant for the regex
 * editor takes that summary from the store.
 */
import { t } from "@sievelab/translations";
import { Info } from "lucide-react";
import { useMemo } from "react";
import {
  type RegexParseSummary,
  selectRegexParseSummary,
  useAppSelector,
} from "../../store/index.ts";
import { joinClasses, MetaListItem, Tooltip, TranslatedText } from "../../ui/index.ts";
import styles from "./regex-info-badge.module.css";

/** Tells the size and the groups of a pattern that has no errors. */
export function RegexInfoBadge({ parserResult }: { parserResult: RegexParseSummary | null }) {
  const regex = parserResult?.regex ?? "";
  // Counts bytes in UTF-8, not characters: "é" makes 2. The hook has to stay above the early
  // return, since React needs the same hooks in each render.
  const size = useMemo(() => new TextEncoder().encode(regex).length, [regex]);
  if (!parserResult || regex === "" || parserResult.patternError) return null;

  const { captureGroupCount, subpatternNames } = parserResult;
  const hasNames = subpatternNames.length > 0;
  const text = (
    <TranslatedText
      text={
        hasNames
          ? "Pattern is {1} with {2} capture group(s), with the following named capture group(s): {3}"
          : "Pattern is {1} with {2} capture group(s)"
      }
      ph1={
        <TranslatedText
          text={size === 1 ? "{1} byte" : "{1} bytes"}
          ph1={<strong>{size}</strong>}
        />
      }
      ph2={<strong>{captureGroupCount}</strong>}
      ph3={hasNames && <GroupNames summary={parserResult} />}
    />
  );
  return (
    <Tooltip multiline text={text}>
      <MetaListItem
        role="img"
        tabIndex={0}
        aria-label={t("Information about current regular expression")}
      >
        <Info />
      </MetaListItem>
    </Tooltip>
  );
}

/** The names in the colours of their groups' matches. */
function GroupNames({ summary }: { summary: RegexParseSummary }) {
  const { subpatternNames, subpatternByName, definedSubpatterns } = summary;
  return (
    <span className={styles.names}>
      {subpatternNames.map((name) => {
        // A name without a number becomes 0, which no group has, and so stays without a colour.
        const number = subpatternByName[name] ?? 0;
        // A group that is only defined never matches by itself.
        const isColored = number > 0 && !definedSubpatterns.includes(number);
        // Six colours take turns: group 6 has the sixth, and group 7 begins again with ((7 - 1) %
        // 6) + 1 = 1.
        const color = isColored && styles[`group-${((number - 1) % 6) + 1}`];
        return (
          <code key={name} className={joinClasses(styles.name, color)}>
            {name}
          </code>
        );
      })}
    </span>
  );
}

/** Tells about the pattern of the regex editor. */
export function CurrentRegexInfoBadge() {
  return <RegexInfoBadge parserResult={useAppSelector(selectRegexParseSummary)} />;
}
