import type { CharacterTable } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  applyModifiers,
  type FlagChange,
  flagLineTerminators,
  resolveUnicodeConfig,
  splitFlagString,
} from "../../frame/flags.ts";
import {
  formReader,
  getLiteralPrefix,
  getSlot,
  outsideCharClass,
  type SlotReader,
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
  /** The names of the flags, which can be longer than one letter. */
  flags: CharacterTable;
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

/** Whether the form accepts its flags; those to turn off are absent without a hyphen. */
function acceptsFlags(options: ModifierOptions, on: string, off: string | undefined): boolean {
  if (off === undefined) return on !== "" || options.allowEmptyFlags === true;
  const allowsBareHyphen = on === "" ? options.allowLoneHyphen : options.allowDanglingHyphen;
  return /[^-]/.test(off) || allowsBareHyphen === true;
}

/** Puts the flags of a modifier's text in force. */
function applyModifierText(context: TokenContext): FlagChange {
  const { state, syntax } = context;
  const { flavor } = state.env;
  const flagSlot = syntax?.template.find((element) => element.type === "slot");
  const names = flagSlot?.source?.type === "table" ? flagSlot.source.values : [];
  const change = applyModifiers(
    state.flags.current,
    splitFlagString(getSlot(context, "modifiers") ?? "", names),
    splitFlagString((getSlot(context, "disabled modifiers") ?? "").replaceAll("-", ""), names),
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
  const source = { type: "table", values: options.flags } as const;
  const names = [...options.flags];
  const eatFlags: SlotReader = (scanner) => {
    while (scanner.matchOneOf(names)) {}
  };
  const eatDisabledFlags: SlotReader = (scanner, state) => {
    do eatFlags(scanner, state);
    while (options.allowMultipleHyphens && scanner.eatChar("-"));
  };
  const removal = templateOptional(
    templateLiteral("-"),
    templateSlot("disabled modifiers", eatDisabledFlags, {
      source,
      canBeEmpty: allowDanglingHyphen || allowLoneHyphen,
    }),
  );
  return {
    plain: [
      templateLiteral("(?"),
      templateSlot("modifiers", eatFlags, { source, canBeEmpty: allowFlagRemoval }),
      ...(allowFlagRemoval ? [removal] : []),
      ...ending,
    ],
    reset: [
      templateLiteral("(?"),
      templateLiteral("^"),
      templateSlot("modifiers", eatFlags, { source, canBeEmpty: true }),
      ...ending,
    ],
  };
}

function modifierTokenizer(
  options: ModifierOptions,
  plain: SyntaxTemplate,
  reset: SyntaxTemplate,
  createToken: TokenFunction,
): TokenizerDefinition {
  const syntax = options.allowReset ? [plain, reset] : [plain];
  const readForm = formReader(syntax, createToken);
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer: (scanner, state) => {
      const form = readForm(scanner, state);
      if (!form?.isComplete) return undefined;
      const [on = "", off] = scanner.textOf(form.slots);
      const isAccepted = form.syntax === reset || acceptsFlags(options, on, off);
      return isAccepted ? form : undefined;
    },
  };
}

/** Reads `(?i)` and its like. */
export function inlineModifierTokenizer(options: ModifierOptions): TokenizerDefinition {
  const { plain, reset } = modifierTemplates(options, [templateLiteral(")")]);
  return modifierTokenizer(
    options,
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
    { type: "group", kind: "modifier", template: plain },
    { type: "group", kind: "modifier", template: reset },
    options.tokenFn ?? ((context) => createModifierGroupToken(context)),
  );
}
