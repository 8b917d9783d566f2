import { listCandidates } from "./candidates.ts";
import { RegexScanner } from "./scanner.ts";
import { type ParserState, snapshotState, updateStatus } from "./state.ts";
import { noSlots, type TokenizerDefinition } from "./templates.ts";
import type { Revalidation, Token, TokenResult } from "./tokens.ts";

/** How one flavour reads patterns or replacement strings. Every parse shares it, so nothing in it ever changes. */
export interface FlavorGrammar {
  /** Asked in order at every position; the first that takes the text wins. */
  readonly tokenizers: readonly TokenizerDefinition[];
  /** Run once after the text has been read, before the checks that wait for its end. */
  readonly finalize?: (state: ParserState, tokens: readonly Token[]) => void;
}

/** A token with checks that wait for later text. */
interface DeferredChecks {
  token: Token;
  checks: readonly Revalidation[];
}

/**
 * Walks the text once and returns its tokens in source order, children after their parent.
 *
 * A token's checks run when the next token has been read, or after the pass, once the grammar has had its last word.
 * An incomplete token gets none.
 */
export function runTokenizers(
  grammar: FlavorGrammar,
  source: string,
  state: ParserState,
  firstToken?: Token,
): Token[] {
  const { parsingEnabled, identifierParsingMode } = state.unicode;
  const scanner = new RegexScanner(source, parsingEnabled, identifierParsingMode);
  const tokens: Token[] = firstToken ? [firstToken] : [];
  const afterPass: DeferredChecks[] = [];
  let awaitingNext: DeferredChecks | undefined;

  while (!scanner.eof()) {
    const { token, revalidateFn, revalidateNextFn } = readNextToken(
      grammar.tokenizers,
      scanner,
      state,
    );
    const { children } = token;
    const firstChild = children?.[0];
    tokens.push(token);
    if (firstChild) tokens.push(firstChild);
    // The checks of the token before find the next one at the end of the list. A split quoted literal is passed over,
    // and its first character is the next token.
    if (!isPassedOver(token) || firstChild) {
      if (awaitingNext) applyRevalidation(awaitingNext, tokens, state);
      awaitingNext = deferChecks(token, revalidateNextFn);
    }
    if (children) for (const child of children.slice(1)) tokens.push(child);
    const deferred = deferChecks(token, revalidateFn);
    if (deferred) afterPass.push(deferred);
    scanner.updateUnicodeParsingMode(
      state.unicode.parsingEnabled,
      state.unicode.identifierParsingMode,
    );
  }

  grammar.finalize?.(state, tokens);
  for (const deferred of afterPass) applyRevalidation(deferred, tokens, state);
  const faulty = tokens.filter(({ error }) => error !== undefined);
  for (const token of faulty) token.quantifiable = false;
  updateStatus(state, { patternError: faulty.length > 0 });
  return tokens;
}

/** Nothing for a token without checks, and for an incomplete one, which has its error already. */
function deferChecks(token: Token, checks: readonly Revalidation[]): DeferredChecks | undefined {
  return token.isComplete && checks.length > 0 ? { token, checks } : undefined;
}

/** Whether the checks that look at the next token don't see this one. */
function isPassedOver(token: Token): boolean {
  return token.type === "comment" || (token.type === "text" && token.ignoreToken);
}

/** Reads the token at the scanner's position with the first definition that takes it. */
export function readNextToken(
  definitions: readonly TokenizerDefinition[],
  scanner: RegexScanner,
  state: ParserState,
): TokenResult {
  const start = scanner.mark();
  for (const { preflight, tokenizer } of listCandidates(definitions, scanner.peek())) {
    if (preflight?.(state) === false) continue;
    const match = tokenizer(scanner, state);
    const syntaxResult = match?.syntax?.preflight?.(state) ?? "accept";
    // A token without text would be read for ever.
    if (!match || syntaxResult === "skip" || scanner.position === start) {
      scanner.reset(start);
      continue;
    }
    const end = scanner.mark();
    const stateData = snapshotState(state);
    const result = match.createToken({
      state,
      string: scanner.string.slice(start, end),
      position: { start, end },
      stateData,
      syntax: match.syntax,
      slots: match.slots ?? noSlots,
      isComplete: match.isComplete,
      syntaxResult,
    });
    const after = state.flags.current;
    if (stateData.flags.after !== after) stateData.flags = { ...stateData.flags, after };
    return result;
  }
  throw new Error(`There was no tokenizer that could parse the regex '${start}'`);
}

/** Runs a token's checks; what one returns takes the token's place in the list and among its parent's children. */
export function applyRevalidation(
  { token, checks }: DeferredChecks,
  tokens: Token[],
  state: ParserState,
): void {
  for (const check of checks) {
    const replacement = check(token, state, tokens);
    if (!replacement) continue;
    const replacements = isToken(replacement) ? [replacement] : replacement;
    replaceToken(tokens, token, replacements);
    if (token.parent?.children) replaceToken(token.parent.children, token, replacements);
  }
}

function isToken(value: Token | readonly Token[]): value is Token {
  return "type" in value;
}

function replaceToken(list: Token[], token: Token, replacements: readonly Token[]): void {
  const index = list.lastIndexOf(token);
  if (index >= 0) list.splice(index, 1, ...replacements);
}
