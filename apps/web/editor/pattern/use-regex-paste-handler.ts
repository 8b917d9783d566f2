import { RegexFlavor } from "@sievelab/regex-parser";
import { createEditorPath, EditorMode, parseEditorPermalink } from "@sievelab/shared";
import { useCallback } from "react";
import { useLocation, useNavigate, useParams } from "react-router";
import { useActiveRegex, useActiveRegexEditor } from "../../store/index.ts";
import type { RegexPaste } from "./regex-literal.ts";

/** Gives what writes the parts of a pasted literal, other than the pattern, to the active pattern. */
export function useRegexPasteHandler({
  allowLocationChange = true,
} = {}): (paste: RegexPaste) => void {
  const flavor = useActiveRegex()?.flavor;
  const { update } = useActiveRegexEditor();
  const { permalinkFragment = "", version } = useParams();
  const { search } = useLocation();
  const navigate = useNavigate();

  return useCallback(
    ({ delimiter, flags, isSub, substText }) => {
      // Elsewhere the delimiters are kinds of strings: their choice is not the pattern's.
      const takesDelimiter = flavor === RegexFlavor.PCRE || flavor === RegexFlavor.PCRE2;
      update({
        flags,
        substitution: isSub ? substText : undefined,
        delimiter: takesDelimiter ? delimiter : undefined,
      });
      if (!isSub || !allowLocationChange) return;
      const permalink = parseEditorPermalink(permalinkFragment, version);
      navigate(
        createEditorPath({
          ...permalink,
          editorMode: EditorMode.SUBSTITUTION,
          search: permalink ? undefined : search,
        }),
      );
    },
    [flavor, update, permalinkFragment, version, search, navigate, allowLocationChange],
  );
}
