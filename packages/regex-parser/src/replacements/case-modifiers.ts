import { fixedFormsTokenizer } from "../families/fixed-texts.ts";
import {
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
} from "../frame/templates.ts";
import {
  type CaseModifierToken,
  type ExtraFields,
  makeKindedTokenResult,
  type TokenResult,
} from "../frame/tokens.ts";

type CaseModifierKind = CaseModifierToken["kind"];

/** Builds the token of a case modifier and puts a lasting case in force. */
function createCaseModifierToken(
  kind: CaseModifierKind,
  context: TokenContext,
  fields: ExtraFields<"case-modifier"> = {},
): TokenResult<CaseModifierToken> {
  const { state } = context;
  if (kind === "uppercase" || kind === "lowercase") state.transformer = { textCase: kind };
  else if (kind === "end") state.transformer = { textCase: undefined };
  return makeKindedTokenResult("case-modifier", kind, context, { matchLength: 0, ...fields });
}

function modifierTokenizer(kinds: Record<string, CaseModifierKind>): TokenizerDefinition {
  return fixedFormsTokenizer(
    Object.entries(kinds).map(([text, kind]) => ({
      syntax: { type: "case-modifier", kind, template: [templateLiteral(text)] },
      createToken: (context) => createCaseModifierToken(kind, context),
    })),
  );
}

/** Reads the modifiers that last until the next one. */
export function caseModifierTokenizer(): TokenizerDefinition {
  return modifierTokenizer({ "\\U": "uppercase", "\\L": "lowercase", "\\E": "end" });
}

/** Reads the modifiers of the next character alone. */
export function oneShotCaseModifierTokenizer(): TokenizerDefinition {
  return modifierTokenizer({ "\\u": "oneshot-uppercase", "\\l": "oneshot-lowercase" });
}
