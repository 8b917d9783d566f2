import { t } from "@sievelab/translations";

/** Reads out a text of nothing but spaces and tabs, which a screen reader passes over. */
export function nameBlanks(text: string): string | undefined {
  if (!/^[ \t]+$/.test(text)) return undefined;
  return Array.from(text, (blank) => (blank === " " ? t("Space") : t("Tab"))).join(" ");
}
