import type { EditorMode } from "@sievelab/shared";

/** The mode that an address asks for by the texts it carries; null when it carries neither. */
export function editorModeFromSearchParams(params: URLSearchParams): EditorMode | null {
  const hasAny = (...names: string[]) => names.some((name) => params.has(name));
  if (hasAny("extraction", "listSubst", "listSubstitution")) return "extraction";
  return hasAny("subst", "substitution") ? "substitution" : null;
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
    substitution: editorMode === "substitution" ? (substString ?? "") : null,
    extraction: editorMode === "extraction" ? (extractionString ?? "") : null,
  };
}
