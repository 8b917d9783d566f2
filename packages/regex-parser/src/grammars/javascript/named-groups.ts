import { createNamedCapturingGroupToken, getGroupName } from "../../families/groups/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { TokenContext } from "../../frame/templates.ts";
import type { GroupToken, Token, TokenResult } from "../../frame/tokens.ts";

/** Opens a named group; its name may return in another alternative, where only one of the two can match. */
export function createJavaScriptNamedGroupToken(context: TokenContext): TokenResult<GroupToken> {
  const { env, tables } = context.state;
  const subpattern = getGroupName(context);
  const allowDuplicates = env.featureFlags.duplicateNamedSubpatterns === true;
  const earlier = tables.tokenBySubpattern.get(subpattern);
  const isDuplicate =
    context.isComplete &&
    allowDuplicates &&
    earlier !== undefined &&
    !inSiblingAlternatives(tables.parentStack.at(-1), earlier.parent);
  return createNamedCapturingGroupToken(context, {
    subpattern,
    allowDuplicates,
    error: isDuplicate ? ParserErrorCode.GROUP_NAME_DUPLICATE : undefined,
  });
}

/** Whether two tokens lie in different alternatives of the innermost group, or of the pattern, around both. */
function inSiblingAlternatives(a: Token | undefined, b: Token | undefined): boolean {
  const chainOfA = listAncestry(a);
  const chainOfB = listAncestry(b);
  const fork = chainOfA.findIndex((token, depth) => token !== chainOfB[depth]);
  const branchOfA = chainOfA[fork];
  const branchOfB = chainOfB[fork];
  return (
    branchOfA?.type === "alternator" &&
    branchOfB?.type === "alternator" &&
    branchOfA.parent === branchOfB.parent
  );
}

/** Lists a token and everything around it, outermost first. */
function listAncestry(token: Token | undefined): Token[] {
  const chain: Token[] = [];
  for (let next = token; next; next = next.parent) chain.push(next);
  return chain.reverse();
}
