import { firstCharacterSet, type TokenizerDefinition } from "./templates.ts";

/** A grammar's definitions by the character that a text begins with, each list in the grammar's order. */
interface Candidates {
  byCharacter: ReadonlyMap<string, readonly TokenizerDefinition[]>;
  /** For a character that no definition names. */
  others: readonly TokenizerDefinition[];
}

const knownCandidates = new WeakMap<readonly TokenizerDefinition[], Candidates>();

/** The definitions that can read a text with the given first character. Asking only these makes parsing quick. */
export function listCandidates(
  definitions: readonly TokenizerDefinition[],
  firstCharacter: string,
): readonly TokenizerDefinition[] {
  let candidates = knownCandidates.get(definitions);
  if (!candidates) {
    candidates = sortByFirstCharacter(definitions);
    knownCandidates.set(definitions, candidates);
  }
  return candidates.byCharacter.get(firstCharacter) ?? candidates.others;
}

function sortByFirstCharacter(definitions: readonly TokenizerDefinition[]): Candidates {
  const entries = definitions.map((definition) => ({
    definition,
    characters: listFirstCharacters(definition),
  }));
  const listFor = (character: string) =>
    entries
      .filter(({ characters }) => characters?.has(character) ?? true)
      .map(({ definition }) => definition);
  const named = new Set(entries.flatMap(({ characters }) => [...(characters ?? [])]));
  return {
    byCharacter: new Map([...named].map((character) => [character, listFor(character)])),
    others: listFor(""),
  };
}

/** Nothing for a definition whose texts can begin with any character. */
function listFirstCharacters({
  syntax,
  firstCharacters,
}: TokenizerDefinition): ReadonlySet<string> | undefined {
  if (firstCharacters !== undefined) return new Set(firstCharacters);
  return syntax.length > 0 ? firstCharacterSet(syntax) : undefined;
}
