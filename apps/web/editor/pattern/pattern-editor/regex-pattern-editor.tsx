import type { Extension } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import type { ParseResult, ParserOptions } from "@sievelab/regex-parser";
import { useContext, useLayoutEffect, useMemo, useRef, useState } from "react";
import { useAppSelector } from "../../../store/index.ts";
import { joinClasses } from "../../../ui/index.ts";
import {
  directionLoader,
  EditorHoverTooltip,
  replaceEditorText,
  TextEditor,
  type TextEditorProps,
  useShownDocument,
} from "../../text-editor/index.ts";
import { getParseResult, regexParseField } from "./parse-field.ts";
import {
  type RegexParserBinding,
  regexParserCompartment,
  regexParserConfig,
  regexParserFacet,
} from "./parser-binding.ts";
import { PatternSuggestionsContext } from "./pattern-suggestions.ts";
import styles from "./regex-pattern-editor.module.css";
import { getSettingsAlong, settingsHistory } from "./settings-history.ts";
import { syntaxPainting } from "./syntax-painting.ts";
import { regexTokenHoverExtension } from "./token-hover.ts";
import { renderTokenTooltip } from "./token-tooltip.tsx";

export interface RegexPatternEditorProps
  extends Omit<TextEditorProps, "defaultValue" | "onChange"> {
  /** A new value replaces the text; while the user types, the text runs ahead of it. */
  value?: string;
  /** Under this the undo history and the cursor are kept while no editor shows the text. */
  documentKey?: string;
  parser: RegexParserBinding["parser"];
  /** The same record as long as nothing in it changes. */
  parserOptions: ParserOptions;
  /** Hears of every new parse, the first included, with the options that it ran with. */
  onChange?: (parse: ParseResult, options: ParserOptions) => void;
  /** Hears of the flags that come or go with a text, as when the user brings that back. */
  onFlagsChange?: (flags: string) => void;
  /** The same for the delimiter. */
  onDelimiterChange?: (delimiter: string) => void;
}

/** Pastes of this length or more, in UTF-16 code units, are seldom patterns. */
const MAX_SAFE_PASTE = 10_000;

/** A text of this length, in UTF-16 code units, scrolls in nearly every window. */
const SCROLLING_LENGTH = 1000;

const markErrors = EditorView.contentAttributes.compute([regexParseField], (state) => ({
  "aria-invalid": String(getParseResult(state).patternError),
}));

const wordDirections = directionLoader.of(
  async () => (await import("./word-directions.ts")).wordDirections,
);

const markScrolling = EditorView.editorAttributes.compute(["doc"], ({ doc }) => ({
  "data-scrolls": String(doc.length > SCROLLING_LENGTH),
}));

/** A text editor that reads its text as a pattern, colours it and explains it. */
export function RegexPatternEditor({
  value,
  documentKey,
  parser,
  parserOptions,
  onChange,
  onFlagsChange,
  onDelimiterChange,
  onCreate,
  className,
  extensions,
  readOnly = false,
  ...rest
}: RegexPatternEditorProps) {
  const { colorizeSyntax, editorTooltips, intellisenseEnabled } = useAppSelector(
    ({ settings }) => settings,
  );
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);
  const offeredSuggestions = useContext(PatternSuggestionsContext);
  const suggestions = intellisenseEnabled && !isEmbedded && !readOnly ? offeredSuggestions : null;
  const [view, setView] = useState<EditorView | null>(null);

  useShownDocument(view, documentKey ?? null, value ?? "");

  const binding = useMemo<RegexParserBinding>(
    () => ({ parser, options: parserOptions, colorizeSyntax }),
    [parser, parserOptions, colorizeSyntax],
  );
  const [firstBinding] = useState(binding);

  const latest = useRef({ onChange, onFlagsChange, onDelimiterChange });
  useLayoutEffect(() => {
    latest.current = { onChange, onFlagsChange, onDelimiterChange };
  }, [onChange, onFlagsChange, onDelimiterChange]);

  const [ownExtensions] = useState<Extension>(() => [
    regexParserConfig(firstBinding),
    regexParseField,
    markErrors,
    markScrolling,
    wordDirections,
    settingsHistory,
    EditorView.updateListener.of((update) => {
      const parse = getParseResult(update.state);
      if (parse !== getParseResult(update.startState)) {
        latest.current.onChange?.(parse, update.state.facet(regexParserFacet).options);
      }
      const along = getSettingsAlong(update);
      if (along?.flags !== undefined) latest.current.onFlagsChange?.(along.flags);
      if (along?.delimiter !== undefined) latest.current.onDelimiterChange?.(along.delimiter);
    }),
  ]);
  const suggestionExtension = suggestions?.extension;
  const allExtensions = useMemo<Extension>(
    () => [extensions ?? [], ownExtensions, suggestionExtension ?? [], syntaxPainting],
    [extensions, ownExtensions, suggestionExtension],
  );

  const [handleCreate] = useState(() => (created: EditorView) => {
    setView(created);
    const { options } = created.state.facet(regexParserFacet);
    latest.current.onChange?.(getParseResult(created.state), options);
    onCreate?.(created);
  });

  const shownValue = useRef(value);
  useLayoutEffect(() => {
    if (!view) return;
    const effects =
      view.state.facet(regexParserFacet) === binding
        ? undefined
        : regexParserCompartment.reconfigure(regexParserFacet.of(binding));
    // An unchanged value may be older than what has been typed since.
    if (value !== undefined && value !== shownValue.current) {
      shownValue.current = value;
      replaceEditorText(view, value, { effects });
    } else if (effects) {
      view.dispatch({ effects });
    }
  }, [view, value, binding]);

  return (
    <>
      <TextEditor
        {...rest}
        className={joinClasses(styles.editor, className)}
        defaultValue={value}
        extensions={allExtensions}
        maxSafePaste={MAX_SAFE_PASTE}
        normalizeLineEndings={false}
        onCreate={handleCreate}
        readOnly={readOnly}
      />
      {view && suggestions && <suggestions.SuggestionList cmInstance={view} />}
      {view && editorTooltips && (
        <EditorHoverTooltip
          cmInstance={view}
          hoverExtension={regexTokenHoverExtension}
          renderTooltip={renderTokenTooltip}
        />
      )}
    </>
  );
}
