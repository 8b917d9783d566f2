import { type EditorState, StateEffect, StateField } from "@codemirror/state";
import type { ParseResult, TokenHighlight } from "@sievelab/regex-parser";
import { documentTextField, getDocumentText } from "../../text-editor/index.ts";
import { regexParserFacet } from "./parser-binding.ts";

/** The same record as long as nothing in it changed, so readers compare by identity. */
export interface RegexParseState {
  parseResult: ParseResult;
  /** What is hovered in the explanation; null for nothing. */
  treeviewMarker: TokenHighlight | null;
}

/** Marks a part of the pattern from outside, or no part with null. */
export const setTreeviewMarker = StateEffect.define<TokenHighlight | null>();

function parse(state: EditorState): ParseResult {
  const { parser, options } = state.facet(regexParserFacet);
  return parser(getDocumentText(state), options);
}

/** Keeps the parse of the whole text up to date with each transaction. */
export const regexParseField = StateField.define<RegexParseState>({
  create: (state) => ({ parseResult: parse(state), treeviewMarker: null }),
  update(value, { docChanged, startState, state, effects }) {
    const before = startState.facet(regexParserFacet);
    const { parser, options } = state.facet(regexParserFacet);
    const isStale = docChanged || parser !== before.parser || options !== before.options;
    // The marked place may hold other text now.
    let treeviewMarker = docChanged ? null : value.treeviewMarker;
    for (const effect of effects) {
      if (effect.is(setTreeviewMarker)) treeviewMarker = effect.value;
    }
    if (!isStale && treeviewMarker === value.treeviewMarker) return value;
    return { parseResult: isStale ? parse(state) : value.parseResult, treeviewMarker };
  },
  provide: () => documentTextField,
});

export function getRegexParseState(state: EditorState): RegexParseState {
  return state.field(regexParseField);
}

export function getParseResult(state: EditorState): ParseResult {
  return getRegexParseState(state).parseResult;
}

export function getTreeviewMarker(state: EditorState): TokenHighlight | null {
  return getRegexParseState(state).treeviewMarker;
}
