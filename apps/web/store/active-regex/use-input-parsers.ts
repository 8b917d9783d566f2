import {
  createSubstitutionParserOptions,
  type ParseResult,
  type ParserOptions,
  parseRegex,
} from "@sievelab/regex-parser";
import type { RegexData } from "@sievelab/schemas";
import { useCallback, useMemo, useState } from "react";
import { getRegexParserOptions } from "../../engines/index.ts";
import {
  type RegexParseSummary,
  toRegexParseSummary,
} from "../regex-editor/regex-parse-summary.ts";
import { useActiveRegexEditor } from "./use-active-regex.ts";

/** Called by an input with every parse of its text and the options that the parse ran with. */
type ParseListener = (parse: ParseResult, options: ParserOptions) => void;

interface RegexInputConnection {
  parserOptions: ParserOptions;
  onChange: ParseListener;
}

/**
 * Connects a pattern input with the active pattern. `onParse` hears of every parse, and must be stable.
 */
export function useRegexInput(
  { flavor, flags, delimiter }: RegexData,
  onParse?: (result: RegexParseSummary) => void,
): RegexInputConnection {
  const { schedule } = useActiveRegexEditor();
  const parserOptions = useMemo(
    () => getRegexParserOptions({ flavor, flags, delimiter }),
    [flavor, flags, delimiter],
  );
  const onChange = useCallback<ParseListener>(
    (parse, options) => {
      const regexResult = toRegexParseSummary(parse, options);
      onParse?.(regexResult);
      schedule({ regex: parse.source, regexResult });
    },
    [schedule, onParse],
  );
  return { parserOptions, onChange };
}

/** Holds the latest parse of a pattern's input; the second value takes the next one. */
export function useRegexParseSummary(data: RegexData) {
  return useState(() => {
    const options = getRegexParserOptions(data);
    return toRegexParseSummary(parseRegex(data.regex, options), options);
  });
}

/**
 * Connects a replacement input with the active pattern. A parse counts as long as the pattern that
 * it was made against is the present one, told by the identity of its options.
 */
export function useReplacementInputParser(
  summary: RegexParseSummary,
  isExtraction = false,
): { result: ParseResult | null; parserOptions: ParserOptions; onChange: ParseListener } {
  const { schedule } = useActiveRegexEditor();
  const parserOptions = useMemo(() => createSubstitutionParserOptions(summary), [summary]);
  const [latest, setLatest] = useState<{ parse: ParseResult; options: ParserOptions } | null>(null);
  const onChange = useCallback<ParseListener>(
    (parse, options) => {
      setLatest({ parse, options });
      schedule({
        ...(isExtraction ? { extraction: parse.source } : { substitution: parse.source }),
        substitutionValidation:
          options === parserOptions ? { regex: summary, hasError: parse.patternError } : null,
      });
    },
    [schedule, summary, parserOptions, isExtraction],
  );
  const result = latest?.options === parserOptions ? latest.parse : null;
  return { result, parserOptions, onChange };
}
