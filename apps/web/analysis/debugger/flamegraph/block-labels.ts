import { t } from "@sievelab/translations";
import type { DebuggerRequest, RecordedTrace } from "../record-trace.ts";
import {
  getConsumedRange,
  getOperationPosition,
  getTraceBlock,
  type TraceBlock,
} from "../trace/trace-block.ts";

/** Blocks show their piece of the pattern, or what they did to the text. */
export type LabelMode = "pattern" | "input";

export interface BlockLabel {
  text: string;
  /** The stretch of the pattern or of the input that the text shows; null for the name of an attempt. */
  range: { start: number; end: number } | null;
  isHeading?: boolean;
  /** Stands in place of the text where that has no room. */
  shortText?: string;
  isGivenBack?: boolean;
}

/** Characters of a label, `end` exclusive. */
export interface LabelPart {
  start: number;
  end: number;
  isGivenBack: boolean;
}

export interface BlockLabels {
  /** Null for a block with nothing to show. */
  getLabel(block: number): BlockLabel | null;
  /** The characters of an ancestor's label on which the selected block works. */
  getRelatedPart(label: BlockLabel): LabelPart | null;
}

interface BlockLabelOptions extends RecordedTrace {
  request: DebuggerRequest;
  mode: LabelMode;
  selectedBlock: TraceBlock | null;
  formatNumber: (value: number) => string;
}

const LONGEST_INPUT = 60;
const LONGEST_MISMATCH = 24;

export function createBlockLabels({
  trace,
  view,
  request: { regex, testString },
  mode,
  selectedBlock,
  formatNumber,
}: BlockLabelOptions): BlockLabels {
  function getAttemptLabel({ pathId, start, end }: TraceBlock): BlockLabel {
    const attempt = formatNumber(trace.paths.attempt[pathId]!);
    const text = t(
      end - start === 1 ? "Attempt {1} · {2} recorded event" : "Attempt {1} · {2} recorded events",
      attempt,
      formatNumber(end - start),
    );
    return { text, shortText: attempt, range: null, isHeading: true };
  }

  function getPatternLabel({ source }: TraceBlock): BlockLabel | null {
    if (!source) return null;
    const range = { start: source.offset, end: source.offset + source.length };
    return { text: regex.slice(range.start, range.end), range };
  }

  function getInputLabel(block: TraceBlock): BlockLabel | null {
    const [start, end] = getConsumedRange(block);
    if (block.outcome === "failed") {
      const position = getOperationPosition(block);
      if (position > start) return formatInputLabel(testString, start, position, LONGEST_INPUT);
      // Nothing was read: the text shows what was in the way.
      const character = String.fromCodePoint(testString.codePointAt(start) ?? 0);
      const mismatch = Math.max(end, start + character.length);
      return formatInputLabel(testString, start, mismatch, LONGEST_MISMATCH);
    }
    if (end <= start || block.outcome === "stopped") return null;
    const label = formatInputLabel(testString, start, end, LONGEST_INPUT);
    return label && { ...label, isGivenBack: block.outcome === "backtrack" };
  }

  const getBlockLabel = mode === "pattern" ? getPatternLabel : getInputLabel;
  const selectedLabel = selectedBlock?.source ? getBlockLabel(selectedBlock) : null;
  let related = selectedLabel?.range;
  if (related && selectedBlock && mode === "input") {
    const { outcome, inputStart } = selectedBlock;
    const end = outcome === "backtrack" ? inputStart : getOperationPosition(selectedBlock);
    related = { start: related.start, end };
  }

  return {
    getLabel(index) {
      const block = getTraceBlock(view, index);
      return block.kind === "attempt" ? getAttemptLabel(block) : getBlockLabel(block);
    },
    getRelatedPart({ range }) {
      if (!range || !related) return null;
      // A call stands around what it calls, but does not contain it.
      const isInside = range.start <= related.start && related.end <= range.end;
      if (mode === "pattern" && !isInside) return null;
      const start = Math.max(range.start, related.start) - range.start;
      const end = Math.min(range.end, related.end) - range.start;
      return start < end ? { start, end, isGivenBack: selectedLabel?.isGivenBack === true } : null;
    },
  };
}

const signs: Record<string, string> = { "\n": "↵", "\r": "↵", "\t": "⇥", " ": "·" };

/** Shows a stretch of the text in one line. It never begins or ends within a character. */
function formatInputLabel(
  text: string,
  start: number,
  end: number,
  limit: number,
): BlockLabel | null {
  const isHalf = /^[\udc00-\udfff]/.test(text.slice(start, start + 1));
  const from = isHalf ? start - 1 : start;
  const to = Math.min(end, text.length);
  const taken = [...text.slice(from, Math.min(to, from + 2 * limit))].slice(0, limit).join("");
  if (taken === "") return null;
  const shown = taken.replace(/[\n\r\t ]/g, (character) => signs[character]!);
  const range = { start: from, end: from + taken.length };
  return { text: range.end < to ? `${shown}…` : shown, range };
}
