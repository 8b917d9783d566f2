import { type TextKey, t } from "./translate.ts";

const ordinals: readonly TextKey[] = ["{1}th", "{1}st", "{1}nd", "{1}rd"];

/** Writes a place in an order: 1st, 2nd, 3rd, 4th, or as another language has them. */
export function formatOrdinal(place: number): string {
  const isTeen = Math.trunc(place / 10) % 10 === 1;
  return t((!isTeen && ordinals[place % 10]) || "{1}th", place);
}
