/*
 * Ties the pattern input to the regex that the route edits. Typed patterns go through the handler
 * that also serves the parse callback, while delimiter, flags and pasted parts go straight to the
 * editor's update. A paste may also change the route. The view is kept here only to give it the
 * focus after formatting.
 */
import type { EditorView } from "@codemirror/view";
import type { RegexData } from "@sievelab/schemas";
import { useCallback, useEffect, useState } from "react";
import { useNavigate } from "react-router";
import { appEvents } from "../../page/index.ts";
import type { RegexPaste } from "../../regex-display/index.ts";
import {
  type RegexParseSummary,
  useActiveRegexEditor,
  useEditorModePath,
  useRegexInput,
} from "../../store/index.ts";
import { treeviewHoverPlugin } from "./pattern-editor/treeview-hover.ts";
import { RegexInput, type RegexInputProps } from "./regex-input.tsx";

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

  // State and not a ref: the view comes after the first render, and setting it must run the effect
  // below again.
  const [view, setView] = useState<EditorView | null>(null);
  useEffect(() => {
    if (!view) return;
    // Undoing is for the editor that has the keys.
    const focus = () => view.focus();
    // The same function object must go to both on and off, or the listener would outlive the view.
    appEvents.on("regex:formatted", focus);
    return () => {
      appEvents.off("regex:formatted", focus);
    };
  }, [view]);

  const handlePaste = useCallback(
    ({ delimiter, flags, isSub, substText }: RegexPaste) => {
      // The parts of a paste go in as one update. One that is no substitution passes undefined for
      // it, even if the paste carries a text.
      update({ flags, delimiter, substitution: isSub ? substText : undefined });
      // Comes after the update, so that the pasted substitution is handed over before the mode
      // that shows it opens. Both conditions must hold: elsewhere a pasted substitution leaves the
      // route as it is.
      if (isSub && opensSubstitution) navigate(getModePath("substitution"));
    },
    [update, opensSubstitution, navigate, getModePath],
  );

  return (
    <RegexInput
      {...rest}
      onCreate={(created) => {
        // Keeps the view for the focus listener and still passes it on, since onCreate is taken
        // out of the rest props and would otherwise be lost.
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
