import type { ParseResult } from "@sievelab/regex-parser";
import type { EngineErrorValue } from "@sievelab/worker-client";
import { useEffect, useState } from "react";
import type { TestStringRun } from "../editor/matches/index.ts";
import {
  createSubstRunner,
  EngineErrorCode,
  getRunError,
  type SubstWorkerResult,
} from "../engines/index.ts";
import { reportEngineFailure, useDebounced } from "../page/index.ts";
import { useAppSelector } from "../store/index.ts";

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

interface Output {
  run: TestStringRun;
  /** Null for the untouched text. */
  replacement: ParseResult | null;
  text: string;
}

/** Replaces what the pattern finds in the selected test string, again after every change. */
export function useSubstitution({ run, replacement, extractionMode }: SubstitutionOptions): {
  state: SubstitutionState;
  /** What the pattern and the replacement make of the text, as all three stand now; else null. */
  output: string | null;
  /** Meanwhile the last output, or the untouched text where nothing can be replaced. */
  standIn: string;
} {
  const [state, setState] = useState<SubstitutionState>({ status: "idle" });
  const [last, setLast] = useState<Output>({ run, replacement: null, text: run.text });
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

  useEffect(() => () => runner.dispose(), [runner]);

  useEffect(() => {
    const { text, regexData, match } = run;
    const showText = () => setLast({ run, replacement: null, text });
    const fail = (error: EngineErrorValue) => {
      showText();
      settle({ status: "error", error });
    };

    const overtaking = new AbortController();
    async function substitute(replacement: ParseResult) {
      const { regex, flags, delimiter, flavor } = regexData;
      const outcome = await runner.runSubst(
        { regex, flags, delimiter, testString: text, substString: replacement.source },
        {
          signal: overtaking.signal,
          timeoutMs: maxExecutionTime,
          workerOptions: { flavor, extractionMode },
        },
      );
      if (overtaking.signal.aborted || outcome.status === "aborted") return;
      if (outcome.status !== "success") return fail(getRunError(outcome));
      const { result, ...facts } = outcome.data;
      setLast({ run, replacement, text: result });
      settle({ status: "success", ...facts });
    }

    function update() {
      if (match.status === "idle") {
        showText();
        setState({ status: "idle" });
      } else if (match.error !== null) {
        fail(match.error);
      } else if (replacement?.patternError) {
        fail(EngineErrorCode.PATTERN_ERROR);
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
  }, [run, replacement, extractionMode, maxExecutionTime, runner, settle]);

  const isCurrent = replacement && last.replacement === replacement && last.run === run;
  return {
    state,
    output: isCurrent ? last.text : null,
    // What was made of another test string is not shown for this one.
    standIn: last.run.testStringKey === run.testStringKey ? last.text : run.text,
  };
}
