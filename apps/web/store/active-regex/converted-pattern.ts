import type { RegexData } from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import { normalizeRegexConfig } from "../../engines/index.ts";
import type { RegexSourceEdit } from "./regex-source-edit.ts";

/** A pattern in another flavour, with its replacement text when there was one. */
interface ConvertedPattern {
  pattern: { target: Omit<RegexData, "delimiter"> & { delimiter?: string } };
  replacement?: { target: string } | null;
}

/** The edit that puts a converted pattern in place of the active one. */
export function convertedPatternToEditorInput(
  { pattern: { target }, replacement }: ConvertedPattern,
  editorMode: EditorMode,
): RegexSourceEdit {
  const edit: RegexSourceEdit = { ...normalizeRegexConfig(target), regex: target.regex };
  if (editorMode === "substitution") edit.substitution = replacement?.target;
  if (editorMode === "extraction") edit.extraction = replacement?.target;
  return edit;
}
