import type { ConversionSource } from "@sievelab/regex-converter";
import type { TestString } from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import { getReplacementFields, type RegexEditorState } from "../../store/index.ts";

/** The pattern of the regex editor as the converter reads it, with the texts to compare results on. */
export interface ConverterSource extends ConversionSource {
  testStrings: readonly TestString[];
  /** The replacement says what to take out of each match. */
  extractionMode: boolean;
}

/** The replacement text that belongs to a mode; none where the pattern only matches. */
export function getReplacement(
  editor: RegexEditorState,
  editorMode: EditorMode,
): string | undefined {
  const { substitution, extraction } = getReplacementFields({ ...editor, editorMode });
  return substitution ?? extraction ?? undefined;
}

export function toConverterSource(
  editor: RegexEditorState,
  editorMode: EditorMode,
): ConverterSource {
  const { regex, flags, flavor, delimiter, testStrings } = editor;
  return {
    regex,
    flags,
    sourceFlavor: flavor,
    sourceDelimiter: delimiter,
    replacement: getReplacement(editor, editorMode),
    testStrings,
    extractionMode: editorMode === "extraction",
  };
}
