import {
  getLiteralPrefix,
  isGolangEscapedLiteralValid,
  isJavaScriptIdentityEscapeValid,
  isRustEscapedLiteralValid,
  type StateView,
} from "@sievelab/regex-parser";
import { listFormsAt, renderAll, renderTemplate } from "./target-syntax.ts";

const namedEscapes: Readonly<Record<number, string>> = {
  7: "bell",
  8: "backspace",
  9: "tab",
  10: "line-feed",
  11: "vertical-tab",
  12: "form-feed",
  13: "carriage-return",
  27: "escape",
};

/** The forms of a character's number, and how many digits they take; those in braces take any number. */
const numericEscapes: readonly (readonly [prefix: string, digits: number])[] = [
  ["\\x", 2],
  ["\\x{", 0],
  ["\\u", 4],
  ["\\u{", 0],
  ["\\U", 8],
];

/**
 * The ways to write one character in a place of the target, the plainest first, or the most visible one.
 *
 * Which of them is read as that character shows only when the whole target has been parsed.
 */
export function listLiteralSpellings(
  character: string,
  state: StateView,
  { insideClass = state.context.charClassDepth > 0, isEscaped = false } = {},
): string[] {
  const escapes = listEscapes(character, state, insideClass);
  const hasNumbers = escapes.some((text) => text.startsWith("\\"));
  if (isEscaped && hasNumbers && !/^[ -~]$/.test(character)) return [...escapes, character];
  return [
    character,
    ...(acceptsBackslash(character, state, insideClass) ? [`\\${character}`] : []),
    ...escapes,
  ];
}

/** What has a meaning of its own somewhere in a pattern; blanks have one where free spacing ignores them. */
const metacharacters = "\\^$.*+?()[]{}|/-#\"'` ";

/** Writes a character so that it stands for itself wherever it is put; for texts that a rule makes up. */
export function spellLiteral(
  codePoint: number,
  state: StateView,
  insideClass = state.context.charClassDepth > 0,
): string | undefined {
  const character = String.fromCodePoint(codePoint);
  const isPrintable = codePoint >= 32 && codePoint < 127;
  const isPosixClass = insideClass && ["posix_ere", "posix_bre"].includes(state.env.flavor);
  const isBlank = character === " " && !state.flags.current.includes("x");
  if (isPosixClass && !"[]^-\\".includes(character)) return character;
  if (isPrintable && (isBlank || !metacharacters.includes(character))) return character;
  const [escaped] = listEscapes(character, state, insideClass);
  if (isPrintable && acceptsBackslash(character, state, insideClass)) return `\\${character}`;
  return escaped ?? (isPrintable && insideClass ? undefined : character);
}

/** Whether a backslash leaves a character what it is. */
function acceptsBackslash(character: string, state: StateView, insideClass: boolean): boolean {
  const text = `\\${character}`;
  if (!/^[!-/:-@[-^`{-~\s]$/.test(character)) return false;
  switch (state.env.flavor) {
    case "javascript":
      return isJavaScriptIdentityEscapeValid(text, state.flags.current, insideClass);
    case "rust":
      return isRustEscapedLiteralValid(text);
    case "golang":
      return isGolangEscapedLiteralValid(text);
    case "posix_ere":
      return insideClass ? character === "\\" : !"<>`'".includes(character);
    case "posix_bre":
      // A backslash makes operators of these.
      return insideClass ? character === "\\" : !"+?(){}|<>".includes(character);
    default:
      return true;
  }
}

/** The forms that name a character or give its number. */
function listEscapes(character: string, state: StateView, insideClass: boolean): string[] {
  const codePoint = character.codePointAt(0) ?? 0;
  const forms = listFormsAt(state, "text-escape", insideClass);
  const name = namedEscapes[codePoint];
  const named = forms.filter(({ kind }) => kind === name && (name !== "backspace" || insideClass));
  const hex = codePoint.toString(16).toUpperCase();
  const numeric = numericEscapes.flatMap(([prefix, digits]) => {
    const form = forms.find((syntax) => getLiteralPrefix(syntax) === prefix);
    if (!form || (digits > 0 && hex.length > digits)) return [];
    return renderTemplate(form.template, { hex: hex.padStart(digits, "0") }) ?? [];
  });
  // A delimiter can stand for itself when it is doubled, a character of POSIX brackets between dots.
  const doubled = renderAll(listFormsAt(state, "text", insideClass))
    .map(({ text }) => text)
    .filter((text) => text === character + character);
  const collating = forms.filter(({ kind }) => kind === "collating-element");
  return [
    ...renderAll(named).map(({ text }) => text),
    ...doubled,
    ...numeric,
    ...renderAll(collating, { name: character }).map(({ text }) => text),
  ];
}
