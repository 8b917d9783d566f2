import { useCallback, useRef } from "react";
import {
  type RegexParseSummary,
  testStringsLoaded,
  useActiveRegexEditor,
  useAppDispatch,
} from "../../../state/index.ts";
import type { LoadedFile, TextEditorHandle } from "../../text-editor/index.ts";
import { useTestStringMatches } from "../running/use-test-string-matches.ts";
import { TestStringEditor } from "../text/test-string-editor.tsx";

interface TestStringsPanelProps {
  /** The parse of the pattern as it stands in its input. */
  regexData: RegexParseSummary;
  readOnly: boolean;
}

/** The test strings, with what the pattern finds in the selected one. */
export function TestStringsPanel({ regexData, readOnly }: TestStringsPanelProps) {
  const editor = useRef<TextEditorHandle>(null);
  const { activeMatch, text, selectedKey, setText } = useTestStringMatches(regexData);
  const dispatch = useAppDispatch();
  const { flush } = useActiveRegexEditor();
  const handleFiles = useCallback(
    (files: LoadedFile[]) => {
      flush();
      dispatch(testStringsLoaded(files.map(({ name, content }) => ({ name, value: content }))));
      editor.current?.focus();
    },
    [dispatch, flush],
  );
  return (
    <TestStringEditor
      ref={editor}
      allowSelectionAttachment
      matchLookupState={activeMatch.matchLookupState}
      onInput={setText}
      testString={text}
      testStringKey={selectedKey}
      subpatternByNumber={regexData.subpatternByNumber}
      readOnly={readOnly}
      onFilesAdded={handleFiles}
    />
  );
}
