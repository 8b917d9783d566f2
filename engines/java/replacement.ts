/** A piece of a replacement: text as it stands, or the number of a group whose text goes there. */
export type ReplacementPart = string | number;

/** Reads the syntax of `Matcher.appendReplacement`: `$1`, `${name}`, and a backslash before anything else. */
export function parseReplacement(
  replacement: string,
  groupCount: number,
  groupNames: ReadonlyMap<string, number>,
): ReplacementPart[] {
  const parts: ReplacementPart[] = [];
  const token = /\\([\s\S]?)|\$(?:(\d+)|\{([A-Za-z0-9]*)(\}?)|([\s\S]?))|[^\\$]+/gy;
  for (const match of replacement.matchAll(token)) {
    const [text, escaped, digits, name, brace, other] = match;
    if (escaped !== undefined) {
      if (escaped === "") throw new Error("character to be escaped is missing");
      parts.push(escaped);
    } else if (digits !== undefined) {
      parts.push(...numberedGroup(digits, groupCount));
    } else if (name !== undefined) {
      parts.push(namedGroup(name, brace === "}", groupNames));
    } else if (other !== undefined) {
      const detail = other === "" ? ": group index is missing" : "";
      throw new Error(`Illegal group reference${detail}`);
    } else {
      parts.push(text);
    }
  }
  return parts;
}

/** The first digit always belongs to the number, the next ones as long as there is such a group. */
function numberedGroup(digits: string, groupCount: number): ReplacementPart[] {
  let group = Number(digits[0]);
  if (group >= groupCount) throw new Error(`No group ${group}`);
  let length = 1;
  for (; length < digits.length; length++) {
    const longer = group * 10 + Number(digits[length]);
    if (longer >= groupCount) break;
    group = longer;
  }
  return [group, digits.slice(length)];
}

function namedGroup(
  name: string,
  isClosed: boolean,
  groupNames: ReadonlyMap<string, number>,
): number {
  if (name === "") throw new Error("named capturing group has 0 length name");
  if (!isClosed) throw new Error("named capturing group is missing trailing '}'");
  if (/^\d/.test(name))
    throw new Error(`capturing group name {${name}} starts with digit character`);
  const group = groupNames.get(name);
  if (group === undefined) throw new Error(`No group with name {${name}}`);
  return group;
}
