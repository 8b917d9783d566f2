import { readFileSync } from "node:fs";
import { join } from "node:path";
import { isRecord } from "@sievelab/shared";
import { type Catalog, LANGUAGES, updateTranslations } from "@sievelab/translations";

const files = new Map(Object.entries(LANGUAGES).map(([key, { file }]) => [key, file]));
let currentLanguage = "ENGLISH";

/** Switches the language of menus and dialogs; it stays as it is when the texts cannot be read. */
export function changeNativeLanguage(language: string, pagesFolder: string): void {
  const file = files.get(language);
  if (language === currentLanguage || file === undefined) return;
  updateTranslations(language === "ENGLISH" ? {} : readCatalog(file, pagesFolder));
  currentLanguage = language;
}

/** Finds a catalog among the built pages, whose file names change with their content. */
function readCatalog(file: string, pagesFolder: string): Catalog {
  const manifest = readRecord(join(pagesFolder, "static/manifest.json"));
  const path = manifest[`assets/${file}?url`];
  if (typeof path !== "string") throw new Error(`The pages have no texts of ${file}.`);
  const texts = Object.entries(readRecord(join(pagesFolder, path)));
  return Object.fromEntries(
    texts.filter((entry): entry is [string, string] => typeof entry[1] === "string"),
  );
}

function readRecord(path: string): Record<string, unknown> {
  const value: unknown = JSON.parse(readFileSync(path, "utf8"));
  if (!isRecord(value)) throw new Error(`${path} holds no record.`);
  return value;
}
