/*
 * Makes the rule by which one part of a replacement keeps its meaning in the target. Rewriting
 * proposes the present text first, then goes through a list of spellings built mainly from the
 * target's own templates; validation reads back what the target's parser made of the part and
 * compares meanings. The two are tied by the rejections: a spelling that failed is skipped the
 * next time, so the finite list runs out in the end and the part is given up with an issue.
 */
import {
  getLiteralPrefix,
  type ParseResult,
  type RegexFlavor,
  type SyntaxTemplate,
  type Token,
} from "@sievelab/regex-parser";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import { code, createIssue, message } from "../messages.ts";
import type { ConversionRule, RejectionReason, RuleOutput } from "../repair/conversion-rule.ts";
import { giveUpWith } from "../rules/rule-context.ts";
import { listSyntax, renderAll } from "../target/target-syntax.ts";
import { getMeaning, type ReplacementMeaning } from "./replacement-meaning.ts";

/** A part of a replacement. */
export interface ReplacementItem {
  token: Token;
  node: ConversionNode;
  /** In terms of the target's pattern. */
  meaning: ReplacementMeaning | undefined;
  /** What the part behind it means. */
  next: ReplacementMeaning | undefined;
}

/** Writes a part of a replacement so that the target inserts the same. */
export function replacementRule(
  { token, node, meaning, next }: ReplacementItem,
  pattern: ParseResult,
): ConversionRule {
  const reason = message("The target flavor requires different replacement syntax.");
  // The last rejection picks the issue: after an "overlap" the target replacement is called
  // invalid, otherwise the part is called unsupported.
  const giveUp = (present: RuleOutput, lastReason: RejectionReason | undefined) =>
    giveUpWith(
      present,
      lastReason === "overlap"
        ? createIssue(
            "target-replacement-invalid",
            message("The target replacement does not preserve the source insertions."),
            token.position,
          )
        : createIssue(
            "target-replacement-unsupported",
            message(
              "No conversion is available for {1} in the target flavor.",
              code(token.string, token),
            ),
            token.position,
          ),
    );
  return {
    validate({ regions }): RejectionReason | undefined {
      const region = regions.get(node);
      if (!meaning || !region) return "unsupported";
      const { rawTokens: tokens } = region;
      const last = tokens.at(-1);
      // Here a reference has swallowed what follows: $1 before a literal 0 covers offsets 0 to 2,
      // but a target that reads $10 gives a token ending at 3. For other meanings the same overrun
      // comes out as "meaning" below.
      if (meaning.type === "reference" && last && last.position.end > region.end) return "overlap";
      const isWhole = tokens.every(
        ({ position, error }) =>
          !error && position.start >= region.start && position.end <= region.end,
      );
      return isWhole && meansSame(meaning, tokens, pattern) ? undefined : "meaning";
    },
    rewrite(_state, present, rejected) {
      if (rejected.length === 0) return present;
      // A rejected output without an emission stood for the source's own text, so that text counts
      // as tried.
      const written = rejected.map(({ output }) => output.emission?.body ?? token.string);
      const text =
        meaning &&
        listSpellings(meaning, next, token, pattern).find((each) => !written.includes(each));
      if (text === undefined) return giveUp(present, rejected.at(-1)?.reason);
      return text === token.string ? {} : { emission: { body: text, reason } };
    },
  };
}

function meansSame(
  meaning: ReplacementMeaning,
  tokens: readonly Token[],
  pattern: ParseResult,
): boolean {
  const found = tokens.map((token) => getMeaning(token, pattern));
  if (meaning.type === "literal") {
    // A literal may be spread over several tokens, a and b making ab. The check for undefined is
    // needed because join would turn a token of another meaning into empty text and hide it.
    const texts = found.map((each) => (each?.type === "literal" ? each.text : undefined));
    return texts.length > 0 && !texts.includes(undefined) && texts.join("") === meaning.text;
  }
  const [only, ...others] = found;
  if (others.length > 0 || only?.type !== meaning.type) return false;
  return meaning.type === "reference"
    ? only.type === "reference" && only.group === meaning.group
    : only.type === "insertion" && only.kind === meaning.kind && only.isCut === meaning.isCut;
}

const knownSyntax = new Map<RegexFlavor, readonly SyntaxTemplate[]>();

/** The forms of the flavour's replacements, those that a text closes first: nothing behind them can run into them. */
function listReplacementSyntax(flavor: RegexFlavor): readonly SyntaxTemplate[] {
  let syntax = knownSyntax.get(flavor);
  if (!syntax) {
    // A form like ${1} has a slot and ends in a literal, so it goes before $1; one without slots,
    // such as $&, counts as open. Within both halves the order of listSyntax stays.
    const isClosed = ({ template }: SyntaxTemplate) =>
      template.some(({ type }) => type === "slot") && template.at(-1)?.type === "literal";
    const all = listSyntax(flavor, "substitution");
    syntax = [...all.filter(isClosed), ...all.filter((form) => !isClosed(form))];
    knownSyntax.set(flavor, syntax);
  }
  return syntax;
}

function listSpellings(
  meaning: ReplacementMeaning,
  next: ReplacementMeaning | undefined,
  token: Token,
  { state: { env, tables } }: ParseResult,
): string[] {
  const syntax = listReplacementSyntax(env.flavor);
  const render = (forms: readonly SyntaxTemplate[], values = {}) =>
    renderAll(forms, values).map(({ text }) => text);
  switch (meaning.type) {
    case "insertion": {
      // Case modifiers and inserted texts share the meaning type "insertion", so the token's type
      // has to match along with the kind.
      const texts = render(
        syntax.filter((form) => form.kind === meaning.kind && form.type === token.type),
      );
      const beforeWord = next?.type === "literal" && /^\w/.test(next.text);
      // Rust puts in the characters of escapes first, so that these would not keep the word apart.
      return beforeWord && env.flavor === "rust" ? [] : texts;
    }
    case "reference": {
      const { group } = meaning;
      const name = tables.subpatternByNumber[group];
      const references = (kind: string) =>
        syntax.filter((form) => form.type === "backreference" && form.kind === kind);
      // In JavaScript, group 1 before the text 0 is written 01: $010 is read as group 1 and then
      // 0, where $10 could mean group 10. If the target's group has a name, the named forms are
      // tried before the numbers.
      const beforeDigit = next?.type === "literal" && /^\d/.test(next.text);
      // With two digits a number takes no third one.
      const number = String(group).padStart(
        env.flavor === "javascript" && beforeDigit ? 2 : 1,
        "0",
      );
      return [
        ...(typeof name === "string" ? render(references("named"), { reference: name }) : []),
        ...render(references("numeric"), { reference: number }),
      ];
    }
    case "literal":
      return joinLiterals(Array.from(meaning.text, (character) => listLiterals(character, syntax)));
  }
}

/** The spellings of a text: all of a single character, one of several together. */
function joinLiterals(spellings: readonly string[][]): string[] {
  // Several characters give a single proposal, made of the first spelling of each: [a, \a] and [b]
  // become ab.
  const [first = [], ...others] = spellings;
  return others.length === 0 ? first : [spellings.map(([plainest = ""]) => plainest).join("")];
}

function listLiterals(character: string, syntax: readonly SyntaxTemplate[]): string[] {
  const codePoint = character.codePointAt(0) ?? 0;
  const isControl = codePoint < 32 || codePoint === 127;
  // Tells whether a longer form starts with this text, as ${ does for $. A form whose literal
  // prefix is exactly the text does not count.
  const begins = (text: string) =>
    syntax.some(
      (form) => getLiteralPrefix(form).startsWith(text) && getLiteralPrefix(form) !== text,
    );
  const escapes = syntax.filter(({ type }) => type === "text-escape");
  const hex = codePoint.toString(16).toUpperCase();
  // For é the hex values are 00E9 and then E9, while the octal one is 351 both times. An escape
  // filled with the wrong width reads as another text, which validate turns down.
  const numeric = [4, 2].flatMap((width) =>
    renderAll(escapes, {
      hex: hex.padStart(width, "0"),
      octal: codePoint.toString(8).padStart(3, "0"),
    }).map(({ text }) => text),
  );
  // This is the order of trying. A raw control character comes last, after the numeric escapes.
  return [
    ...(character === "\\" || isControl || (character === "$" && begins("$")) ? [] : [character]),
    ...(character === "$" ? ["$$"] : []),
    ...(isControl || begins(`\\${character}`) ? [] : [`\\${character}`]),
    ...numeric,
    ...(isControl ? [character] : []),
  ];
}
