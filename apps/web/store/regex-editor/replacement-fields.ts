import { EditorMode } from "@sievelab/shared";

/** The mode that an address asks for by the texts it carries; null when it carries neither. */
export function editorModeFromSearchParams(params: URLSearchParams): EditorMode | null {
  const hasAny = (...names: string[]) => names.some((name) => params.has(name));
  if (hasAny("extraction", "listSubst", "listSubstitution")) return EditorMode.EXTRACTION;
  return hasAny("subst", "substitution") ? EditorMode.SUBSTITUTION : null;
}

/** The replacement texts that belong to a mode, for a link that carries the workspace. */
export function getReplacementFields({
  editorMode,
  substString,
  extractionString,
}: {
  editorMode: EditorMode | null;
  substString: string | null;
  extractionString: string | null;
}): { substitution: string | null; extraction: string | null } {
  return {
    substitution: editorMode === EditorMode.SUBSTITUTION ? (substString ?? "") : null,
    extraction: editorMode === EditorMode.EXTRACTION ? (extractionString ?? "") : null,
  };
}
