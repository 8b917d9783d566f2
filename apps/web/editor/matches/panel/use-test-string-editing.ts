/*
 * Gathers the changes to the test strings as functions that dispatch to the store. Those that add,
 * select or remove a test string first have pending typed text written, as the selection may be
 * another one afterwards.
 */
import { useMemo } from "react";
import { appEvents, trackEvent } from "../../../page/index.ts";
import {
  additionalTestStringAdded,
  testStringDisabledChanged,
  testStringRemoved,
  testStringRenamed,
  testStringSelected,
  testStringsLoaded,
  testStringsReordered,
  useAppDispatch,
} from "../../../store/index.ts";
import type { LoadedFile } from "../../text-editor/index.ts";

/** What is typed belongs to the test string that is selected now, so it must not wait any longer. */
function writeTypedText(): void {
  appEvents.emit("flush:state");
}

/** What can be done with the test strings. */
export function useTestStringEditing() {
  const dispatch = useAppDispatch();
  return useMemo(
    () => ({
      // If "abc" was typed in one tab and the next one selected before it was written, the text
      // would end up in the wrong test string.
      select(key: string) {
        writeTypedText();
        dispatch(testStringSelected(key));
      },
      add() {
        writeTypedText();
        dispatch(additionalTestStringAdded());
        trackEvent("tool.used", { tool: "multiple-test-strings", action: "add" });
      },
      addFiles(files: LoadedFile[]) {
        writeTypedText();
        dispatch(testStringsLoaded(files.map(({ name, content }) => ({ name, value: content }))));
      },
      onDelete(key: string) {
        writeTypedText();
        dispatch(testStringRemoved(key));
      },
      // This and the two below name their test strings by key and do not write typed text first.
      onReorder: (keys: string[]) => dispatch(testStringsReordered(keys)),
      onRenameTab: (testStringKey: string, name: string) =>
        dispatch(testStringRenamed({ testStringKey, name })),
      onDisabledChange: (testStringKey: string, disabled: boolean) =>
        dispatch(testStringDisabledChanged({ testStringKey, disabled })),
    }),
    [dispatch],
  );
}
