import { useMemo } from "react";

type NumberFormat = Intl.NumberFormatOptions;

export const ONE_DECIMAL_FORMAT: NumberFormat = {
  minimumFractionDigits: 1,
  maximumFractionDigits: 1,
};

export const PERCENT_FORMAT: NumberFormat = {
  style: "percent",
  minimumFractionDigits: 0,
  maximumFractionDigits: 1,
};

const durationFormat: NumberFormat = { maximumFractionDigits: 2 };

/** Numbers are written as the words around them, and as the user's country writes that language. */
function getPageLocale(): string {
  const language = typeof document === "undefined" ? "en" : document.documentElement.lang;
  const isSpoken = (tag: string) => tag.split("-")[0] === language;
  return globalThis.navigator?.languages?.find(isSpoken) ?? (language || "en");
}

/** Makes a function that writes numbers, whole ones unless the options say otherwise; null as "". */
export function createNumberFormatter(
  locale: string = getPageLocale(),
  options?: NumberFormat,
): (value: number | null) => string {
  const { format } = new Intl.NumberFormat(locale, {
    minimumFractionDigits: 0,
    maximumFractionDigits: 0,
    useGrouping: true,
    // Arabic digits would turn a range such as 4–7 around: the browser writes them from right to left.
    numberingSystem: "latn",
    ...options,
  });
  return (value) => (value === null ? "" : format(value));
}

/** Gives a formatter for the page's language, the same one for the same record of options. */
export function useNumberFormat(options?: NumberFormat): (value: number | null) => string {
  return useMemo(() => createNumberFormatter(undefined, options), [options]);
}

/** Milliseconds outside these bounds are only said to be below or above them. */
interface DurationBounds {
  min?: number;
  max?: number;
}

/** Makes a function that writes milliseconds in the unit that suits them. */
export function createDurationFormatter(
  { min = -Infinity, max = Infinity }: DurationBounds = {},
  locale?: string,
): (milliseconds: number) => string {
  const format = createNumberFormatter(locale, durationFormat);

  function write(milliseconds: number): string {
    if (milliseconds >= 1000) return `${format(milliseconds / 1000)} s`;
    if (milliseconds < 1) return `${format(milliseconds * 1000)} μs`;
    return `${format(milliseconds)} ms`;
  }

  return (milliseconds) => {
    if (milliseconds < min) return `< ${write(min)}`;
    if (milliseconds > max) return `> ${write(max)}`;
    return write(milliseconds);
  };
}

/** Gives a formatter of milliseconds for the page's language. */
export function useDurationFormatter({
  min,
  max,
}: DurationBounds = {}): (milliseconds: number) => string {
  return useMemo(() => createDurationFormatter({ min, max }), [min, max]);
}
