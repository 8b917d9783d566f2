/*
 * Indexes the forms of a grammar by type and by the fixed text they begin with, so that text
 * around the cursor can be looked up directly. An index is built on the first request for a mode
 * and flavor and shared by later callers, so its contents must not be changed.
 */
import {
  type GrammarDefinition,
  getLiteralPrefix,
  listGrammarDefinitions,
  type ParserMode,
  type RegexFlavor,
  type SyntaxTemplate,
  type TokenType,
} from "@sievelab/regex-parser";

/** A form of a grammar, with the definition that says when it applies. */
export interface SyntaxEntry {
  definition: GrammarDefinition;
  syntax: SyntaxTemplate;
}

/** The forms of a grammar, in its order. */
export interface SyntaxRegistry {
  entries: readonly SyntaxEntry[];
  entriesByType: ReadonlyMap<TokenType, readonly SyntaxEntry[]>;
  /** By all of the fixed text with which a form begins. */
  entriesByPrefix: ReadonlyMap<string, readonly SyntaxEntry[]>;
  /** By each beginning of that text. */
  entriesByTypedPrefix: ReadonlyMap<string, readonly SyntaxEntry[]>;
  maximumPrefixLength: number;
}

const registries = new Map<string, SyntaxRegistry>();

export function getSyntaxRegistry(mode: ParserMode, flavor: RegexFlavor): SyntaxRegistry {
  const key = `${mode} ${flavor}`;
  let registry = registries.get(key);
  if (!registry) {
    registry = createRegistry(listGrammarDefinitions(mode, flavor));
    registries.set(key, registry);
  }
  return registry;
}

/**
 * Grouping keeps the order of the definitions within each key. A form without fixed text is filed
 * under "" by full prefix, but is absent from the typed prefixes. The maximum length bounds how
 * many characters a lookup has to try.
 */
function createRegistry(definitions: readonly GrammarDefinition[]): SyntaxRegistry {
  const entries = definitions.flatMap((definition) =>
    definition.syntax.map((syntax) => ({ definition, syntax })),
  );
  const prefixes = entries.map(({ syntax }) => getLiteralPrefix(syntax));
  return {
    entries,
    entriesByType: group(entries, ({ syntax }) => [syntax.type]),
    entriesByPrefix: group(entries, ({ syntax }) => [getLiteralPrefix(syntax)]),
    entriesByTypedPrefix: group(entries, ({ syntax }) => listBeginnings(getLiteralPrefix(syntax))),
    maximumPrefixLength: Math.max(...prefixes.map(({ length }) => length)),
  };
}

/**
 * For "(?<" this gives "(", "(?" and "(?<", so a form is found after its first character; an empty
 * text gives nothing.
 */
function listBeginnings(text: string): string[] {
  return Array.from(text, (_, index) => text.slice(0, index + 1));
}

function group<Key>(
  entries: readonly SyntaxEntry[],
  getKeys: (entry: SyntaxEntry) => readonly Key[],
): ReadonlyMap<Key, readonly SyntaxEntry[]> {
  const groups = new Map<Key, SyntaxEntry[]>();
  for (const entry of entries) {
    for (const key of getKeys(entry)) {
      const members = groups.get(key);
      if (members) members.push(entry);
      else groups.set(key, [entry]);
    }
  }
  return groups;
}
