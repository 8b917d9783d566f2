export { formatDate, formatRelativeTime } from "./date-formats.ts";
export {
  convertLineEndings,
  createLineEndingConverter,
  detectLineEnding,
  type LineEnding,
  type LineEndingMode,
  lineBreaks,
  type TextChange,
} from "./line-endings.ts";
export { nodeToText } from "./node-to-text.ts";
export {
  createDurationFormatter,
  createNumberFormatter,
  ONE_DECIMAL_FORMAT,
  PERCENT_FORMAT,
  useDurationFormatter,
  useNumberFormat,
} from "./number-formats.ts";
export { clamp, parseIntegerParam } from "./numbers.ts";
