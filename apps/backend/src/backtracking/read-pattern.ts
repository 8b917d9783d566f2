import {
  isLookaround,
  isLookbehind,
  lineTerminatorCodeUnits,
  type ParseResult,
  type RegexFlavor,
  type Span,
  type Token,
  type TokenOf,
} from "@sievelab/regex-parser";
import { CharacterSamples, type Characters } from "./character-samples.ts";

/** What a pattern does, with the differences of the flavours' syntax left behind. */
export type Part =
  | { type: "characters"; characters: Characters }
  | { type: "sequence"; parts: readonly Part[] }
  | { type: "choice"; parts: readonly Part[] }
  | Repetition
  | { type: "capture"; group: Token; part: Part }
  | { type: "atomic"; part: Part }
  | { type: "look"; isNegated: boolean; part: Part; behind: Lengths | null }
  | { type: "condition"; test: Part; parts: readonly [Part, Part] }
  | { type: "reference"; group: Token; span: Span; isVariable: boolean; isOptional: boolean }
  | { type: "has-captured"; group: Token }
  /** The group may hold the call itself. */
  | { type: "call"; readTarget(): Part }
  | Anchor;

/** How many characters may stand before a place. */
export interface Lengths {
  shortest: number;
  longest: number;
}

export interface Repetition {
  type: "repetition";
  part: Part;
  from: number;
  to: number;
  behavior: "normal" | "lazy" | "possessive";
  /** From the repeated token to the end of its quantifier. */
  span: Span;
  /** The engine tries no round a second time from a place where it has led nowhere. */
  remembersFailures: boolean;
}

/** Holds between two characters that one of the pairs allows; either may be the text's edge. */
export interface Anchor {
  type: "anchor";
  pairs: readonly { before: Characters; after: Characters }[];
}

export interface PatternParts {
  root: Part;
  samples: CharacterSamples;
  /** What assertions ask for, ahead or behind. */
  asserted: readonly { part: Part; isBehind: boolean }[];
  /** Whether text that one part takes is judged by another, too. */
  looksTwice: boolean;
  /** False when something was only guessed. */
  isExact: boolean;
}

/** Search a pattern that begins with ".*" only from the starts of lines: elsewhere it would find no more. */
const anchoringFlavors: ReadonlySet<RegexFlavor> = new Set<RegexFlavor>([
  "pcre",
  "pcre2",
  "dotnet",
]);

function beginsWithDots({ children = [] }: Token): boolean {
  const first = children.find((token) => !token.ignoreToken && token.type !== "inline-modifier");
  if (first?.type === "group" && !first.quantifier && /capturing/.test(first.kind)) {
    return (first.children ?? []).every(beginsWithDots);
  }
  const isDot = first?.type === "meta" && first.shorthandClass === "dot";
  return isDot && first.quantifier?.from === 0 && first.quantifier.to === Infinity;
}

function isInsideRepetition({ parent }: Token): boolean {
  return parent !== undefined && (parent.quantifier !== undefined || isInsideRepetition(parent));
}

const nothing: Part = { type: "sequence", parts: [] };

export function readPattern({ tokens }: ParseResult): PatternParts {
  const samples = new CharacterSamples(tokens);
  const everywhere = samples.all | samples.edge;
  const groups = new Map<Token, Part>();
  const groupsByReference = new Map<number | string | undefined, Token>(
    tokens.flatMap((token) => {
      if (token.type !== "group" || token.isClosing) return [];
      return [[token.groupNumber, token] as const, [token.subpattern, token] as const];
    }),
  );
  const { flavor } = tokens[0]?.stateData.env ?? {};
  // Java does, where no reference makes it matter how a place was reached.
  const isRemembering =
    flavor === "java" && tokens.every((token) => token.type !== "backreference");
  const asserted: PatternParts["asserted"][number][] = [];
  let looksTwice = tokens.some((token) => token.type === "backreference");
  let isExact = true;

  function readAlternatives(alternatives: readonly Token[]): Part {
    const parts = alternatives.map(({ children = [] }) => readSequence(children));
    return parts.length === 1 && parts[0] ? parts[0] : { type: "choice", parts };
  }

  function readSequence(tokens: readonly Token[]): Part {
    return { type: "sequence", parts: tokens.flatMap((token) => readRepeated(token)) };
  }

  function readRepeated(token: Token): Part[] {
    const { quantifier } = token;
    const atoms = readAtoms(token);
    const part = quantifier && atoms.pop();
    // Closing brackets have the quantifier too.
    if (!part) return atoms;
    const { from, to, behavior } = quantifier;
    const span = { start: token.position.start, end: quantifier.position.end };
    // A quantifier behind quoted text repeats its last character.
    const remembersFailures =
      isRemembering && to === Infinity && behavior === "normal" && !isInsideRepetition(token);
    return [...atoms, { type: "repetition", part, from, to, behavior, span, remembersFailures }];
  }

  const readToken = (token: Token): Part => {
    const atoms = readAtoms(token);
    return atoms.length === 1 && atoms[0] ? atoms[0] : { type: "sequence", parts: atoms };
  };

  function readAtoms(token: Token): Part[] {
    if (token.ignoreToken || token.kind === "right-bracket") return [];
    switch (token.type) {
      case "text":
      case "text-escape":
      case "char-class":
      case "posix-class":
      case "unicode-property":
        return samples.listOf(token).map((characters) => ({ type: "characters", characters }));
      case "meta":
        return [readMeta(token)];
      case "posix-word-boundary":
        return [readBoundary(token.matches, false)];
      case "group":
        return token.isClosing ? [] : [readGroup(token)];
      case "backreference": {
        const group = token.referencedToken;
        if (!group) return [];
        const isVariable = group.minMatchLength !== group.maxMatchLength;
        const isOptional = token.stateData.env.flavor === "javascript";
        return [{ type: "reference", group, span: token.position, isVariable, isOptional }];
      }
      case "subroutine": {
        const { referencedToken } = token;
        return [
          {
            type: "call",
            readTarget: () => (referencedToken ? groups.get(referencedToken) : root) ?? nothing,
          },
        ];
      }
      case "verb":
        if (/^(F|FAIL)$/.test(token.verbName)) return [{ type: "choice", parts: [] }];
        isExact &&= token.isStartVerb;
        return [];
      case "inline-modifier":
      case "comment":
      case "callout":
      case "quantifier":
      case "quantifier-modifier":
        return [];
      default:
        isExact = false;
        return [];
    }
  }

  function readGroup(token: TokenOf<"group">): Part {
    const alternatives = token.children ?? [];
    if (isLookaround(token)) {
      const isNegated = token.kind.startsWith("negative");
      const part = readAlternatives(alternatives);
      if (!isNegated) asserted.push({ part, isBehind: isLookbehind(token) });
      looksTwice = true;
      const behind = isLookbehind(token)
        ? {
            shortest: Math.min(...alternatives.map((each) => each.minMatchLength ?? 0)),
            longest: Math.max(...alternatives.map((each) => each.maxMatchLength ?? Infinity)),
          }
        : null;
      return { type: "look", isNegated, part, behind };
    }
    if (token.kind === "conditional") return readConditional(token);
    const part = readAlternatives(alternatives);
    groups.set(token, part);
    switch (token.kind) {
      case "capturing":
      case "named-capturing":
        return { type: "capture", group: token, part };
      case "atomic":
      case "atomic-script-run":
        return { type: "atomic", part };
      case "define-structure":
        return nothing;
      case "balancing":
      case "named-balancing":
      case "version-checker":
      case "scan-substring":
        isExact = false;
    }
    return part;
  }

  function readConditional({ children = [], reference }: TokenOf<"group">): Part {
    const [first, second] = children.map((alternative) => alternative.children ?? []);
    const [look, ...others] = first ?? [];
    const isLook = look?.type === "group" && look.isCondition;
    const group = groupsByReference.get(reference);
    let test: Part = { type: "choice", parts: [] };
    if (isLook) test = readToken(look);
    else if (group) test = { type: "has-captured", group };
    const parts = [
      readSequence(isLook ? others : (first ?? [])),
      readSequence(second ?? []),
    ] as const;
    return { type: "condition", test, parts };
  }

  function readMeta(token: TokenOf<"meta">): Part {
    switch (token.kind) {
      case "anchor":
        return readAnchor(token);
      case "word-boundary":
        return readBoundary(token.matches ?? "both", token.negated ?? false);
      case "match-reset":
        return nothing;
      default:
        return { type: "characters", characters: samples.of(token) };
    }
  }

  function readAnchor({ anchorKind, side, lineTerminators }: TokenOf<"meta">): Anchor {
    const isLine = anchorKind === "line-start" || anchorKind === "line-end";
    const there = isLine ? findLineEdges(lineTerminators) : samples.edge;
    const isEnd = side === "end" || anchorKind?.endsWith("end");
    return {
      type: "anchor",
      pairs: [isEnd ? { before: everywhere, after: there } : { before: there, after: everywhere }],
    };
  }

  const readLineStart = (): Anchor => ({
    type: "anchor",
    pairs: [{ before: findLineEdges(), after: everywhere }],
  });

  function findLineEdges(lineTerminators: readonly string[] = ["\\n"]): Characters {
    const units = lineTerminatorCodeUnits(lineTerminators);
    return samples.edge | findLetters((letter) => units.includes(letter.charCodeAt(0)));
  }

  function readBoundary(
    matches: NonNullable<TokenOf<"meta">["matches"]>,
    isNegated: boolean,
  ): Anchor {
    looksTwice = true;
    const word = findLetters((letter) => /[\w\xc9\xe9\u4e2d]/.test(letter));
    const other = everywhere & ~word;
    const start = { before: other, after: word };
    const end = { before: word, after: other };
    const inside = { before: word, after: word };
    const outside = { before: other, after: other };
    const pairs = {
      both: [start, end],
      start: [start],
      end: [end],
      "start-half": [start, outside],
      "end-half": [end, outside],
    }[matches];
    const all = [start, end, inside, outside];
    return {
      type: "anchor",
      pairs: isNegated ? all.filter((pair) => !pairs.includes(pair)) : pairs,
    };
  }

  function findLetters(test: (letter: string) => boolean): Characters {
    return samples.letters.reduce(
      (all, letter, bit) => (test(letter) ? all | (1n << BigInt(bit)) : all),
      0n,
    );
  }

  const alternatives = tokens.filter((token) => !token.parent);
  const isHeld = flavor && anchoringFlavors.has(flavor) && alternatives.every(beginsWithDots);
  const parts = [readAlternatives(alternatives)];
  const root: Part = { type: "sequence", parts: isHeld ? [readLineStart(), ...parts] : parts };
  return { root, samples, asserted, looksTwice, isExact: isExact && samples.isExact };
}
