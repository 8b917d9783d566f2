import type { RegexData } from "@sievelab/schemas";
import type { EngineErrorValue } from "@sievelab/worker-client";
import { EngineErrorCode } from "../../engines/index.ts";
import type { MatchRunState } from "../../page/index.ts";
import { type LayerIO, selectLayerIO } from "../pipeline/pipeline-selectors.ts";
import type { PipelineTextPair } from "../pipeline/pipeline-text-pair.ts";
import { selectSelectedTestString } from "../regex-editor/regex-editor-selectors.ts";
import type { RootState } from "../root-state.ts";
import { type RegexSource, selectRegexSourceData } from "./regex-source.ts";

/** What tools read about the active pattern. */
export interface ActiveRegexDetails extends RegexData {
  /** The text that the pattern runs on; null while it is not known. */
  input: string | null;
  regexError: EngineErrorValue | null;
  /** The present pattern has been parsed. */
  hasParsed: boolean;
  /** The pipeline layer that the pattern belongs to. */
  layerKey: string | null;
  isMatching: boolean;
  matchCount: number;
}

/** Puts the details together from the store and the page's match run and pipeline texts. */
export function getActiveRegexDetails(
  state: RootState,
  source: RegexSource | null,
  matchRun: MatchRunState,
  textPair: PipelineTextPair,
): ActiveRegexDetails | null {
  const data = selectRegexSourceData(state, source);
  if (!source || !data) return null;
  if (source.kind === "quiz") return { ...data, ...answerDetails };
  return source.kind === "regex-editor"
    ? { ...data, ...getEditorDetails(state, matchRun) }
    : { ...data, ...getLayerDetails(state, source.layerKey, textPair) };
}

type RunDetails = Omit<ActiveRegexDetails, keyof RegexData>;

/** The quiz runs an answer on the backend only, over texts of its own. */
const answerDetails: RunDetails = {
  input: null,
  regexError: null,
  hasParsed: true,
  layerKey: null,
  isMatching: false,
  matchCount: 0,
};

function getEditorDetails(state: RootState, matchRun: MatchRunState): RunDetails {
  const { result, hasParsed } = state.regexEditor.parserState;
  return {
    input: selectSelectedTestString(state).value ?? "",
    regexError: result?.patternError ? EngineErrorCode.PATTERN_ERROR : matchRun.error,
    hasParsed,
    layerKey: null,
    isMatching: matchRun.status === "running",
    matchCount: matchRun.result?.matchCount ?? 0,
  };
}

function getLayerDetails(
  state: RootState,
  layerKey: string,
  textPair: PipelineTextPair,
): RunDetails {
  const io = selectLayerIO(state, layerKey);
  const validation = state.textPipeline.validation[layerKey];
  return {
    input: io && getLayerInput(io, state.textPipeline.initialInput, textPair),
    regexError: validation?.hasRegexError ? EngineErrorCode.PATTERN_ERROR : null,
    hasParsed: validation?.hasParsed ?? false,
    layerKey,
    isMatching: io?.result.status === "running",
    matchCount: 0,
  };
}

function getLayerInput(io: LayerIO, initialInput: string, textPair: PipelineTextPair) {
  if (!io.previousLayer) return initialInput;
  return io.isInputCurrent && io.inputKey === textPair.inputKey ? textPair.input : null;
}
