import { characterTableRegistry } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  applyModifierString,
  type FlagChange,
  flagLineTerminators,
  resolveUnicodeConfig,
} from "../../frame/flags.ts";
import type { RegexScanner } from "../../frame/scanner.ts";
import {
  getLiteralPrefix,
  getSlotText,
  outsideCharClass,
  type SyntaxTemplate,
  type TemplateElement,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateCursor,
  templateLiteral,
  templateOptional,
  templateSlot,
} from "../../frame/templates.ts";
import {
  type ExtraFields,
  type GroupToken,
  type InlineModifierToken,
  makeTokenResult,
  type TokenResult,
} from "../../frame/tokens.ts";
import { createGroupToken } from "../groups/index.ts";

/** Which flag texts a modifier form accepts. */
export interface ModifierOptions {
  /** The character table of the flag names, which can be longer than one letter. */
  registryKey: string;
  /** "-" and flags to turn off. */
  allowFlagRemoval?: boolean;
  /** "^" right after "(?". */
  allowReset?: boolean;
  /** Neither a flag nor a hyphen. */
  allowEmptyFlags?: boolean;
  /** A hyphen without any flag. */
  allowLoneHyphen?: boolean;
  /** Flags and then a hyphen without any. */
  allowDanglingHyphen?: boolean;
  allowMultipleHyphens?: boolean;
  tokenFn?: TokenFunction;
}

/** Reads the flags behind "(?" and says whether the form accepts them. */
function scanModifierFlags(
  options: ModifierOptions,
  scanner: RegexScanner,
): "valid" | "valid-reset" | "invalid" {
  const names = characterTableRegistry.values(options.registryKey) ?? [];
  const eatFlags = () => {
    let found = false;
    while (scanner.matchOneOf(names)) found = true;
    return found;
  };

  if (options.allowReset && scanner.eatChar("^")) {
    eatFlags();
    return scanner.peek() === "-" ? "invalid" : "valid-reset";
  }

  const turnsOn = eatFlags();
  let hyphens = 0;
  let turnsOff = false;
  while (options.allowFlagRemoval && scanner.eatChar("-")) {
    hyphens += 1;
    if (eatFlags()) turnsOff = true;
  }
  if (hyphens === 0) return turnsOn || options.allowEmptyFlags ? "valid" : "invalid";
  if (hyphens > 1 && !options.allowMultipleHyphens) return "invalid";
  const allowsBareHyphen = turnsOn ? options.allowDanglingHyphen : options.allowLoneHyphen;
  return turnsOff || allowsBareHyphen ? "valid" : "invalid";
}

/** Puts the flags of a modifier's text in force. */
function applyModifierText(context: TokenContext): FlagChange {
  const { state, syntax } = context;
  const { flavor } = state.env;
  const flagSlot = syntax?.template.find((element) => element.type === "slot");
  const key = flagSlot?.source?.type === "registry" ? flagSlot.source.key : "";
  const change = applyModifierString(
    state.flags.current,
    getSlotText(context) ?? "",
    characterTableRegistry.values(key) ?? [],
    flavor,
    syntax !== undefined && getLiteralPrefix(syntax).endsWith("^"),
  );
  state.flags.current = change.flags;
  state.unicode = resolveUnicodeConfig(flavor, change.flags, state.unicode.overrides);
  state.tables.lineTerminators =
    flagLineTerminators(flavor, change.flags) ?? state.tables.lineTerminators;
  return change;
}

function duplicateError(change: FlagChange, allowDuplicates: boolean): ParserErrorCode | undefined {
  return change.hasDuplicateDefinitions && !allowDuplicates
    ? ParserErrorCode.FLAG_DUPLICATE_DEFINITION
    : undefined;
}

/** Changes the flags in force up to the end of the enclosing group, later alternatives included. */
export function createInlineModifierToken(
  context: TokenContext,
  extra: ExtraFields<"inline-modifier"> = {},
): TokenResult<InlineModifierToken> {
  const change = applyModifierText(context);
  const allowDuplicates = extra.allowDuplicates ?? true;
  return makeTokenResult("inline-modifier", context, {
    onFlags: change.added,
    offFlags: change.removed,
    matchLength: 0,
    ...extra,
    allowDuplicates,
    error: duplicateError(change, allowDuplicates) ?? extra.error,
  });
}

/** Opens a group whose body is read under changed flags; its close puts the old ones back. */
export function createModifierGroupToken(
  context: TokenContext,
  extra: ExtraFields<"group"> = {},
): TokenResult<GroupToken> {
  const change = applyModifierText(context);
  const allowDuplicates = extra.allowDuplicates ?? true;
  return createGroupToken("modifier", context, {
    onFlags: change.added,
    offFlags: change.removed,
    ...extra,
    allowDuplicates,
    error: extra.error ?? duplicateError(change, allowDuplicates),
  });
}

/** The forms of a modifier up to its closing text; the plain one first. */
function modifierTemplates(
  options: ModifierOptions,
  ending: readonly TemplateElement[],
): { plain: TemplateElement[]; reset: TemplateElement[] } {
  const {
    allowFlagRemoval = false,
    allowDanglingHyphen = false,
    allowLoneHyphen = false,
  } = options;
  const source = { type: "registry", key: options.registryKey } as const;
  const removal = templateOptional(
    templateLiteral("-"),
    templateSlot("disabled modifiers", {
      source,
      canBeEmpty: allowDanglingHyphen || allowLoneHyphen,
    }),
  );
  return {
    plain: [
      templateLiteral("(?"),
      templateSlot("modifiers", { source, canBeEmpty: allowFlagRemoval }),
      ...(allowFlagRemoval ? [removal] : []),
      ...ending,
    ],
    reset: [
      templateLiteral("(?"),
      templateLiteral("^"),
      templateSlot("modifiers", { source, canBeEmpty: true }),
      ...ending,
    ],
  };
}

function modifierTokenizer(
  options: ModifierOptions,
  closing: ")" | ":",
  plain: SyntaxTemplate,
  reset: SyntaxTemplate,
  createToken: TokenFunction,
): TokenizerDefinition {
  return {
    syntax: options.allowReset ? [plain, reset] : [plain],
    preflight: outsideCharClass,
    tokenizer: (scanner) => {
      if (!scanner.matchString("(?")) return undefined;
      const result = scanModifierFlags(options, scanner);
      if (result === "invalid" || !scanner.eatChar(closing)) return undefined;
      return { syntax: result === "valid" ? plain : reset, isComplete: true, createToken };
    },
  };
}

/** Reads `(?i)` and its like. */
export function inlineModifierTokenizer(options: ModifierOptions): TokenizerDefinition {
  const { plain, reset } = modifierTemplates(options, [templateLiteral(")")]);
  return modifierTokenizer(
    options,
    ")",
    { type: "inline-modifier", template: plain },
    { type: "inline-modifier", template: reset },
    options.tokenFn ?? ((context) => createInlineModifierToken(context)),
  );
}

/** Reads the opener of `(?i:...)` and its like. */
export function modifierGroupTokenizer(options: ModifierOptions): TokenizerDefinition {
  const { plain, reset } = modifierTemplates(options, [
    templateLiteral(":"),
    templateCursor(),
    templateLiteral(")", { consume: false }),
  ]);
  return modifierTokenizer(
    options,
    ":",
    { type: "group", kind: "modifier", template: plain },
    { type: "group", kind: "modifier", template: reset },
    options.tokenFn ?? ((context) => createModifierGroupToken(context)),
  );
}
