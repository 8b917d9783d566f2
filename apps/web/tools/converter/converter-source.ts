import type { ConversionSource, PatternConversion } from "@sievelab/regex-converter";
import type { TestString } from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import { normalizeRegexConfig } from "../../engines/index.ts";
import { getReplacementFields, type RegexEditorState } from "../../store/index.ts";
import type { RegexConverter } from "./load-regex-converter.ts";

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

/**
 * The edit that puts a converted pattern into the editor that it was taken from. The replacements of all
 * modes follow its flavour, also those that are not in view.
 */
export function toEditorInput(
  pattern: PatternConversion,
  { substString, extractionString }: RegexEditorState,
  { convertReplacement }: RegexConverter,
) {
  return {
    ...normalizeRegexConfig(pattern.target),
    regex: pattern.target.regex,
    substitution: convertReplacement(substString, pattern).target,
    extraction: convertReplacement(extractionString, pattern).target,
  };
}
