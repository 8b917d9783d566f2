import type { RegexData } from "@sievelab/schemas";
import { useCallback, useMemo } from "react";
import { shallowEqual } from "react-redux";
import { appEvents, parseIntegerParam, useDebounced, useMatchRunState } from "../../page/index.ts";
import { usePipelineTextPair } from "../pipeline/pipeline-text-pair.ts";
import type { AppStore, RootState } from "../root-state.ts";
import { useRouteMatchWithHandle } from "../routes/route-handles.ts";
import { useAppDispatch, useAppSelector, useAppStore } from "../store-hooks.ts";
import { type ActiveRegexDetails, getActiveRegexDetails } from "./active-regex-details.ts";
import {
  type RegexSource,
  selectedRegexTokenChanged,
  selectRegexSource,
  selectRegexSourceData,
  type TokenId,
} from "./regex-source.ts";
import {
  createPendingEdit,
  type RegexSourceEdit,
  writeRegexSourceEdit,
} from "./regex-source-edit.ts";

/** How long typing may pause before it is written, in milliseconds. */
const WRITE_DELAY = 500;

/** Has all that was typed written into the store, and gives its state then. */
export function getFlushedState(store: Pick<AppStore, "getState">): RootState {
  appEvents.emit("flush:state");
  return store.getState();
}

/** Which pattern the present route edits. The same record as long as it is the same source. */
export function useActiveRegexSource(): RegexSource | null {
  const match = useRouteMatchWithHandle("editorRegexSource");
  const kind = match?.handle?.editorRegexSource ?? null;
  const taskNumber = parseIntegerParam(match?.params.taskId, { fallback: 0 });
  return useAppSelector((state) => selectRegexSource(state, kind, taskNumber), shallowEqual);
}

/** The pattern that the present route edits, live; null while there is none. */
export function useActiveRegex(): RegexData | null {
  const source = useActiveRegexSource();
  return useAppSelector((state) => selectRegexSourceData(state, source), shallowEqual);
}

/** Gives a function that reads the latest pattern, what was typed a moment ago included. */
export function useActiveRegexReader(): () => { source: RegexSource; data: RegexData } | null {
  const store = useAppStore();
  const source = useActiveRegexSource();
  return useCallback(() => {
    const data = selectRegexSourceData(getFlushedState(store), source);
    return source && data && { source, data };
  }, [store, source]);
}

/** What tools read about the active pattern, live; null while there is none. */
export function useActiveRegexDetails(): ActiveRegexDetails | null {
  const source = useActiveRegexSource();
  const matchRun = useMatchRunState();
  const textPair = usePipelineTextPair();
  return useAppSelector(
    (state) => getActiveRegexDetails(state, source, matchRun, textPair),
    shallowEqual,
  );
}

/** The way to write the active pattern and its texts. */
export interface ActiveRegexEditor {
  canEditRegex: boolean;
  canEditInput: boolean;
  /** Writes at once, after everything that is still waiting. For what a tool does. */
  update(edit: RegexSourceEdit): void;
  /** Writes together with what follows within half a second. For typing. */
  schedule(edit: RegexSourceEdit): void;
  /** Writes what is waiting here. */
  flush(): void;
}

/** Gives the way to write the pattern that the present route edits. */
export function useActiveRegexEditor(): ActiveRegexEditor {
  const store = useAppStore();
  const source = useActiveRegexSource();
  // Typing belongs to the source into which it went, so each has a pending edit of its own.
  const pending = useMemo(() => createPendingEdit(store, source), [store, source]);
  const write = useDebounced(pending.write, WRITE_DELAY, "flush", [pending]);

  return useMemo(
    () => ({
      canEditRegex: source !== null,
      canEditInput: source?.kind === "regex-editor",
      update(edit) {
        getFlushedState(store);
        if (source) writeRegexSourceEdit(store, source, edit);
      },
      schedule(edit) {
        if (pending.add(edit)) write();
      },
      flush: () => write.flush(),
    }),
    [store, source, pending, write],
  );
}

/** The token selected in the active pattern, and the way to select another one. */
export function useSelectedRegexToken(allowed?: readonly TokenId[]): {
  selectedTokenId: TokenId | null;
  selectToken: ((tokenId: TokenId | null) => void) | null;
} {
  const dispatch = useAppDispatch();
  const source = useActiveRegexSource();
  const selected = useAppSelector(({ regexEditor, textPipeline }) => {
    if (!source || source.kind === "quiz") return null;
    const slice = source.kind === "regex-editor" ? regexEditor : textPipeline;
    return slice.selectedRegexTokenId;
  });
  const selectToken = useMemo(
    () =>
      source === null || source.kind === "quiz"
        ? null
        : (tokenId: TokenId | null) => {
            dispatch(selectedRegexTokenChanged({ regexSource: source, tokenId }));
          },
    [dispatch, source],
  );
  const isAllowed = selected !== null && (!allowed || allowed.includes(selected));
  return { selectedTokenId: isAllowed ? selected : null, selectToken };
}
