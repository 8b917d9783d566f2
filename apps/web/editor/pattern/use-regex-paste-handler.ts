import { useCallback } from "react";
import { useNavigate } from "react-router";
import { useActiveRegex, useActiveRegexEditor, useEditorModePath } from "../../store/index.ts";
import type { RegexPaste } from "./regex-literal.ts";

/** Gives what writes the parts of a pasted literal, other than the pattern, to the active pattern. */
export function useRegexPasteHandler({
  allowLocationChange = true,
} = {}): (paste: RegexPaste) => void {
  const flavor = useActiveRegex()?.flavor;
  const { update } = useActiveRegexEditor();
  const getModePath = useEditorModePath();
  const navigate = useNavigate();

  return useCallback(
    ({ delimiter, flags, isSub, substText }) => {
      // Elsewhere the delimiters are kinds of strings: their choice is not the pattern's.
      const takesDelimiter = flavor === "pcre" || flavor === "pcre2";
      update({
        flags,
        substitution: isSub ? substText : undefined,
        delimiter: takesDelimiter ? delimiter : undefined,
      });
      if (!isSub || !allowLocationChange) return;
      navigate(getModePath("substitution"));
    },
    [flavor, update, getModePath, navigate, allowLocationChange],
  );
}
