/*
 * Turns the state of the current match run into one short text: an empty one without a pattern,
 * the error if there is one, otherwise the count of a successful run.
 */
import { parseRegex } from "@sievelab/regex-parser";
import { EngineErrorCode, getRegexParserOptions } from "../../../engines/index.ts";
import { describeFirstError, getMatchErrorLabel } from "../../../match-information/index.ts";
import { type MatchRunState, useMatchRunState, useNumberFormat } from "../../../page/index.ts";
import { useAppStore } from "../../../store/index.ts";
import { Announcement } from "../../../ui/index.ts";
import { describeMatchCount } from "./match-count.ts";

/** Tells a screen reader what came of the pattern on the selected test string. */
export function MatchAnnouncement() {
  const store = useAppStore();
  const format = useNumberFormat();

  function describe({ status, result, error }: MatchRunState): string {
    // Read from the store when called, so the pattern is the one held at that moment.
    const { regexEditor } = store.getState();
    if (regexEditor.regex === "") return "";
    if (error === EngineErrorCode.PATTERN_ERROR) {
      // The run gives only an error code, so the pattern is parsed again to find tokens that say
      // what is wrong.
      const { tokens } = parseRegex(regexEditor.regex, getRegexParserOptions(regexEditor));
      return `${getMatchErrorLabel(error)}: ${describeFirstError(tokens)}`;
    }
    if (error !== null) return getMatchErrorLabel(error);
    return status === "success" && result ? describeMatchCount(result.matchCount, format) : "";
  }

  return <Announcement value={useMatchRunState()} describe={describe} />;
}
