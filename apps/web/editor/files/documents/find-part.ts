import { parseXml } from "./parse-xml.ts";

/**
 * Finds the part of an Office document that has a relation to another part, or to the document itself,
 * whose name is empty. `relations` holds the files that list them, by their names.
 */
export function findPart(
  relations: Record<string, Uint8Array>,
  name: string,
  relation: string,
): string | undefined {
  const list = relations[name.replace(/[^/]*$/, "_rels/$&.rels")];
  if (!list) return undefined;
  const found = Array.from(parseXml(list).getElementsByTagNameNS("*", "Relationship")).find(
    (element) => element.getAttribute("Type")?.endsWith(`/${relation}`),
  );
  const target = found?.getAttribute("Target");
  // Addresses are relative to the part.
  return target ? decodeURI(new URL(target, `file:///${name}`).pathname.slice(1)) : undefined;
}
