import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
} from "../../frame/templates.ts";
import {
  type AlternatorToken,
  type GroupToken,
  isGroupToken,
  makeKindedTokenResult,
  relateTokens,
  type TokenResult,
} from "../../frame/tokens.ts";
import { closeBranchResetAlternative } from "./branch-reset.ts";

/** Builds an alternator and opens it: the tokens that follow become its children. */
export function createAlternatorToken(
  kind: AlternatorToken["kind"],
  context: TokenContext,
  alternativeNumber: number,
  error?: ParserErrorCode,
): TokenResult<AlternatorToken> {
  const { state } = context;
  const { prevLogical } = state.context;
  // The first alternative has no "|" before it.
  const invisible = context.string === "";
  const result = makeKindedTokenResult("alternator", kind, context, {
    alternativeNumber,
    children: [],
    invisible,
    ignoreToken: invisible,
    error,
  });
  const { token } = result;
  if (token.parent) relateTokens(token, token.parent);
  // What stands for no text is no quantifier's target.
  if (invisible) state.context.prevLogical = prevLogical;
  state.tables.parentStack.push(token);
  return result;
}

/** Whether a group can take one more alternative. */
export function alternativesAllowed(group: GroupToken): boolean {
  const count = group.alternatives ?? 0;
  switch (group.kind) {
    case "define-structure":
      return count === 0;
    case "conditional":
    case "subst-conditional":
      return count <= 1;
    default:
      return true;
  }
}

/** Starts an alternative of the innermost open group. */
export function createGroupAlternatorToken(context: TokenContext): TokenResult<AlternatorToken> {
  const group = context.state.tables.parentStack.at(-1);
  // A string disjunction in a character class has alternatives too, and counts them itself.
  if (!isGroupToken(group)) return createAlternatorToken("group", context, 0);

  const alternativeNumber = group.alternatives ?? 0;
  let error: ParserErrorCode | undefined;
  if (group.kind === "branch-reset" && alternativeNumber > 0) {
    closeBranchResetAlternative(group, context.state);
  } else if (!alternativesAllowed(group)) {
    error = ParserErrorCode.ALTERNATOR_TOO_MANY;
  }
  group.alternatives = alternativeNumber + 1;
  return createAlternatorToken("group", context, alternativeNumber, error);
}

/** Starts an alternative of the whole pattern. */
export function createPatternAlternatorToken(context: TokenContext): TokenResult<AlternatorToken> {
  const { context: progress, tables } = context.state;
  const result = createAlternatorToken("pattern", context, progress.patternAlternatives);
  progress.patternAlternatives += 1;
  tables.patternAlternators.push(result.token);
  return result;
}

function alternatorForm(kind: "pattern" | "group", createToken: TokenFunction) {
  const syntax: SyntaxTemplate<"alternator"> = {
    type: "alternator",
    kind,
    template: [templateLiteral("|")],
    preflight: ({ context }) => (context.groupDepth > 0 === (kind === "group") ? "accept" : "skip"),
  };
  return {
    syntax,
    isComplete: true,
    createToken: (context: TokenContext) => {
      // The alternative that ends here makes room for the next one.
      context.state.tables.parentStack.pop();
      return createToken(context);
    },
  };
}

export function alternatorTokenizer(): TokenizerDefinition {
  const inPattern = alternatorForm("pattern", createPatternAlternatorToken);
  const inGroup = alternatorForm("group", createGroupAlternatorToken);
  return {
    syntax: [inPattern.syntax, inGroup.syntax],
    preflight: outsideCharClass,
    tokenizer: (scanner, state) => {
      if (!scanner.eatChar("|")) return undefined;
      return state.context.groupDepth > 0 ? inGroup : inPattern;
    },
  };
}
