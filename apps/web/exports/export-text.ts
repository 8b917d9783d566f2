import { runInSlices } from "../page/index.ts";

/** How much of an export its dialog shows, in UTF-16 code units. */
const PREVIEW_LENGTH = 100_000;
/** How long the pieces of a file are, in UTF-16 code units. */
const PART_LENGTH = 1_000_000;

interface ExportPreview {
  data: string;
  isTruncated: boolean;
}

/** Shows how an export begins; makes no more of its pieces than that takes. */
export function previewExport(pieces: Iterable<string>): ExportPreview {
  let data = "";
  for (const piece of pieces) {
    data += piece;
    if (data.length > PREVIEW_LENGTH) {
      return { data: data.slice(0, PREVIEW_LENGTH), isTruncated: true };
    }
  }
  return { data, isTruncated: false };
}

/** Makes the whole of an export, which may be longer than a string can be, while the page goes on. */
export function collectExport(pieces: Iterable<string>): Promise<Blob> {
  function* collect(): Generator<void, Blob> {
    const parts: Blob[] = [];
    let part = "";
    for (const piece of pieces) {
      part += piece;
      if (part.length > PART_LENGTH) {
        parts.push(new Blob([part]));
        part = "";
      }
      yield;
    }
    return new Blob([...parts, part]);
  }
  return runInSlices(collect());
}
