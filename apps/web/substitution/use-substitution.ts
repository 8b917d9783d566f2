import type { ParseResult } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import type { EngineErrorValue } from "@sievelab/worker-client";
import { useCallback, useEffect, useState } from "react";
import type { TestStringRun } from "../editor/matches/index.ts";
import {
  createSubstRunner,
  EngineErrorCode,
  getEngineErrorMessage,
  getRunError,
  type SubstWorkerResult,
} from "../engines/index.ts";
import {
  createPageValue,
  reportEngineFailure,
  useDebounced,
  usePageValue,
  whenFound,
} from "../page/index.ts";
import {
  getFlushedState,
  isSameRegex,
  type RootState,
  selectSelectedTestString,
  useAppSelector,
  useAppStore,
} from "../store/index.ts";
import { NoResultError } from "../ui/index.ts";

/** How a substitution stands. */
export type SubstitutionState =
  | { status: "idle" }
  | { status: "running" }
  | { status: "error"; error: EngineErrorValue }
  | ({ status: "success" } & Omit<SubstWorkerResult, "result">);

/** How long after the last change the outcome is told, in milliseconds. The text changes at once. */
const SETTLING_TIME = 500;

/** Errors that come from the pattern or the machine; others are worth a line in the log. */
const knownErrors = new Set<EngineErrorValue>([
  EngineErrorCode.FAILED_TO_INITIALIZE_ENGINE,
  EngineErrorCode.PCRE2_ERROR_MATCHLIMIT,
  EngineErrorCode.PCRE2_ERROR_RECURSELOOP,
  EngineErrorCode.PATTERN_ERROR,
  EngineErrorCode.TIMEOUT_ERROR,
  EngineErrorCode.JAVA_STACK_ERROR,
]);

/** Always the same, so that a panel that says so already is not drawn again. */
const running: SubstitutionState = { status: "running" };

interface SubstitutionOptions {
  run: TestStringRun;
  /** The parse of the replacement against the present pattern; null until there is one. */
  replacement: ParseResult | null;
  extractionMode: boolean;
}

/** What the fields made of the text as they stood. */
interface Outcome {
  run: TestStringRun;
  /** Null where nothing depended on it. */
  replacement: string | null;
  text: string;
  /** Why the text is the untouched one; null for a result. */
  obstacle: string | null;
}

/** Whether the fields, the text among them, still stand as they did. */
function isPresent(
  { run, replacement }: Outcome,
  state: RootState,
  extractionMode: boolean,
): boolean {
  const { regexEditor } = state;
  const { key, value } = selectSelectedTestString(state);
  const written = extractionMode ? regexEditor.extractionString : regexEditor.substString;
  return (
    key === run.testStringKey &&
    (value ?? "") === run.text &&
    isSameRegex(regexEditor, run.regexData) &&
    (replacement === null || replacement === written)
  );
}

/**
 * Replaces what the pattern finds in the selected test string, again after every change. Whoever takes
 * the result along asks here whether there is one.
 */
export function useSubstitution({ run, replacement, extractionMode }: SubstitutionOptions): {
  state: SubstitutionState;
  /** The result; meanwhile the last one, or the untouched text where nothing can be replaced. */
  text: string;
  /** Says why the text is not what the fields make now; null if it is. */
  findObstacle: () => string | null;
  /** Gives what the fields make now, as soon as it is there; a `NoResultError` says why there is none. */
  takeResult: () => Promise<string>;
} {
  const store = useAppStore();
  const [state, setState] = useState<SubstitutionState>({ status: "idle" });
  const [outcome] = useState(() => createPageValue<Outcome | null>(null));
  const last = usePageValue(outcome);
  const [leaving] = useState(() => new AbortController());
  const [runner] = useState(createSubstRunner);
  const maxExecutionTime = useAppSelector(({ settings }) => settings.maxExecutionTime);
  const settle = useDebounced(
    (outcome: SubstitutionState) => {
      if (outcome.status === "error" && !knownErrors.has(outcome.error)) {
        console.error("Subst error reported by engine:", outcome.error);
        reportEngineFailure("subst", outcome.error);
      }
      setState(outcome);
    },
    SETTLING_TIME,
    "cancel",
  );

  useEffect(
    () => () => {
      leaving.abort();
      runner.dispose();
    },
    [runner, leaving],
  );

  useEffect(() => {
    const { text, regexData, match } = run;
    const fail = (
      error: EngineErrorValue,
      replacement: string | null = null,
      obstacle = getEngineErrorMessage(error),
    ) => {
      outcome.set({ run, replacement, text, obstacle });
      settle({ status: "error", error });
    };

    const overtaking = new AbortController();
    async function substitute(replacement: ParseResult) {
      const { regex, flags, delimiter, flavor } = regexData;
      const done = await runner.runSubst(
        { regex, flags, delimiter, testString: text, substString: replacement.source },
        {
          signal: overtaking.signal,
          timeoutMs: maxExecutionTime,
          workerOptions: { flavor, extractionMode },
        },
      );
      if (overtaking.signal.aborted || done.status === "aborted") return;
      const { source } = replacement;
      if (done.status !== "success") return fail(getRunError(done), source);
      const { result, ...facts } = done.data;
      outcome.set({ run, replacement: source, text: result, obstacle: null });
      settle({ status: "success", ...facts });
    }

    function update() {
      if (match.status === "idle") {
        const obstacle = regexData.regex === "" ? t("Missing regular expression") : t("Disabled");
        outcome.set({ run, replacement: null, text, obstacle });
        setState({ status: "idle" });
      } else if (match.error !== null) {
        fail(match.error);
      } else if (replacement?.patternError) {
        fail(EngineErrorCode.PATTERN_ERROR, replacement.source, t("Error in substitution"));
      } else {
        // The last result stays in view until there is another one.
        setState(running);
        // A pattern that never comes to its end is given up by the search for matches already.
        if (match.result && replacement) void substitute(replacement);
      }
    }

    // In a task of its own: React gives up a page that each key press leaves with more to draw.
    const timer = setTimeout(update);
    return () => {
      clearTimeout(timer);
      overtaking.abort();
      settle.cancel();
    };
  }, [run, replacement, extractionMode, maxExecutionTime, runner, settle, outcome]);

  const findPresent = useCallback((): Outcome | null => {
    const found = outcome.get();
    return found && isPresent(found, getFlushedState(store), extractionMode) ? found : null;
  }, [outcome, store, extractionMode]);

  return {
    state,
    // What was made of another test string is not shown for this one.
    text: last?.run.testStringKey === run.testStringKey ? last.text : run.text,
    findObstacle() {
      const present = findPresent();
      return present ? present.obstacle : t("Processing...");
    },
    async takeResult() {
      const { text, obstacle } = await whenFound(findPresent, outcome.subscribe, leaving.signal);
      if (obstacle !== null) throw new NoResultError(obstacle);
      return text;
    },
  };
}
