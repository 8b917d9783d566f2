/*
 * Joins the pattern field to its menus for delimiter and flags, its placeholder, and the code that
 * reads and writes patterns as literals. That code is loaded lazily and kept in a module variable
 * which all inputs share: a paste is handled at once when it is there, and after the fact when it
 * is not. The component keeps no copy of the pattern; edits leave through the callbacks.
 */
import type { EditorView } from "@codemirror/view";
import { parseRegex } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { useCallback, useEffect, useMemo, useRef } from "react";
import { normalizeDelimiter } from "../../engines/index.ts";
import { firstView } from "../../page/index.ts";
import type { RegexPaste } from "../../regex-display/index.ts";
import { useAppSelector } from "../../store/index.ts";
import { getDocumentText } from "../text-editor/index.ts";
import { DelimiterMenu } from "./delimiter-menu.tsx";
import { FlagsMenu } from "./flags-menu.tsx";
import type { RegexPatternEditorProps } from "./pattern-editor/regex-pattern-editor.tsx";
import { PatternField } from "./pattern-field.tsx";
import { RegexPlaceholder } from "./regex-placeholder.tsx";

export interface RegexInputProps
  extends Omit<RegexPatternEditorProps, "value" | "parser" | "onPaste"> {
  regex: string;
  onRegexChange?: RegexPatternEditorProps["onChange"];
  /** Gets what a pasted literal brought beside the pattern, which stands in the input already. */
  onRegexPaste?: (paste: RegexPaste) => void;
  onDelimiterChange?: (delimiter: string) => void;
  disabled?: boolean;
}

const ignore = () => {};

type SourceCode = typeof import("./source-code.tsx");

/** What takes patterns out of source code and writes them for it; null until it has come. */
let sourceCode: SourceCode | null = null;

/**
 * Waits for `firstView` before it starts the import. Later calls get the same module again, so
 * callers need not check first. When the import fails, the promise rejects and `sourceCode` stays
 * as it was.
 */
export async function loadSourceCode(): Promise<SourceCode> {
  await firstView;
  sourceCode = await import("./source-code.tsx");
  return sourceCode;
}

/** The pattern as it stands in code: between its delimiters, with its flags. */
export function RegexInput({
  regex,
  parserOptions,
  onRegexChange,
  onRegexPaste,
  onDelimiterChange = ignore,
  onFlagsChange = ignore,
  onCreate,
  className,
  ariaLabel = t("Regular expression"),
  readOnly = false,
  disabled = false,
  ...rest
}: RegexInputProps) {
  const { flavor, flags } = parserOptions;
  // The menus, pasting and copying all work with this normalized delimiter, not with the one in
  // `parserOptions`.
  const delimiter = normalizeDelimiter(flavor, parserOptions.delimiter);
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);
  const { wrapLines, regexAreaLineNumbers } = useAppSelector(({ settings }) => settings);
  const isLocked = readOnly || disabled;
  const editor = useRef<EditorView>(null);

  // Loads ahead of the first paste. A failure can be ignored here, as pasting and copying call the
  // loader themselves.
  useEffect(() => void loadSourceCode().catch(ignore), []);
  const handlePaste = useCallback(
    (text: string, view: EditorView) => {
      const { from, to } = view.state.selection.main;
      // Only a paste that replaces the whole document can be a literal. An empty field passes,
      // since 0 is both start and length; with the caret at the end of "abc", `from` is 3 and the
      // text goes in as it is.
      if (from !== 0 || to !== view.state.doc.length) return false;
      const take = (code: SourceCode) =>
        code.takePastedCode(view, text, { flavor, flags, delimiter }, onRegexPaste);
      // The result tells the editor whether the paste is done: true when a literal was taken
      // apart, false when the text is to go in as usual.
      if (sourceCode) return take(sourceCode);
      // In a page's first moments the text stands there as it is until it can be read.
      loadSourceCode().then((code) => getDocumentText(view.state) === text && take(code), ignore);
      // The usual paste goes on meanwhile. Once the code has come, it acts only if the document
      // still equals the pasted text, so anything typed in between is kept.
      return false;
    },
    [flavor, flags, delimiter, onRegexPaste],
  );

  // The view is looked up in the ref when the user types, so the placeholder can be made before
  // the editor exists.
  const placeholder = useMemo(
    () => (
      <RegexPlaceholder
        flavor={flavor}
        readOnly={isLocked}
        onType={() => editor.current?.focus()}
      />
    ),
    [flavor, isLocked],
  );
  // A locked field gets no paste handler and its menus are disabled; an embedded page disables the
  // menus alone. Copying stays possible in both, and waits for the lazy code if need be.
  return (
    <PatternField
      {...rest}
      className={className}
      value={regex}
      parser={parseRegex}
      parserOptions={parserOptions}
      onChange={onRegexChange}
      onFlagsChange={onFlagsChange}
      onDelimiterChange={onDelimiterChange}
      onCreate={(view) => {
        editor.current = view;
        onCreate?.(view);
      }}
      onPaste={isLocked ? undefined : handlePaste}
      ariaLabel={ariaLabel}
      placeholder={placeholder}
      wrapPlaceholder
      wrapLines={wrapLines}
      showLineNumbers={regexAreaLineNumbers}
      readOnly={readOnly}
      disabled={disabled}
      toCopyText={async (text) =>
        (await loadSourceCode()).writeRegexLiteral({ regex: text, flavor, delimiter, flags })
      }
      before={
        <DelimiterMenu
          flavor={flavor}
          delimiter={delimiter}
          onChange={onDelimiterChange}
          disabled={isEmbedded || isLocked}
        />
      }
      after={
        <FlagsMenu
          flavor={flavor}
          delimiter={delimiter}
          flags={flags}
          onChange={onFlagsChange}
          disabled={isEmbedded || isLocked}
        />
      }
    />
  );
}
