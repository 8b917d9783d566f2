import { getTokenHighlight, type Span, type StateView, type Token } from "@sievelab/regex-parser";
import type { ConversionNode } from "./conversion-graph.ts";
import type { EmittedText } from "./emit-target.ts";

/** What the target's parser found where a node was written. */
export interface TargetRegion extends Span {
  /** The first and the last visible token. */
  first: Token | undefined;
  last: Token | undefined;
  /** The stretches that the node wrote itself. */
  ownSpans: readonly Span[];
  /** All tokens with a text. */
  rawTokens: readonly Token[];
  /** Those that count: no ignored blanks, and no quotation around its characters. */
  tokens: readonly Token[];
  /** Those that the node wrote itself, or a part of them. */
  ownTokens: readonly Token[];
}

export type TargetRegions = ReadonlyMap<ConversionNode, TargetRegion>;

function isVisible(token: Token): boolean {
  return !token.ignoreToken && token.string !== "" && token.kind !== "decomposed-quoted-literal";
}

/** All tokens of a target, in order, with what it takes to find those of a stretch. */
class TokenIndex {
  readonly tokens: readonly Token[];
  readonly #starts: readonly number[];
  /** The greatest end up to each token, which never decreases: a quotation ends behind its characters. */
  readonly #ends: readonly number[];

  constructor(tokens: readonly Token[]) {
    this.tokens = tokens;
    this.#starts = tokens.map(({ position }) => position.start);
    let greatest = 0;
    this.#ends = tokens.map(({ position }) => {
      greatest = Math.max(greatest, position.end);
      return greatest;
    });
  }

  /** The tokens that may reach into a stretch, as an index and the one behind the last. */
  find({ start, end }: Span): readonly [from: number, to: number] {
    const from = countUpTo(this.#ends, start);
    return [from, end > start ? countUpTo(this.#starts, end - 1) : from];
  }

  /** The visible token at an index, if it reaches beyond a place. */
  getVisible(index: number, start: number): Token | undefined {
    const token = this.tokens[index];
    return token && isVisible(token) && token.position.end > start ? token : undefined;
  }

  listVisible(span: Span): Token[] {
    const [from, to] = this.find(span);
    return this.tokens
      .slice(from, to)
      .filter((token) => token.position.end > span.start && isVisible(token));
  }
}

/** A region works out its lists when somebody asks for them, as most nodes only need their first and last token. */
class Region implements TargetRegion {
  readonly start: number;
  readonly end: number;
  readonly ownSpans: readonly Span[];
  readonly #all: TokenIndex;
  #tokens: readonly Token[] | undefined;
  #ownTokens: readonly Token[] | undefined;

  constructor({ start, end }: Span, ownSpans: readonly Span[], all: TokenIndex) {
    this.start = start;
    this.end = end;
    this.ownSpans = ownSpans;
    this.#all = all;
  }

  get rawTokens(): readonly Token[] {
    return this.#all.tokens
      .slice(...this.#all.find(this))
      .filter(({ string, position }) => string !== "" && position.end > this.start);
  }

  get tokens(): readonly Token[] {
    this.#tokens ??= this.#all.listVisible(this);
    return this.#tokens;
  }

  get first(): Token | undefined {
    const [from, to] = this.#all.find(this);
    for (let index = from; index < to; index++) {
      const token = this.#all.getVisible(index, this.start);
      if (token) return token;
    }
    return undefined;
  }

  get last(): Token | undefined {
    const [from, to] = this.#all.find(this);
    for (let index = to - 1; index >= from; index--) {
      const token = this.#all.getVisible(index, this.start);
      if (token) return token;
    }
    return undefined;
  }

  get ownTokens(): readonly Token[] {
    const [span, ...others] = this.ownSpans;
    this.#ownTokens ??=
      span && others.length === 0
        ? this.#all.listVisible(span)
        : [...new Set(this.ownSpans.flatMap((each) => this.#all.listVisible(each)))];
    return this.#ownTokens;
  }
}

/** Finds the tokens of each written node in the parse of the target text. */
export function mapTargetRegions(
  { spans, pieces }: EmittedText,
  tokens: readonly Token[],
): TargetRegions {
  const all = new TokenIndex(tokens);
  const ownSpans = new Map<ConversionNode, Span[]>();
  for (const piece of pieces) {
    const list = ownSpans.get(piece.owner);
    if (list) list.push(piece);
    else ownSpans.set(piece.owner, [piece]);
  }
  const regions = new Map<ConversionNode, TargetRegion>();
  for (const [node, span] of spans) {
    regions.set(node, new Region(span, ownSpans.get(node) ?? [], all));
  }
  return regions;
}

/** How many of the ascending numbers are at most `limit`. */
function countUpTo(numbers: readonly number[], limit: number): number {
  let low = 0;
  let high = numbers.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (numbers[middle]! <= limit) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** Whether the region holds whole tokens, and no error of its own. */
export function isCleanRegion({ start, end, first, last, ownTokens }: TargetRegion): boolean {
  return (
    first?.position.start === start &&
    last?.position.end === end &&
    ownTokens.every(({ error }) => error === undefined)
  );
}

/** The nodes whose surroundings in the target are not what they were. */
export function listChangedNodes(
  previous: TargetRegions,
  regions: TargetRegions,
): Set<ConversionNode> {
  const changed = new Set<ConversionNode>();
  for (const node of previous.keys()) if (!regions.has(node)) changed.add(node);
  for (const [node, region] of regions) {
    const before = previous.get(node);
    if (!before || !isAlike(before, region)) changed.add(node);
  }
  return changed;
}

function isAlike(a: TargetRegion, b: TargetRegion): boolean {
  if (a.end - a.start !== b.end - b.start) return false;
  const [firstA, lastA, firstB, lastB] = [a.first, a.last, b.first, b.last];
  const isOne = firstA === lastA && firstB === lastB;
  return (
    isSameToken(firstA, a.start, firstB, b.start) &&
    (isOne || isSameToken(lastA, a.start, lastB, b.start))
  );
}

/** Whether two tokens are one and the same but for where their regions start. */
function isSameToken(a: Token | undefined, startA: number, b: Token | undefined, startB: number) {
  if (!a || !b) return a === b;
  const shift = startB - startA;
  return (
    a.type === b.type &&
    a.kind === b.kind &&
    a.string === b.string &&
    a.error === b.error &&
    a.position.start + shift === b.position.start &&
    areHighlightsAlike(a, b) &&
    isSameState(a.stateData, b.stateData) &&
    isSameSurrounding(a, b)
  );
}

function areHighlightsAlike(a: Token, b: Token): boolean {
  const shift = b.position.start - a.position.start;
  const isShifted = (x: Span | undefined, y: Span | undefined) =>
    x && y ? x.start + shift === y.start && x.end + shift === y.end : x === y;
  const before = getTokenHighlight(a);
  const after = getTokenHighlight(b);
  return isShifted(before.primary, after.primary) && isShifted(before.secondary, after.secondary);
}

function isSameList(a: readonly string[], b: readonly string[]): boolean {
  return a === b || (a.length === b.length && a.every((text, index) => text === b[index]));
}

function isSameState(a: StateView, b: StateView): boolean {
  if (a.flags.current === b.flags.current && a.unicode === b.unicode) return true;
  return (
    isSameList(a.flags.current, b.flags.current) &&
    isSameList(a.tables.lineTerminators, b.tables.lineTerminators) &&
    a.unicode.matchingEnabled === b.unicode.matchingEnabled &&
    a.unicode.syntaxEnabled === b.unicode.syntaxEnabled &&
    a.unicode.parsingEnabled === b.unicode.parsingEnabled &&
    a.unicode.identifierParsingMode === b.unicode.identifierParsingMode
  );
}

function isSameSurrounding(a: Token, b: Token): boolean {
  const [outerA, outerB] = [getSurrounding(a), getSurrounding(b)];
  if (!outerA || !outerB) return outerA === outerB;
  return (
    outerA.type === outerB.type &&
    outerA.kind === outerB.kind &&
    outerA.position.start - a.position.start === outerB.position.start - b.position.start
  );
}

function getSurrounding({ parent }: Token): Token | undefined {
  return parent?.type === "alternator" ? parent.parent : parent;
}
