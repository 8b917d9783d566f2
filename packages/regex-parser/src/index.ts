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
export { characterTableRegistry } from "./frame/character-tables.ts";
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
  RegexFlavor,
} from "./frame/flavors.ts";
export type { MatchLength } from "./frame/match-length.ts";
export { type ParseResult, parseRegex, parseSubstitution } from "./frame/parse.ts";
export {
  describeSyntaxEntry,
  type GrammarDefinition,
  getQuantifiability,
  listGrammarDefinitions,
  passesPreflights,
  type SyntaxDescription,
  type SyntaxEntry,
} from "./frame/queries/grammar.ts";
export {
  getOwningToken,
  getReferenceHighlights,
  getTokenHighlight,
  type TokenHighlight,
} from "./frame/queries/highlights.ts";
export { lineTerminatorCodeUnits } from "./frame/queries/line-terminators.ts";
export {
  isCapturingGroupOpener,
  isCompleteAndValid,
  isScopeOpener,
} from "./frame/queries/predicates.ts";
export { reparseLike } from "./frame/queries/reparse.ts";
export {
  getTokenAtOffset,
  getTokenContextAtOffset,
  type TokenAtOffset,
  type TokenContextAtOffset,
} from "./frame/queries/token-at-offset.ts";
export {
  getUnicodePropertyCompletion,
  type UnicodePropertyCompletion,
} from "./frame/queries/unicode-property-completion.ts";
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
export { getLiteralPrefix, hasCaptureGroups } from "./frame/templates.ts";
export {
  type GroupToken,
  isLookaround,
  type KindOf,
  type Span,
  type Token,
  type TokenType,
} from "./frame/tokens.ts";
export { isGolangEscapedLiteralValid } from "./grammars/golang/escapes.ts";
export { isJavaScriptIdentityEscapeValid } from "./grammars/javascript/escapes.ts";
export { isRustEscapedLiteralValid } from "./grammars/rust/escapes.ts";
