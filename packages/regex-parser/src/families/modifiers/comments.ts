import { getClosingDelimiter } from "../../frame/delimiters.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isExtendedMode, lineTerminatorStrings } from "../../frame/flags.ts";
import type { StateView } from "../../frame/state.ts";
import {
  formReader,
  getSlot,
  outsideCharClass,
  type SlotReader,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import { type CommentToken, makeKindedTokenResult, type TokenResult } from "../../frame/tokens.ts";

/** Builds a comment; what follows it still refers to the token before it. */
function createCommentToken(
  kind: CommentToken["kind"],
  context: TokenContext,
): TokenResult<CommentToken> {
  const { context: progress } = context.state;
  const { prevLogical } = progress;
  const result = makeKindedTokenResult("comment", kind, context, {
    comment: getSlot(context, "comment") ?? "",
    matchLength: 0,
    error: context.isComplete ? undefined : ParserErrorCode.COMMENT_CLOSING_PARENTHESIS_MISSING,
  });
  progress.prevLogical = prevLogical;
  return result;
}

/** Reads `(?#...)`. `escape` hides a ")"; it is a backslash when absent, and null when nothing does. */
export function commentGroupTokenizer(
  options: { escape?: string | null } = {},
): TokenizerDefinition {
  const readComment: SlotReader = (scanner) =>
    scanner.eatUntil(")", { escape: options.escape, includeTerminator: false });
  const syntax: SyntaxTemplate[] = [
    {
      type: "comment",
      kind: "group",
      template: [
        templateLiteral("(?#"),
        templateSlot("comment", readComment, { canBeEmpty: true }),
        templateLiteral(")"),
      ],
    },
  ];
  return {
    syntax,
    preflight: (state) => outsideCharClass(state) && state.env.delimiter !== "#",
    tokenizer: formReader(syntax, (context) => createCommentToken("group", context)),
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
}

/** Reads a comment from "#" to the end of the line, in extended mode only. */
export function lineCommentTokenizer(options: LineCommentOptions = {}): TokenizerDefinition {
  const listTerminators = ({ env, tables }: StateView) => [
    ...(options.lineTerminators ?? lineTerminatorStrings(tables.lineTerminators)),
    ...(options.additionalTerminators ?? []),
    ...(options.stopAtDelimiter ? [getClosingDelimiter(env.flavor, env.delimiter)] : []),
  ];
  const readComment: SlotReader = (scanner, state) => {
    const terminators = listTerminators(state);
    while (!scanner.matchOneOf(terminators, false)) {
      const character = scanner.next();
      if (character === undefined) return;
      if (character === options.escape && scanner.next() === undefined) {
        // An escape character that ends the pattern is an error of its own.
        scanner.backUp(character.length);
        return;
      }
    }
  };
  const syntax: SyntaxTemplate[] = [
    {
      type: "comment",
      kind: "line",
      template: [templateLiteral("#"), templateSlot("comment", readComment, { canBeEmpty: true })],
    },
  ];
  const readForm = formReader(syntax, (context) => createCommentToken("line", context));
  return {
    syntax,
    preflight: (state) =>
      (options.allowInCharClass || outsideCharClass(state)) &&
      (options.allowDelimiterHash || state.env.delimiter !== "#") &&
      isExtendedMode(state.flags.current),
    tokenizer: (scanner, state) => {
      const form = readForm(scanner, state);
      if (form && options.includeTerminator) scanner.matchOneOf(listTerminators(state));
      return form;
    },
  };
}
