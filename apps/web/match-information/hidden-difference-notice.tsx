/*
 * Looks for a hidden difference whenever a new match result arrives, and offers to remove what it
 * found. The search works on the state at that moment, and its finding is stored together with the
 * result it was made for. It is shown only as long as that result is the current one.
 */
import { t } from "@sievelab/translations";
import { useEffect, useState } from "react";
import type { MatchResult } from "../engines/index.ts";
import {
  getFlushedState,
  selectSelectedTestString,
  useActiveRegexEditor,
  useAppSelector,
  useAppStore,
} from "../store/index.ts";
import { Button } from "../ui/index.ts";
import { findHiddenDifference, type HiddenDifference } from "./hidden-difference.ts";

/** Says what one cannot see that keeps the pattern from matching, if it is that, and takes it away. */
export function HiddenDifferenceNotice({ result }: { result: MatchResult | null }) {
  const store = useAppStore();
  const { canEditInput, update } = useActiveRegexEditor();
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);
  const [found, setFound] = useState<{ over: MatchResult | null; difference: HiddenDifference }>();

  useEffect(() => {
    const trial = new AbortController();
    const { regexEditor, settings } = getFlushedState(store);
    const testString = selectSelectedTestString(store.getState()).value ?? "";
    const input = { ...regexEditor, testString };
    void findHiddenDifference(input, settings.maxExecutionTime, trial.signal).then((difference) => {
      if (difference && !trial.signal.aborted) setFound({ over: result, difference });
    });
    // A new result or unmounting ends the search, and the check of `aborted` drops an answer that
    // still arrives.
    return () => trial.abort();
  }, [store, result]);

  // Before the first finding the left side is undefined, which differs from null too, so `found`
  // is surely set below.
  if (found?.over !== result) return null;
  const { description, remove } = found.difference;
  const apply = () => {
    // Read anew, because the texts may have changed since the search.
    const state = getFlushedState(store);
    const { regex } = state.regexEditor;
    const testString = selectSelectedTestString(state).value ?? "";
    const changed = remove({ regex, testString });
    update({
      regex: changed.regex === regex ? undefined : changed.regex,
      input: changed.testString === testString ? undefined : { value: changed.testString },
    });
  };
  return (
    <p role="status">
      {t(description)}{" "}
      {canEditInput && !isEmbedded && <Button variant="text" text={t("Apply")} onClick={apply} />}
    </p>
  );
}
