import { checkAfterPass } from "../../families/checks.ts";
import { fixedFormsTokenizer } from "../../families/fixed-texts.ts";
import {
  createGroupToken,
  createLookaroundToken,
  fixedGroupTokenizer,
  groupTemplate,
} from "../../families/groups/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isIntegerString, type RegexScanner } from "../../frame/scanner.ts";
import { type ParserState, updateStatus } from "../../frame/state.ts";
import {
  getSlots,
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateCursor,
  templateLiteral,
} from "../../frame/templates.ts";
import {
  type GroupKind,
  type GroupToken,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";
import { createPcre2LookbehindToken } from "./lookbehinds.ts";
import { resolveGroupNumber } from "./references.ts";
import { listSlots, referenceListSlot } from "./subroutines.ts";

type GroupForm<K extends GroupKind> = SyntaxTemplate<"group"> & { kind: K };

function groupForms<K extends GroupKind>(kind: K, openings: readonly string[]): GroupForm<K>[] {
  return openings.map((opening) => groupTemplate(kind, opening));
}

/** Lookaheads in words, and those that keep their alternatives open. */
export const alphaLookaheads = [
  ...groupForms("negative-lookahead", ["(*nla:", "(*negative_lookahead:"]),
  ...groupForms("positive-lookahead", ["(*pla:", "(*positive_lookahead:"]),
  ...groupForms("non-atomic-positive-lookahead", [
    "(?*",
    "(*napla:",
    "(*non_atomic_positive_lookahead:",
  ]),
];

/** Lookbehinds in words, and those that keep their alternatives open. */
export const alphaLookbehinds = [
  ...groupForms("negative-lookbehind", ["(*nlb:", "(*negative_lookbehind:"]),
  ...groupForms("positive-lookbehind", ["(*plb:", "(*positive_lookbehind:"]),
  ...groupForms("non-atomic-positive-lookbehind", [
    "(?<*",
    "(*naplb:",
    "(*non_atomic_positive_lookbehind:",
  ]),
];

/** Reads the openers of groups that fixed texts open. */
function groupFormsTokenizer<K extends GroupKind>(
  forms: readonly GroupForm<K>[],
  createToken: (kind: K, context: TokenContext) => TokenResult<GroupToken>,
): TokenizerDefinition {
  return fixedFormsTokenizer(
    forms.map((syntax) => ({
      syntax,
      createToken: (context) => createToken(syntax.kind, context),
    })),
    outsideCharClass,
  );
}

/** Reads the opener of an atomic group in words. */
export function alphaAtomicGroupTokenizer(): TokenizerDefinition {
  return fixedGroupTokenizer("atomic", "(*atomic:");
}

/** Reads the openers of lookaheads in words and of those that keep their alternatives open. */
export function alphaLookaheadTokenizer(): TokenizerDefinition {
  return groupFormsTokenizer(alphaLookaheads, createLookaroundToken);
}

/** Reads the openers of lookbehinds in words and of those that keep their alternatives open. */
export function alphaLookbehindTokenizer(): TokenizerDefinition {
  return groupFormsTokenizer(alphaLookbehinds, createPcre2LookbehindToken);
}

/** Reads the opener of a group whose text must be of one script. */
export function scriptRunTokenizer(): TokenizerDefinition {
  const syntax = [
    ...groupForms("script-run", ["(*sr:", "(*script_run:"]),
    ...groupForms("atomic-script-run", ["(*asr:", "(*atomic_script_run:"]),
  ];
  return groupFormsTokenizer(syntax, createGroupToken);
}

/** Reads the opener of a group whose alternatives all number their groups from the same start. */
export function branchResetGroupTokenizer(): TokenizerDefinition {
  return fixedGroupTokenizer("branch-reset", "(?|", createBranchResetGroupToken);
}

/** Opens a group whose alternatives all number their groups from the same start. */
function createBranchResetGroupToken(context: TokenContext): TokenResult<GroupToken> {
  const { state } = context;
  const result = createGroupToken("branch-reset", context);
  state.context.branchResetDepth += 1;
  updateStatus(state, { branchResetGroupCount: state.status.branchResetGroupCount + 1 });
  return result;
}

/** Reads the opener of a group that only defines groups for calls. */
export function defineGroupTokenizer(): TokenizerDefinition {
  return fixedGroupTokenizer("define-structure", "(?(DEFINE)", createDefineGroupToken);
}

/** Opens a group that only defines groups. */
function createDefineGroupToken(context: TokenContext): TokenResult<GroupToken> {
  const { context: progress, tables } = context.state;
  const result = createGroupToken("define-structure", context, { matchLength: 0 });
  progress.inDEFINE = true;
  // A lookbehind around the definitions does not restrict them.
  tables.assertionScopeStack.push(result.token);
  progress.hasActiveLookbehind = false;
  return result;
}

/** Reads the opener of a group that matches inside what other groups have captured. */
export function scanSubstringTokenizer(): TokenizerDefinition {
  const syntax = ["(*scan_substring:", "(*scs:"].map(
    (opening): SyntaxTemplate<"group"> => ({
      type: "group",
      kind: "scan-substring",
      template: [
        templateLiteral(opening),
        templateLiteral("("),
        referenceListSlot("references"),
        templateLiteral(")"),
        templateCursor(),
        templateLiteral(")", { consume: false }),
      ],
    }),
  );
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer(scanner) {
      const match = syntax.find(
        ({ template: [opening] }) =>
          opening?.type === "literal" && scanner.matchString(opening.value),
      );
      if (!match) return undefined;
      const hasList = scanner.eatChar("(") !== undefined;
      const start = scanner.mark();
      let isRead = true;
      let isComplete = false;
      while (isRead && !isComplete) {
        isComplete = scanner.eatChar(")") !== undefined;
        isRead = !isComplete && eatReference(scanner);
        isRead = scanner.eatChar(",") !== undefined || isRead;
      }
      const end = scanner.mark() - (isComplete ? 1 : 0);
      const slots = hasList ? listSlots("references", scanner.string, start, end) : [];
      return { syntax: match, slots, isComplete, createToken: createScanSubstringToken };
    },
  };
}

const referencePattern = /[-+]?[0-9]+/y;

/** Reads a group's number, or its name in brackets or quotes, as a whole or not at all. */
function eatReference(scanner: RegexScanner): boolean {
  if (scanner.match(referencePattern)) return true;
  const start = scanner.mark();
  const closing = scanner.eatChar("<") ? ">" : scanner.eatChar("'");
  if (closing && scanner.eatIdentifierWord() !== undefined && scanner.eatChar(closing)) return true;
  scanner.reset(start);
  return false;
}

/** Opens a group that matches inside the captures of others; it counts as an assertion. */
function createScanSubstringToken(context: TokenContext): TokenResult<GroupToken> {
  const { state, isComplete } = context;
  const { context: progress, status, tables } = state;
  const references = getSlots(context, "references").map((item) =>
    isIntegerString(item) ? resolveGroupNumber(item, status.captureGroupCount) : item.slice(1, -1),
  );
  let error: ParserErrorCode | undefined;
  if (!isComplete) {
    error = ParserErrorCode.PCRE2_SCAN_SUBSTRING_REFERENCE_CLOSING_PARENTHESIS_MISSING;
  } else if (references.length === 0) {
    error = ParserErrorCode.GROUP_INCOMPLETE;
  }
  const result = createGroupToken("scan-substring", context, {
    references,
    matchLength: 0,
    error,
  });
  if (isComplete) {
    tables.assertionScopeStack.push(result.token);
    progress.hasActiveLookbehind = false;
    progress.insideAssertion = true;
  }
  return checkAfterPass(result, checkScanSubstringReferences);
}

/** After the pass: the groups to search in must exist. */
function checkScanSubstringReferences(token: GroupToken, { status, tables }: ParserState): void {
  for (const reference of token.references ?? []) {
    if (typeof reference === "string" && !tables.subpatternByName.has(reference)) {
      setTokenError(token, ParserErrorCode.PCRE2_SCAN_SUBSTRING_REFERENCE_NAME_UNKNOWN);
    } else if (
      typeof reference === "number" &&
      (reference < 1 || reference > status.captureGroupCount)
    ) {
      setTokenError(token, ParserErrorCode.PCRE2_SCAN_SUBSTRING_REFERENCE_NUMBER_OUT_OF_RANGE);
    }
  }
}
