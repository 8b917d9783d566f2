import type { EditorView } from "@codemirror/view";
import type { RegexData } from "@sievelab/schemas";
import { useCallback, useEffect, useState } from "react";
import { useNavigate } from "react-router";
import { getDelimiterPair } from "../../engines/index.ts";
import { appEvents } from "../../page/index.ts";
import {
  type RegexParseSummary,
  useActiveRegexEditor,
  useEditorModePath,
  useRegexInput,
} from "../../store/index.ts";
import { treeviewHoverPlugin } from "./pattern-editor/treeview-hover.ts";
import { RegexInput, type RegexInputProps } from "./regex-input.tsx";
import type { RegexPaste } from "./regex-literal.ts";

interface ActiveRegexInputProps
  extends Pick<
    RegexInputProps,
    "className" | "autoFocus" | "documentKey" | "onCreate" | "onEnterClick"
  > {
  data: RegexData;
  /** Hears of every parse of the pattern. Must be stable. */
  onParse?: (result: RegexParseSummary) => void;
  /** Whether a pasted substitution opens the mode that shows one. */
  opensSubstitution?: boolean;
}

/** The input of the pattern that the present route edits. */
export function ActiveRegexInput({
  data,
  onParse,
  opensSubstitution = false,
  onCreate,
  ...rest
}: ActiveRegexInputProps) {
  const { parserOptions, onChange } = useRegexInput(data, onParse);
  const { canEditRegex, update } = useActiveRegexEditor();
  const getModePath = useEditorModePath();
  const navigate = useNavigate();

  const [view, setView] = useState<EditorView | null>(null);
  useEffect(() => {
    if (!view) return;
    // Undoing is for the editor that has the keys.
    const focus = () => view.focus();
    appEvents.on("regex:formatted", focus);
    return () => {
      appEvents.off("regex:formatted", focus);
    };
  }, [view]);

  const { flavor } = data;
  const [, closing] = getDelimiterPair(flavor, data.delimiter);
  const handlePaste = useCallback(
    ({ regex, delimiter, flags, isSub, substText }: RegexPaste) => {
      // Elsewhere the delimiters are kinds of strings: their choice is not the pattern's. But between the
      // present ones it may end early, as r'"(.*?)"' does between double quotes.
      const takesDelimiter = flavor === "pcre" || flavor === "pcre2" || regex.includes(closing);
      update({
        flags: flags ?? undefined,
        substitution: isSub ? substText : undefined,
        delimiter: takesDelimiter ? delimiter : undefined,
      });
      if (isSub && opensSubstitution) navigate(getModePath("substitution"));
    },
    [flavor, closing, update, opensSubstitution, navigate, getModePath],
  );

  return (
    <RegexInput
      {...rest}
      onCreate={(created) => {
        setView(created);
        onCreate?.(created);
      }}
      regex={data.regex}
      parserOptions={parserOptions}
      extensions={treeviewHoverPlugin}
      readOnly={!canEditRegex}
      onRegexChange={onChange}
      onRegexPaste={handlePaste}
      onDelimiterChange={(delimiter) => update({ delimiter })}
      onFlagsChange={(flags) => update({ flags })}
    />
  );
}
