import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { Catalog } from "@sievelab/translations";
import { LANGUAGES } from "@sievelab/translations";
import { root } from "../run-step.mjs";

/** The catalogs of all languages beside English, by their file names. */
export function readCatalogs(): Map<string, Catalog> {
  const folder = join(root, "packages/translations/catalogs");
  const files = readdirSync(folder).filter((file) => file !== LANGUAGES.ENGLISH.file);
  return new Map(files.map((file) => [file, JSON.parse(readFileSync(join(folder, file), "utf8"))]));
}

/** What a translation has to keep as it is: placeholders, and code between backticks. */
const listFixedParts = (text: string) => [...new Set(text.match(/\{\d+\}|`[^`]+`/g))].sort();

/** Says what is wrong with a translation; null when nothing is. */
export function findFault(text: string, translation: string): string | null {
  if (translation.trim() === "") return "is empty";
  if (translation.includes(" // ")) return "has kept the note for translators";
  const [wanted, found] = [listFixedParts(text), listFixedParts(translation)];
  const lost = wanted.filter((part) => !found.includes(part));
  const added = found.filter((part) => !wanted.includes(part));
  if (lost.length > 0) return `has lost ${lost.join(" ")}`;
  return added.length > 0 ? `has ${added.join(" ")} too much` : null;
}

/** Lists what a catalog lacks, what it holds for nobody, and which translations have a fault. */
export function checkCatalog(catalog: Catalog, texts: Iterable<string>) {
  const wanted = new Set(texts);
  const has = (text: string) => Object.hasOwn(catalog, text);
  return {
    missing: [...wanted].filter((text) => !has(text)),
    unused: Object.keys(catalog).filter((text) => !wanted.has(text)),
    faults: [...wanted].flatMap((text) => {
      const fault = has(text) ? findFault(text, catalog[text]!) : null;
      return fault ? [`${JSON.stringify(text)} ${fault}`] : [];
    }),
  };
}
