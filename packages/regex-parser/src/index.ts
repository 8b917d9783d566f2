export {
  getRangeEndpointCodePoint,
  isClassOperand,
} from "./families/character-classes/index.ts";
export { alternativesAllowed } from "./families/groups/index.ts";
export {
  type AnchorInfo,
  getAnchorInfo,
  getShorthandClassInfo,
  type ShorthandClassInfo,
} from "./families/meta-tokens.ts";
export {
  getUnicodePropertyConfig,
  type UnicodePropertyConfig,
  type UnicodePropertyKind,
} from "./families/unicode-properties/index.ts";
export type { CharacterTable } from "./frame/character-tables.ts";
export { getClosingDelimiter, getDelimiters } from "./frame/delimiters.ts";
export { ParserErrorCode } from "./frame/error-codes.ts";
export {
  isExtendedMode,
  resolveUnicodeConfig,
  splitFlagString,
  type UnicodeConfig,
  validateFlags,
} from "./frame/flags.ts";
export {
  type FeatureFlags,
  type FeatureFlagsByFlavor,
  type FlavorFlags,
  getFlavorFlags,
  REGEX_FLAVORS,
  type RegexFlavor,
} from "./frame/flavors.ts";
export type { MatchLength } from "./frame/match-length.ts";
export type {
  GroupTable,
  ParserMode,
  ParserOptions,
  ParserState,
  ParserTables,
  StateOverride,
  StateSnapshot,
  StateView,
} from "./frame/state.ts";
export type * from "./frame/templates.ts";
export { getLiteralPrefix, getSlot, getSlots, hasCaptureGroups } from "./frame/templates.ts";
export {
  type GroupToken,
  isLookahead,
  isLookaround,
  isLookbehind,
  type KindOf,
  type Span,
  type Token,
  type TokenOf,
  type TokenType,
} from "./frame/tokens.ts";
export { isGolangEscapedLiteralValid } from "./grammars/golang/escapes.ts";
export { isJavaScriptIdentityEscapeValid } from "./grammars/javascript/escapes.ts";
export { isRustEscapedLiteralValid } from "./grammars/rust/escapes.ts";
export { type ParseResult, parseRegex, parseSubstitution } from "./parse.ts";
export {
  describeSyntaxEntry,
  type GrammarDefinition,
  getQuantifiability,
  listGrammarDefinitions,
  passesPreflights,
  type SyntaxDescription,
  type SyntaxEntry,
} from "./queries/grammar.ts";
export {
  getOwningToken,
  getReferenceHighlights,
  getTokenHighlight,
  type TokenHighlight,
} from "./queries/highlights.ts";
export { lineTerminatorCodeUnits } from "./queries/line-terminators.ts";
export { parseReplacement } from "./queries/parse-replacement.ts";
export {
  isCapturingGroupOpener,
  isCompleteAndValid,
  isScopeOpener,
} from "./queries/predicates.ts";
export { reparseLike } from "./queries/reparse.ts";
export {
  createSubstitutionParserOptions,
  type SubstitutionContext,
} from "./queries/substitution-options.ts";
export {
  getTokenAtOffset,
  getTokenContextAtOffset,
  type TokenAtOffset,
  type TokenContextAtOffset,
} from "./queries/token-at-offset.ts";
export {
  getUnicodePropertyCompletion,
  type UnicodePropertyCompletion,
} from "./queries/unicode-property-completion.ts";
