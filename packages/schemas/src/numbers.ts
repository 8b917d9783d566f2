import * as v from "valibot";

/** A whole number from 1 that every JavaScript program reads back exactly. */
export const positiveIntegerSchema = v.pipe(v.number(), v.safeInteger(), v.minValue(1));

/** JSON can spell numbers that overflow to infinity, and writes infinity back as null. */
export const finiteNumberSchema = v.pipe(v.number(), v.finite());
