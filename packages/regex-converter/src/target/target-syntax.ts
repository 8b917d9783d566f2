import {
  type GrammarDefinition,
  getLiteralPrefix,
  type KindOf,
  listGrammarDefinitions,
  type ParserMode,
  passesPreflights,
  type RegexFlavor,
  type StateView,
  type SyntaxTemplate,
  type TemplateElement,
  type TokenType,
} from "@sievelab/regex-parser";

/** The texts for the slots of a form, by name. */
export type SlotValues = Readonly<Record<string, string | undefined>>;

interface GrammarEntry {
  definition: GrammarDefinition;
  syntax: SyntaxTemplate;
}

const knownEntries = new Map<string, readonly GrammarEntry[]>();

function listEntries(mode: ParserMode, flavor: RegexFlavor): readonly GrammarEntry[] {
  const key = `${mode} ${flavor}`;
  let entries = knownEntries.get(key);
  if (!entries) {
    entries = listGrammarDefinitions(mode, flavor).flatMap((definition) =>
      definition.syntax.map((syntax) => ({ definition, syntax })),
    );
    knownEntries.set(key, entries);
  }
  return entries;
}

/** Every form that a flavour's patterns, or its replacements, can have, in the grammar's order. */
export function listSyntax(flavor: RegexFlavor, mode: ParserMode = "regex"): SyntaxTemplate[] {
  return listEntries(mode, flavor).map(({ syntax }) => syntax);
}

/** The marks that may follow a quantifier: "?" and "+", as far as the flavour has them. */
export function listQuantifierModifiers(flavor: RegexFlavor): ReadonlySet<string> {
  return new Set(
    listEntries("regex", flavor).flatMap(({ definition, syntax }) =>
      syntax.type === "quantifier-modifier"
        ? getLiteralPrefix(syntax)
        : (definition.quantifierModifiers ?? []),
    ),
  );
}

type SyntaxOf<T extends TokenType> = Extract<SyntaxTemplate, { type: T }>;

const knownSyntax = new WeakMap<StateView, Map<boolean, readonly SyntaxTemplate[]>>();

/** The forms that the target's grammar accepts in a place, inside or outside a class as asked. */
function listSyntaxAt(
  state: StateView,
  insideClass = state.context.charClassDepth > 0,
): readonly SyntaxTemplate[] {
  const known = knownSyntax.get(state) ?? new Map<boolean, readonly SyntaxTemplate[]>();
  knownSyntax.set(state, known);
  let syntax = known.get(insideClass);
  if (!syntax) {
    const { mode, flavor } = state.env;
    const place: StateView = {
      ...state,
      context: { ...state.context, charClassDepth: insideClass ? 1 : 0 },
    };
    syntax = listEntries(mode, flavor)
      .filter((entry) => passesPreflights(entry.definition, entry.syntax, place))
      .map((entry) => entry.syntax);
    known.set(insideClass, syntax);
  }
  return syntax;
}

/** The forms of one type in a place. */
export function listFormsAt<T extends TokenType>(
  state: StateView,
  type: T,
  insideClass?: boolean,
): SyntaxOf<T>[] {
  return listSyntaxAt(state, insideClass).filter(
    (syntax): syntax is SyntaxOf<T> => syntax.type === type,
  );
}

/** Writes a form with values in its slots, up to its body; nothing when a value is missing. */
export function renderTemplate(
  template: readonly TemplateElement[],
  values: SlotValues,
): string | undefined {
  let text = "";
  for (const element of template) {
    const part = renderElement(element, values);
    if (part === undefined) return undefined;
    text += part;
  }
  return text;
}

function renderElement(element: TemplateElement, values: SlotValues): string | undefined {
  switch (element.type) {
    case "literal":
      return element.consume ? element.value : "";
    case "slot":
      return values[element.name];
    case "cursor":
      return "";
    case "repeat": {
      if (element.min > 1) return undefined;
      if (element.max === 0) return "";
      return renderTemplate(element.nodes, values) ?? (element.min === 0 ? "" : undefined);
    }
    case "choice":
      for (const alternative of element.alternatives) {
        const text = renderTemplate(alternative, values);
        if (text !== undefined) return text;
      }
      return undefined;
  }
}

/** Every text that some of the forms give, in their order. */
export function renderAll(
  forms: readonly SyntaxTemplate[],
  values: SlotValues = {},
): { text: string; syntax: SyntaxTemplate }[] {
  return forms.flatMap((syntax) => {
    const text = renderTemplate(syntax.template, values);
    return text === undefined ? [] : [{ text, syntax }];
  });
}

/** The form that gives the preferred text, else the first one that can be written at all. */
export function pickSyntax(
  forms: readonly SyntaxTemplate[],
  values: SlotValues,
  preferred?: string,
): { text: string; syntax: SyntaxTemplate } | undefined {
  let first: { text: string; syntax: SyntaxTemplate } | undefined;
  for (const syntax of forms) {
    const text = renderTemplate(syntax.template, values);
    if (text === undefined) continue;
    if (preferred === undefined || text === preferred) return { text, syntax };
    first ??= { text, syntax };
  }
  return first;
}

/** The texts around the body of a group. */
interface GroupTexts {
  opening: string;
  closing: string;
}

/** The ways in which the target writes a group of a kind in a place. */
export function listGroupTexts(
  state: StateView,
  kind: KindOf<"group">,
  values: SlotValues = {},
): GroupTexts[] {
  const forms = listFormsAt(state, "group", false).filter((syntax) => syntax.kind === kind);
  return renderAll(forms, values).map(({ text, syntax }) => ({
    opening: text,
    closing: getClosingText(syntax),
  }));
}

/** The first of these ways. */
export function getGroupTexts(
  state: StateView,
  kind: KindOf<"group">,
  values?: SlotValues,
): GroupTexts | undefined {
  return listGroupTexts(state, kind, values)[0];
}

/**
 * Writes an atomic group where the target has none: no engine goes back into a lookahead, and a reference takes what the
 * lookahead has seen.
 */
export function emulateAtomicGroup(state: StateView, name: string): GroupTexts | undefined {
  const around = getGroupTexts(state, "non-capturing");
  const ahead = getGroupTexts(state, "positive-lookahead");
  const group = getGroupTexts(state, "named-capturing", { name });
  const references = listFormsAt(state, "backreference", false);
  const reference = pickSyntax(
    references.filter(({ kind }) => kind === "named"),
    { name, reference: name },
  );
  if (!around || !ahead || !group || !reference) return undefined;
  return {
    opening: around.opening + ahead.opening + group.opening,
    closing: group.closing + ahead.closing + reference.text + around.closing,
  };
}

/** What stands behind the body of a form. */
export function getClosingText({ template }: SyntaxTemplate): string {
  return template
    .map((element) => (element.type === "literal" && !element.consume ? element.value : ""))
    .join("");
}
