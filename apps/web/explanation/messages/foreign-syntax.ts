import {
  getFlavorFlags,
  getLiteralPrefix,
  getTokenAtOffset,
  isLookbehind,
  listGrammarDefinitions,
  ParserErrorCode,
  parseRegex,
  type RegexFlavor,
  type StateView,
  type SyntaxTemplate,
  type Token,
} from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import { getFlavorInfo, PARSER_FEATURE_FLAGS } from "../../engines/index.ts";
import {
  type ExplanationContent,
  messageContent as message,
} from "../content/explanation-content.ts";
import { adviseSpelling } from "./advice.ts";

/** What people bring along from a flavour that has more, by the type or the kind of its token. */
const names: Partial<Record<string, TextKey>> = {
  comment: "Comment",
  verb: "Verb",
  subroutine: "Subroutine",
  "unicode-property": "Unicode Property",
  "inline-modifier": "Modifier",
  // Groups.
  "positive-lookahead": "Positive Lookahead",
  "negative-lookahead": "Negative Lookahead",
  "positive-lookbehind": "Positive Lookbehind",
  "negative-lookbehind": "Negative Lookbehind",
  atomic: "Atomic Group",
  "branch-reset": "Branch Reset Group",
  conditional: "Conditional",
  modifier: "Modifier Group",
  "named-capturing": "Named Capturing Group",
  "non-capturing": "Non-Capturing Group",
  // Backreferences.
  named: "Named Backreference",
  numeric: "Numeric Backreference",
  relative: "Relative Backreference",
  // Quantifiers.
  lazy: "Lazy quantifier",
  possessive: "Possessive quantifier",
};

/** The errors of a flavour that reads a construct as something else. */
const possibleErrors = new Set<ParserErrorCode | undefined>([
  ParserErrorCode.QUANTIFIER_AFTER_GROUP_OPEN,
  ParserErrorCode.QUANTIFIER_TARGET_NOT_QUANTIFIABLE,
  ParserErrorCode.GROUP_NAME_MISSING,
  ParserErrorCode.REFERENCE_NAME_OR_NUMBER_MISSING,
  ParserErrorCode.ESCAPE_UNRECOGNIZED,
  ParserErrorCode.JAVASCRIPT_ESCAPE_IDENTITY_INVALID,
]);

/**
 * Names what the flavour of an erroneous token lacks, or how it writes that; null for other errors.
 *
 * PCRE2 has all that others may lack. So a text is a construct only if PCRE2 reads it as one, and a flavour
 * lacks it only if it has no form for it. Whatever else stands there is a slip.
 */
export function explainForeignSyntax(token: Token): ExplanationContent {
  if (!possibleErrors.has(token.error)) return null;
  const { flavor } = token.stateData.env;
  const construct = readAsPcre2(token);
  const name = construct?.isComplete && findName(construct, flavor);
  if (!name) return null;
  const spelling = findSpelling(construct, flavor);
  if (spelling === undefined) {
    return message("Not available in {1}: {2}", getFlavorInfo(flavor).label, message(name));
  }
  return spelling && adviseSpelling(flavor, construct.string, spelling);
}

const knownReadings = new WeakMap<StateView["env"], readonly Token[]>();

/** What PCRE2 has where another flavour found an error. */
function readAsPcre2({ position, stateData: { env, flags } }: Token): Token | undefined {
  let tokens = knownReadings.get(env);
  if (!tokens) {
    ({ tokens } = parseRegex(env.source, {
      flavor: "pcre2",
      flags: flags.initial.join(""),
      delimiter: env.delimiter,
      invalidFlagsBehavior: "sanitize",
    }));
    knownReadings.set(env, tokens);
  }
  return getTokenAtOffset(tokens, position.start).containingToken;
}

function findName(construct: Token, flavor: RegexFlavor): TextKey | undefined {
  const { type, kind, string } = construct;
  if (type === "quantifier") return names[construct.behavior];
  if (type === "group" && construct.isClosing) return undefined;
  if (type === "group" && construct.condition) {
    return isLookbehind(construct.condition) ? "Lookbehind conditional" : "Lookahead conditional";
  }
  if (isModifier(construct)) {
    if (lacksExtendedMode(string, flavor)) return "Extended: ignores white space and comments";
    if (!/[a-z]/i.test(string)) return undefined;
  }
  return names[type] ?? names[kind ?? ""];
}

/** How a flavour writes a construct: undefined when it lacks it, null when it writes it just so. */
function findSpelling(construct: Token, flavor: RegexFlavor): string | null | undefined {
  const { type, string, syntax } = construct;
  // Python has this form in replacements.
  if (flavor === "python" && type === "subroutine" && string.startsWith("\\g<")) {
    return typeof construct.reference === "number"
      ? `\\${construct.reference}`
      : `(?P=${construct.reference})`;
  }
  if (type === "quantifier") {
    return canRead(construct.behavior === "lazy" ? "a+?" : "a++", flavor) ? null : undefined;
  }
  if (isModifier(construct)) {
    // Some flavours set flags only for a group.
    const opening = string.replace(/[:)]$/, "");
    if (canRead(`${opening})`, flavor)) return null;
    if (canRead(`${opening}:a)`, flavor)) return `${opening}:...)`;
    return canRead("(?i:a)", flavor) && !lacksExtendedMode(string, flavor) ? null : undefined;
  }
  if (type === "group" && construct.condition && !canRead("(?(?=a)b)", flavor)) return undefined;

  const kind = construct.kind === "relative" ? "numeric" : construct.kind;
  const forms = listGrammarDefinitions("regex", flavor)
    .flatMap(({ syntax }) => syntax)
    .filter((form) => form.type === type && (form.kind ?? kind) === kind);
  const opening = syntax && getLiteralPrefix(syntax);
  if (forms.some((form) => getLiteralPrefix(form) === opening)) return null;
  return forms[0] && writeForm(forms[0], construct);
}

const isModifier = ({ type, kind }: Token) => type === "inline-modifier" || kind === "modifier";

function lacksExtendedMode(modifier: string, flavor: RegexFlavor): boolean {
  return modifier.includes("x") && !getFlavorFlags(flavor).getAvailable().has("x");
}

function canRead(regex: string, flavor: RegexFlavor): boolean {
  const options = { flavor, flags: "", featureFlags: PARSER_FEATURE_FLAGS };
  return !parseRegex(regex, options).patternError;
}

/** The text of a form up to what is inside, with the name or the number of a construct. */
function writeForm({ template }: SyntaxTemplate, construct: Token): string {
  const end = template.findIndex(({ type }) => type === "cursor");
  return template
    .slice(0, end < 0 ? undefined : end)
    .map((element) => (element.type === "literal" ? element.value : getGroupOf(construct)))
    .join("");
}

function getGroupOf(construct: Token): number | string | undefined {
  if (construct.type === "group") return construct.subpattern ?? construct.reference;
  return construct.type === "backreference" ? construct.reference : undefined;
}
