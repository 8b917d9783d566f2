/*
 * Checks how a loader is chosen from a file's name, type, size and first bytes, and what a batch
 * makes of whole files. The batch tests go through one helper that turns contents into files,
 * supplies harmless callbacks and collects the errors. They cover decoding, the shared room,
 * overlong lines and cancelling.
 */
import { expect, test } from "vitest";
import { sniffFileLoader } from "./choose-file-loader.ts";
import type { FileLoaderKind } from "./file-loader.ts";
import { toFileSources } from "./file-source.ts";
import { type FileBatchOptions, loadFileBatch } from "./load-file-batch.ts";

/**
 * The first of the two UTF-8 bytes of "é". In a file of 99 bytes the rest may still follow; in a
 * file of one byte it is missing for good, hence the two different results below.
 */
const cutCharacter = new TextEncoder().encode("é").subarray(0, 1);

test.each<[name: string, type: string, head: string | Uint8Array, size: number, FileLoaderKind]>([
  ["a.txt", "text/plain", "%PDF-1.7", 99, "pdf"],
  ["a.txt", "text/plain", Uint8Array.of(0x1f, 0x8b, 8, 0), 99, "gzip"],
  ["a", "application/vnd.oasis.opendocument.text", "PK", 99, "odt"],
  ["A.DOCX", "", "PK", 99, "docx"],
  ["a.gz", "", "no gzip", 7, "gzip"],
  ["a", "", Uint8Array.of(0xff, 0xfe, 0x61, 0), 99, "text"],
  ["a", "", Uint8Array.of(0xfe, 0xff, 0, 0x61), 99, "text"],
  ["a.txt", "text/plain", "a\0b", 99, "binary"],
  ["a.txt", "text/plain", Uint8Array.of(0xe9), 1, "text"],
  ["a", "", cutCharacter, 99, "text"],
  ["a", "", cutCharacter, 1, "binary"],
  ["a", "", "", 0, "text"],
])(
  "%s of type %j that begins with %j, of %i bytes, is read as %s",
  (name, type, head, size, kind) => {
    const bytes = typeof head === "string" ? new TextEncoder().encode(head) : head;
    expect(sniffFileLoader({ name, type, size }, bytes).kind).toBe(kind);
  },
);

/**
 * Strings and bytes become files named by their position, "0.log", "1.log", without a type; a
 * `File` keeps its own name and type. The errors are gathered while the batch runs, so `loaded`
 * must be awaited before they are compared.
 */
function load(contents: BlobPart[], options: Partial<FileBatchOptions> = {}) {
  const files = contents.map((content, index) =>
    content instanceof File ? content : new File([content], `${index}.log`),
  );
  const errors: string[] = [];
  const loaded = loadFileBatch(toFileSources(files), {
    maxCombinedLength: null,
    signal: new AbortController().signal,
    getMode: () => "automatic",
    requestMode: async () => null,
    requestPassword: async () => null,
    onNoText() {},
    onFileStart() {},
    onFileEnd() {},
    onProgress() {},
    onError: (name, error) => errors.push(`${name}: ${error}`),
    ...options,
  });
  return { loaded, errors };
}

test("plain files are decoded by their marks, all others are shown byte by byte", async () => {
  const text = "Zoë 😀";
  const { loaded } = load([
    text,
    `\ufeff${text}`,
    Buffer.from(`\ufeff${text}`, "utf16le"),
    Buffer.from(`\ufeff${text}`, "utf16le").swap16(),
    Uint8Array.of(0, 0x41, 0x80, 0xff),
  ]);
  const contents = (await loaded).map(({ content }) => content);
  expect(contents).toEqual([text, text, text, text, "\0A\x80ÿ"]);
});

// In the damaged text one sign is lost and one "ë" is read, which balances out, so it stays UTF-8.
// In the last one both signs are lost, but their bytes EF BF BD show that the damage is older, so
// no other encoding is tried.
test.each([
  ["Latin-1", Buffer.from("Grüße aus »Spaß«", "latin1"), "Grüße aus »Spaß«"],
  ["Windows", Uint8Array.of(0x35, 0x20, 0x80), "5 €"],
  ["a single letter", Uint8Array.of(0xe9), "é"],
  ["a damaged letter among whole ones", Buffer.from("Zo\xc3 Zo\xc3\xab", "latin1"), "Zo� Zoë"],
  ["letters that were lost before", Buffer.from("Gr��e"), "Gr��e"],
])("a text file keeps the letters that it has: %s", async (_, bytes, text) => {
  const file = new File([bytes], "a.txt", { type: "text/plain" });
  const [loaded] = await load([file]).loaded;
  expect(loaded?.content).toBe(text);
});

test("the user is told of a file that is no text, but not of a text in an old encoding", async () => {
  const told: string[] = [];
  const contents = [Buffer.from("PK\x03\x04\x14\0"), Buffer.from("Grüße", "latin1"), "text"];
  await load(contents, { onNoText: (name) => told.push(name) }).loaded;
  expect(told).toEqual(["0.log"]);
});

// Each text takes its length and one more for the line break: "1234" leaves 3 of 8, "56789" fails
// without using any, "56" leaves 0. The empty text still fits and brings the room to -1, so "x" is
// refused by its size before it is read.
test("files share the room there is, and one without room does not stop the others", async () => {
  const { loaded, errors } = load(["1234", "56789", "56", "", "x"], { maxCombinedLength: 8 });
  expect((await loaded).map(({ content }) => content)).toEqual(["1234", "56", ""]);
  expect(errors).toEqual(["1.log: Error: text-too-large", "4.log: Error: text-too-large"]);
});

test("a line that no editor can draw is refused, and a longer text of shorter lines is not", async () => {
  // Two halves are exactly the longest line allowed, so the "a" after them is one too many. In the
  // second file the "\r" counts as a line break and leaves lines of 2 ** 24 and 2 ** 24 + 1.
  const half = "a".repeat(2 ** 24);
  const { loaded, errors } = load([`${half}${half}a`, `${half}\r${half}a`]);
  expect((await loaded).map(({ name }) => name)).toEqual(["1.log"]);
  expect(errors).toHaveLength(1);
});

test("a cancelled batch leaves nothing and reports nothing", async () => {
  const controller = new AbortController();
  const { loaded, errors } = load(["a", "b"], {
    signal: controller.signal,
    getMode: () => "ask",
    async requestMode(name) {
      // By now "0.log" has been read, so the empty result shows that finished files are dropped as
      // well.
      if (name === "1.log") controller.abort();
      return "automatic";
    },
  });
  expect(await loaded).toEqual([]);
  expect(errors).toEqual([]);
});
