import { LANGUAGES, type LanguageKey } from "@sievelab/translations";
import { OFFERED_LANGUAGES } from "./load-language.ts";

function draw(letter: string): string {
  const context = new OffscreenCanvas(24, 24).getContext("2d");
  if (!context) return letter;
  context.font = "16px sans-serif";
  context.fillText(letter, 2, 18);
  return context.getImageData(0, 0, 24, 24).data.join();
}

/** The names of these languages can be written with a Korean font, but not their texts. */
const ownLetters: Partial<Record<LanguageKey, string>> = { CHINESE: "这们", JAPANESE: "変検" };

/** Letters that no font has are all drawn as the same box. */
function hasFont(key: LanguageKey): boolean {
  const letters = ownLetters[key] ?? LANGUAGES[key].nativeName;
  const [first = "", second = ""] = letters.match(/\p{L}/gu) ?? [];
  return draw(first) !== draw(second);
}

let shownLanguages: LanguageKey[] | undefined;

/** The languages that the user can choose and read: those whose letters this computer has, and the present one. */
export function getShownLanguages(): readonly LanguageKey[] {
  const { lang } = document.documentElement;
  shownLanguages ??= OFFERED_LANGUAGES.filter(
    (key) => LANGUAGES[key].browserLanguageCode === lang || hasFont(key),
  );
  return shownLanguages;
}
