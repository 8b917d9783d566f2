import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { ParserState } from "../../frame/state.ts";
import type { TokenContext } from "../../frame/templates.ts";
import {
  type BackreferenceToken,
  isValidGroupNumber,
  setTokenError,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";
import { backtrackingError } from "../backtracking.ts";
import { MAX_DOTNET_GROUP_NUMBER } from "../conditionals/index.ts";
import { lowByte } from "../escapes/index.ts";
import { convertBackreferenceToOctal } from "./octal-fallback.ts";
import { createNumericBackreferenceToken } from "./reference-tokens.ts";

/** Builds a .NET reference by number, which can turn out to be an octal escape. */
export function createDotnetNumericBackreferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  const result = createNumericBackreferenceToken(context);
  const { token } = result;
  // An octal escape needs no backtracking, and a quantifier may follow it.
  if (isOctalCandidate(token, context.state) && token.error === backtrackingError(context.state)) {
    token.error = undefined;
  }
  return { ...result, revalidateFn: [validateDotnetBackreference] };
}

function isOctalCandidate({ string }: BackreferenceToken, { env }: ParserState): boolean {
  return env.mode === "regex" && /^\\[0-7]{2}[0-9]*$/.test(string);
}

/** After the pass, when named groups have their numbers: without its group, a reference is octal or an error. */
function validateDotnetBackreference(
  token: BackreferenceToken,
  state: ParserState,
): readonly Token[] | undefined {
  if (token.reference === undefined) return undefined;
  const groupNumber = Number(token.reference);
  if (groupNumber <= MAX_DOTNET_GROUP_NUMBER) {
    if (isValidGroupNumber(state, groupNumber)) {
      setTokenError(token, backtrackingError(state));
      return undefined;
    }
    if (isOctalCandidate(token, state)) {
      return convertBackreferenceToOctal(token, { maxLength: 3, normalizeCharCode: lowByte });
    }
  }
  setTokenError(token, ParserErrorCode.BACKREFERENCE_NUMBER_OUT_OF_RANGE);
  return undefined;
}
