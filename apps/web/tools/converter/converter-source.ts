import type { ConversionSource, PatternConversion } from "@sievelab/regex-converter";
import { pickEditorTexts, type TestString } from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import { normalizeRegexConfig } from "../../engines/index.ts";
import {
  type ConvertedTexts,
  getReplacementFields,
  hasSameReplacements,
  type RegexEditorState,
} from "../../store/index.ts";
import type { RegexConverter } from "./load-regex-converter.ts";

/** The pattern of the regex editor as the converter reads it, with the texts to compare results on. */
export interface ConverterSource extends ConversionSource {
  testStrings: readonly TestString[];
  /** The replacement says what to take out of each match. */
  extractionMode: boolean;
}

export function toConverterSource(
  editor: RegexEditorState,
  editorMode: EditorMode,
): ConverterSource {
  const { regex, flags, flavor, delimiter, testStrings } = editor;
  const { substitution, extraction } = getReplacementFields({ ...editor, editorMode });
  return {
    regex,
    flags,
    sourceFlavor: flavor,
    sourceDelimiter: delimiter,
    replacement: substitution ?? extraction ?? undefined,
    testStrings,
    extractionMode: editorMode === "extraction",
  };
}

/**
 * What a converted pattern makes of the texts of the editor that it was taken from. The replacements of all
 * modes follow its flavour, also those that are not in view.
 */
export function toConvertedTexts(
  pattern: PatternConversion,
  editor: RegexEditorState,
  { convertReplacement }: RegexConverter,
): ConvertedTexts {
  const converted = {
    regex: pattern.target.regex,
    ...normalizeRegexConfig(pattern.target),
    substString: convertReplacement(editor.substString, pattern).target,
    extractionString: convertReplacement(editor.extractionString, pattern).target,
  };
  // Beside replacements of the new flavour, also a regex that reads the same belongs to that one.
  const isRewritten = converted.regex === editor.regex && !hasSameReplacements(converted, editor);
  return { ...converted, ...(!isRewritten && { written: pickEditorTexts(editor) }) };
}
