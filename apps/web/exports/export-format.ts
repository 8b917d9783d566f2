import { type TextKey, t } from "@sievelab/translations";
import type { SelectOption } from "../ui/index.ts";

interface ExportFile {
  /** In English; translated where it is shown. */
  label: TextKey;
  /** Without the dot. */
  extension: string;
  mimeType: string;
}

/** The formats in which results can be taken along. */
export const exportFormatFiles = {
  JSON: { label: "JSON", extension: "json", mimeType: "application/json" },
  JSON_LINES: { label: "JSON Lines", extension: "jsonl", mimeType: "application/jsonl" },
  CSV: { label: "CSV", extension: "csv", mimeType: "text/csv;charset=utf-8" },
  TEXT: { label: "Text", extension: "txt", mimeType: "text/plain;charset=utf-8" },
} as const satisfies Record<string, ExportFile>;

export type ExportFormat = keyof typeof exportFormatFiles;

export function getExportFormatOptions(): SelectOption<ExportFormat>[] {
  const formats = Object.keys(exportFormatFiles) as ExportFormat[];
  return formats.map((value) => ({ value, label: t(exportFormatFiles[value].label) }));
}

/** A value that any of the formats can hold. */
export type ExportValue = string | number | boolean | null;

/** One field of a CSV row, which reads back as the same text. Null is an empty field. */
export function escapeCsvValue(value: ExportValue): string {
  const text = String(value ?? "");
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

export function toCsvRow(values: readonly ExportValue[]): string {
  const row = values.map(escapeCsvValue).join(",");
  // Readers of CSV skip an empty line.
  return row === "" && values.length === 1 ? '""' : row;
}

/** One row of a JSON export: an element of its array, laid out over several lines. */
export function toJsonRow(value: object): string {
  return `  ${JSON.stringify(value, null, 2).replaceAll("\n", "\n  ")}`;
}

/** Puts rows together to the whole text of an export, piece by piece. */
export function* joinExportRows(format: ExportFormat, rows: Iterable<string>): Generator<string> {
  const [start, separator, end] = format === "JSON" ? ["[\n", ",\n", "\n]"] : ["", "\n", ""];
  let between = start;
  for (const row of rows) {
    yield between + row;
    between = separator;
  }
  yield end;
}
