import { t } from "@sievelab/translations";

/** Four digits of the year, two of everything else; the hours go to 23. */
const DATE_TIME_FORMAT = "YYYY-MM-DD HH:mm";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** In milliseconds; months and years are those of the average. */
const relativeUnits = [
  ["year", 365.25 * DAY],
  ["month", 30.4375 * DAY],
  ["day", DAY],
  ["hour", HOUR],
  ["minute", MINUTE],
] as const;

type DateValue = Date | string | number;

/** Writes a date in local time. The format may hold YYYY, MM, DD, HH, mm and ss; null gives "". */
export function formatDate(value: DateValue | null, format = DATE_TIME_FORMAT): string {
  if (value === null) return "";
  const date = new Date(value);
  const parts: Record<string, number> = {
    YYYY: date.getFullYear(),
    MM: date.getMonth() + 1,
    DD: date.getDate(),
    HH: date.getHours(),
    mm: date.getMinutes(),
    ss: date.getSeconds(),
  };
  return format.replace(/YYYY|MM|DD|HH|mm|ss/g, (name) =>
    String(parts[name]).padStart(name.length, "0"),
  );
}

/** Writes how far a date lies from now, such as "3 days ago"; null gives "". */
export function formatRelativeTime(value: DateValue | null): string {
  if (value === null) return "";
  const distance = new Date(value).getTime() - Date.now();
  const unit = relativeUnits.find(([, length]) => Math.abs(distance) >= length);
  if (!unit) return t("just now");
  const [name, length] = unit;
  // It stands in sentences of the page's language.
  const language = typeof document === "undefined" ? "en" : document.documentElement.lang;
  return new Intl.RelativeTimeFormat(language).format(Math.trunc(distance / length), name);
}
