import { readFileSync } from "node:fs";
import { join } from "node:path";
import { isRecord } from "@sievelab/shared";
import { type Catalog, updateTranslations } from "@sievelab/translations";

/** The file of each language's texts; English needs none. */
const CATALOG_FILES = new Map([
  ["ENGLISH", "english.json"],
  ["DUTCH", "dutch.json"],
  ["FRENCH", "french.json"],
  ["GERMAN", "german.json"],
  ["CHINESE", "zh.json"],
  ["SWEDISH", "sv.json"],
  ["SPANISH", "spanish.json"],
  ["PORTUGUESE", "pt_BR.json"],
  ["RUSSIAN", "ru.json"],
  ["ROMANIAN", "ro.json"],
  ["ITALIAN", "it.json"],
  ["HINDI", "hi.json"],
  ["INDONESIAN", "id.json"],
  ["JAPANESE", "ja.json"],
  ["POLISH", "pl.json"],
  ["TURKISH", "tr.json"],
  ["KOREAN", "ko.json"],
  ["VIETNAMESE", "vi.json"],
]);

let currentLanguage = "ENGLISH";

/** Switches the language of menus and dialogs; it stays as it is when the texts cannot be read. */
export function changeNativeLanguage(language: string, pagesFolder: string): void {
  const file = CATALOG_FILES.get(language);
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
