import { type DeferredMessage, deferMessage, type TextKey, t } from "./translate.ts";

const ordinals: readonly TextKey[] = ["{1}th", "{1}st", "{1}nd", "{1}rd"];

/** A place in an order, to be written where it is shown: 1st, 2nd, 3rd, 4th, or as another language has them. */
export function deferOrdinal(place: number): DeferredMessage<number> {
  const isTeen = Math.trunc(place / 10) % 10 === 1;
  return deferMessage((!isTeen && ordinals[place % 10]) || "{1}th", place);
}

/** Writes a place in an order. */
export function formatOrdinal(place: number): string {
  const { template, values } = deferOrdinal(place);
  return t(template, ...values);
}
