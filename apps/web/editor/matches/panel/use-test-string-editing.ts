import { useMemo } from "react";
import {
  additionalTestStringAdded,
  testStringDisabledChanged,
  testStringRemoved,
  testStringRenamed,
  testStringSelected,
  testStringsLoaded,
  testStringsReordered,
  trackEvent,
  useActiveRegexEditor,
  useAppDispatch,
} from "../../../state/index.ts";
import type { LoadedFile } from "../../text-editor/index.ts";

/** What can be done with the test strings. Text that still waits is written first where it matters. */
export function useTestStringEditing() {
  const dispatch = useAppDispatch();
  const { flush } = useActiveRegexEditor();
  return useMemo(
    () => ({
      select(key: string) {
        flush();
        dispatch(testStringSelected(key));
      },
      add() {
        flush();
        dispatch(additionalTestStringAdded());
        trackEvent("tool.used", { tool: "multiple-test-strings", action: "add" });
      },
      addFiles(files: LoadedFile[]) {
        flush();
        dispatch(testStringsLoaded(files.map(({ name, content }) => ({ name, value: content }))));
      },
      onDelete(key: string) {
        flush();
        dispatch(testStringRemoved(key));
      },
      onReorder: (keys: string[]) => dispatch(testStringsReordered(keys)),
      onRenameTab: (testStringKey: string, name: string) =>
        dispatch(testStringRenamed({ testStringKey, name })),
      onDisabledChange: (testStringKey: string, disabled: boolean) =>
        dispatch(testStringDisabledChanged({ testStringKey, disabled })),
    }),
    [dispatch, flush],
  );
}
