import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isExtendedMode, lineTerminatorStrings } from "../../frame/flags.ts";
import { RegexFlavor } from "../../frame/flavors.ts";
import {
  getSlotText,
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import {
  type CommentToken,
  type ExtraFields,
  makeKindedTokenResult,
  type TokenResult,
} from "../../frame/tokens.ts";

/** Builds a comment; what follows it still refers to the token before it. */
export function createCommentToken(
  kind: CommentToken["kind"],
  context: TokenContext,
  extra: ExtraFields<"comment"> = {},
): TokenResult<CommentToken> {
  const { context: progress } = context.state;
  const { prevLogical } = progress;
  const result = makeKindedTokenResult("comment", kind, context, {
    comment: "",
    matchLength: 0,
    ...extra,
  });
  progress.prevLogical = prevLogical;
  return result;
}

function createGroupCommentToken(context: TokenContext): TokenResult<CommentToken> {
  return createCommentToken("group", context, {
    comment: getSlotText(context) ?? "",
    error: context.isComplete ? undefined : ParserErrorCode.COMMENT_CLOSING_PARENTHESIS_MISSING,
  });
}

function createLineCommentToken(context: TokenContext): TokenResult<CommentToken> {
  return createCommentToken("line", context, { comment: context.string.slice(1) });
}

/** Reads `(?#...)`. `escape` hides a ")"; it is a backslash when absent, and null when nothing does. */
export function commentGroupTokenizer(
  options: { escape?: string | null } = {},
): TokenizerDefinition {
  const syntax: SyntaxTemplate<"comment"> = {
    type: "comment",
    kind: "group",
    template: [
      templateLiteral("(?#"),
      templateSlot("comment", { canBeEmpty: true }),
      templateLiteral(")"),
    ],
  };
  return {
    syntax: [syntax],
    preflight: (state) => outsideCharClass(state) && state.env.delimiter !== "#",
    tokenizer: (scanner) => {
      if (!scanner.matchString("(?#")) return undefined;
      scanner.eatUntil(")", { escape: options.escape, includeTerminator: false });
      const isComplete = scanner.eatChar(")") !== undefined;
      return { syntax, isComplete, createToken: createGroupCommentToken };
    },
  };
}

export interface LineCommentOptions {
  /** The texts that end a comment; the line terminators in force when absent. */
  lineTerminators?: readonly string[];
  /** Further texts that end a comment. */
  additionalTerminators?: readonly string[];
  /** The pattern's closing delimiter ends a comment too. */
  stopAtDelimiter?: boolean;
  /** What ends the comment belongs to it. */
  includeTerminator?: boolean;
  /** Makes the character after it part of the comment, whatever it is. */
  escape?: string;
  allowInCharClass?: boolean;
  /** Comments are read even when "#" delimits the pattern. */
  allowDelimiterHash?: boolean;
  tokenFn?: TokenFunction;
}

/** The text that ends a pattern: Rust's raw strings end in a quote and the number signs of their start. */
export function closingDelimiterSequence(flavor: RegexFlavor, delimiter: string): string {
  return flavor === RegexFlavor.RUST && delimiter !== '"' ? `"${delimiter}` : delimiter;
}

/** Reads a comment from "#" to the end of the line, in extended mode only. */
export function lineCommentTokenizer(options: LineCommentOptions = {}): TokenizerDefinition {
  const createToken = options.tokenFn ?? createLineCommentToken;
  const syntax: SyntaxTemplate<"comment"> = {
    type: "comment",
    kind: "line",
    template: [templateLiteral("#"), templateSlot("comment", { canBeEmpty: true })],
  };
  return {
    syntax: [syntax],
    preflight: (state) =>
      (options.allowInCharClass || outsideCharClass(state)) &&
      (options.allowDelimiterHash || state.env.delimiter !== "#") &&
      isExtendedMode(state.flags.current),
    tokenizer: (scanner, { env, tables }) => {
      if (!scanner.eatChar("#")) return undefined;
      const terminators = [
        ...(options.lineTerminators ?? lineTerminatorStrings(tables.lineTerminators)),
        ...(options.additionalTerminators ?? []),
        ...(options.stopAtDelimiter ? [closingDelimiterSequence(env.flavor, env.delimiter)] : []),
      ];
      while (!scanner.matchOneOf(terminators, false)) {
        const character = scanner.next();
        if (character === undefined) break;
        if (character === options.escape && scanner.next() === undefined) {
          // An escape character that ends the pattern is an error of its own.
          scanner.backUp(character.length);
          break;
        }
      }
      if (options.includeTerminator) scanner.matchOneOf(terminators);
      return { syntax, isComplete: true, createToken };
    },
  };
}
