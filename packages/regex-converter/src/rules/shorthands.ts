import {
  getShorthandClassInfo,
  type RegexFlavor,
  type StateView,
  type Token,
  type TokenOf,
} from "@sievelab/regex-parser";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import { createIssue, message, namedClassWarning, warning } from "../messages.ts";
import type { ConversionIssue } from "../records.ts";
import type { ConversionRule, RuleOutput } from "../repair/conversion-rule.ts";
import { type CharacterSet, negate, setsEqual } from "../sets/character-set.ts";
import { asciiClasses } from "../sets/flavor-sets.ts";
import { canonicalName } from "../sets/property-names.ts";
import { getMemberSet, getTokensSet } from "../sets/token-sets.ts";
import { spellClassContent, spellProperty } from "../target/spell-set.ts";
import { listFormsAt, renderAll } from "../target/target-syntax.ts";
import { approximableRule, type Likeness } from "./approximable-rule.ts";
import type { RuleContext } from "./rule-context.ts";

/** A shorthand, a named class, or a property that Java takes for one. */
type ShorthandToken = TokenOf<"meta" | "posix-class" | "unicode-property">;

type CharClassToken = TokenOf<"char-class">;

const reason = message("This spelling preserves the source character set in the target flavor.");

/** Keeps what a shorthand matches; `around` is the class of which it is the only member, and which it then stands for. */
export function shorthandRule(
  token: ShorthandToken,
  node: ConversionNode,
  context: RuleContext,
  around?: CharClassToken,
): ConversionRule {
  const isNegated = around?.negated === true;
  const isMember = !around && token.stateData.context.charClassDepth > 0;
  /** What is to be written matches what the name doesn't hold. */
  const isOpposite = Boolean("negated" in token && token.negated) !== isNegated;
  const member = getMemberSet(token);
  const set = member && negate(member, isNegated);
  const compare = ({ tokens }: { tokens: readonly Token[] }, output: RuleOutput): Likeness => {
    if (set && setsEqual(set, getTokensSet(tokens, isMember))) {
      return tokens.some((each) => dependsOnLocale(token, each, context)) ? "approximate" : "exact";
    }
    const [first, ...others] = tokens;
    if (!set && first && others.length === 0 && matchesAlike(token, first)) return "exact";
    const { posixClass } = output;
    const isNear = tokens.some(
      (each) =>
        isSameShorthand(token, each) ||
        (posixClass !== undefined &&
          ((each.type === "posix-class" && each.posixClass === posixClass) ||
            (each.type === "meta" && each.shorthandClass === posixClass))),
    );
    const ascii = posixClass === undefined ? undefined : asciiClasses[posixClass];
    const isPart = ascii && setsEqual(negate(ascii, isOpposite), getTokensSet(tokens, isMember));
    return isNear || isPart ? "approximate" : "none";
  };
  const source = around ? context.source.source.slice(node.start, node.end) : token.string;
  const write = (text: string, posixClass?: string): RuleOutput => ({
    ...(text !== source && { emission: { body: text, reason } }),
    posixClass,
  });
  return approximableRule(token, node, context, {
    requirements: { unicodeMode: needsUnicodeMode(set, context.target.flavor) },
    warning: createWarning(token),
    compare,
    listCandidates: (state) => {
      const bracket = (content: string, negated: boolean) => `[${negated ? "^" : ""}${content}]`;
      const dot = isMember ? undefined : findDot(token, state);
      if (dot) return [write(dot)];
      const spelled = set && spellSet(set, state, isMember, around !== undefined);
      const name = getPosixName(token);
      const named: RuleOutput[] = [];
      if (name && listFormsAt(state, "posix-class", true).length > 0) {
        const inside = isMember && isOpposite ? `[:^${name}:]` : `[:${name}:]`;
        named.push(write(isMember ? inside : bracket(inside, isOpposite), name));
        if (name === "word" && !(isMember && isOpposite)) {
          const standard = "[:alnum:]_";
          named.push(write(isMember ? standard : bracket(standard, isOpposite), "alnum"));
        }
      } else if (token.type === "posix-class") {
        const { posixClass } = token;
        const ascii = asciiClasses[posixClass];
        const inAscii =
          ascii && spellSet(negate(ascii, isOpposite), state, isMember, around !== undefined);
        const texts = [findShorthand(posixClass, isOpposite, state), inAscii];
        named.push(...texts.flatMap((text) => (text === undefined ? [] : write(text, posixClass))));
      }
      // Nobody can read blanks and line ends as they are, nor a row of numbers.
      const isReadable =
        named.length === 0 || context.mode === "exact" || !/\p{Cc}|\\[xu]/u.test(spelled ?? "");
      return spelled !== undefined && isReadable ? [write(spelled), ...named] : named;
    },
  });
}

/** Whether the target needs its Unicode mode to hold all characters of the set. */
function needsUnicodeMode(set: CharacterSet | undefined, flavor: RegexFlavor): boolean {
  if (!set) return false;
  const { ranges, properties, negated } = set;
  const reaches = (limit: number) => ranges.some(([, last]) => last > limit);
  if (flavor === "rust") return properties.length > 0 || negated || reaches(127);
  if (flavor !== "javascript") return false;
  return properties.length > 0 || reaches(0xffff);
}

function createWarning(token: ShorthandToken): ConversionIssue {
  const { position } = token;
  if (token.type !== "meta") {
    return namedClassWarning(position);
  }
  switch (token.shorthandClass) {
    case "any":
    case "dot":
    case "non-newline":
      return warning("dot-newline-semantics", position);
    case "space":
      return warning("whitespace-shorthand-semantics", position);
    default:
      return createIssue(
        "unicode-shorthand-semantics",
        message("The target character class can include or exclude different characters."),
        position,
      );
  }
}

/** Whether two tokens have one name for a class, whatever it holds in their flavours. */
function isSameShorthand(a: ShorthandToken, b: Token): boolean {
  if (a.type === "posix-class") {
    return b.type === "posix-class" && a.posixClass === b.posixClass && a.negated === b.negated;
  }
  return (
    a.type === "meta" &&
    b.type === "meta" &&
    b.kind === "short-hand" &&
    getShorthandName(a) === getShorthandName(b) &&
    Boolean(a.negated) === Boolean(b.negated)
  );
}

/** The dot has a second name, which keeps to line ends whatever the flags say. */
function getShorthandName({ shorthandClass }: TokenOf<"meta">): string | undefined {
  return shorthandClass === "non-newline" ? "dot" : shorthandClass;
}

/** Whether two tokens of one name also hold the same, as far as their flavours say. */
function matchesAlike(a: ShorthandToken, b: Token): boolean {
  if (!isSameShorthand(a, b)) return false;
  if (a.type === "meta" && (a.shorthandClass === "dot" || a.shorthandClass === "non-newline")) {
    const describe = ({ stateData }: Token) => [...stateData.tables.lineTerminators].sort().join();
    return describe(a) === describe(b);
  }
  const isUnicode = (token: Token) => "matchesUnicode" in token && token.matchesUnicode;
  return isSameFamily(a, b) && isUnicode(a) === isUnicode(b);
}

/** Whether a named class, which holds what the user's locale says, stands for one that is the same everywhere. */
function dependsOnLocale(
  source: ShorthandToken,
  target: Token,
  { isForTools }: RuleContext,
): boolean {
  if (!isForTools || target.type !== "posix-class" || !target.matchesUnicode) return false;
  // Only the tools count signs such as "=" among the punctuation.
  return !isSameFamily(source, target) || target.posixClass === "punct";
}

/** Whether two tokens are of one engine, which has both POSIX flavours. */
function isSameFamily(a: Token, b: Token): boolean {
  const getFamily = ({ stateData }: Token) => stateData.env.flavor.replace(/^posix_.re$/, "posix");
  return getFamily(a) === getFamily(b);
}

/** The shorthand for a kind of character, or for all others. */
function findShorthand(name: string, isNegated: boolean, state: StateView): string | undefined {
  const forms = listFormsAt(state, "meta").filter(({ kind }) => kind === "short-hand");
  return renderAll(forms).find(({ text }) => {
    const { shorthandClass, negated = false } = getShorthandClassInfo(text, state);
    return shorthandClass === name && negated === isNegated;
  })?.text;
}

/** The dot, when it matches what the source's own form for all characters, or all but line ends, does. */
function findDot(token: ShorthandToken, state: StateView): string | undefined {
  if (token.type !== "meta") return undefined;
  const { shorthandClass } = token;
  const target = getShorthandClassInfo(".", state).shorthandClass;
  const isDot =
    (shorthandClass === "any" && target === "any") ||
    (shorthandClass === "non-newline" && target === "dot");
  return isDot ? "." : undefined;
}

function spellSet(
  set: CharacterSet,
  state: StateView,
  isMember: boolean,
  standsForClass: boolean,
): string | undefined {
  const [property, ...others] = set.properties;
  if (property && others.length === 0 && set.ranges.length === 0) {
    const text = spellProperty(property, set.negated, state);
    if (text !== undefined) return standsForClass ? `[${text}]` : text;
  }
  // A negated set is no part of a larger class.
  if (isMember && set.negated) return undefined;
  const content = spellClassContent(set, state);
  if (content === undefined) return undefined;
  if (isMember) return content;
  if (content === "") return set.negated ? "[\\s\\S]" : "[^\\s\\S]";
  return `[${set.negated ? "^" : ""}${content}]`;
}

/** Of Unicode's categories. */
export const categoryNames: Readonly<Record<string, string | undefined>> = {
  l: "alpha",
  ll: "lower",
  lu: "upper",
  nd: "digit",
  p: "punct",
};

/** The name that a POSIX bracket expression has for the same kind of character. */
function getPosixName(token: ShorthandToken): string | undefined {
  switch (token.type) {
    case "posix-class":
      return token.posixClass;
    case "unicode-property":
      return categoryNames[canonicalName(token)] ?? token.name.toLowerCase();
    case "meta": {
      const { shorthandClass = "" } = token;
      if (shorthandClass === "horizontal-space") return "blank";
      return ["space", "word", "digit"].includes(shorthandClass) ? shorthandClass : undefined;
    }
  }
}
