import { createNamedCapturingGroupToken, getGroupName } from "../../families/groups/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { ParserState } from "../../frame/state.ts";
import type { TokenContext } from "../../frame/templates.ts";
import type { GroupToken, TokenResult } from "../../frame/tokens.ts";

/** The longest group name of each library, in code units. */
const nameLimits = { pcre: 32, pcre2: 128 } as const;

/** Opens a named group; the same name may come again under flag J and in the alternatives of a branch reset. */
export function createPcreNamedGroupToken(context: TokenContext): TokenResult<GroupToken> {
  const { state } = context;
  const subpattern = getGroupName(context);
  const groupNumber = state.status.captureGroupCount + 1;
  const isInBranchReset = state.context.branchResetDepth > 0;
  const limit = state.env.flavor === "pcre" ? nameLimits.pcre : nameLimits.pcre2;
  let error: ParserErrorCode | undefined;
  if (subpattern.length > limit) {
    error = ParserErrorCode.PCRE_GROUP_NAME_TOO_LONG;
  } else if (isInBranchReset && contradictsEarlierGroup(subpattern, groupNumber, state)) {
    error = ParserErrorCode.PCRE_GROUP_DUPLICATE_INDEX_NAME_MISMATCH;
  }
  return createNamedCapturingGroupToken(context, {
    groupNumber,
    subpattern,
    error,
    allowDuplicates: isInBranchReset || state.flags.current.includes("J"),
  });
}

/** Whether the name belongs to another number already, or the number to another name. */
function contradictsEarlierGroup(name: string, number: number, { tables }: ParserState): boolean {
  const earlierNumber = tables.subpatternByName.get(name);
  const earlierName = tables.subpatternByNumber[number];
  return (
    (earlierNumber !== undefined && earlierNumber !== number) ||
    (typeof earlierName === "string" && earlierName !== name)
  );
}
