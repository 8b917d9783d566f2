import { gzipSync } from "node:zlib";
import { expect, test } from "vitest";
import { createOdt, createZip } from "../sample-files.fixture.ts";
import { readGzipText } from "./read-gzip.ts";
import { readOdtText } from "./read-odt.ts";

const utf16 = (text: string) => Buffer.from(`\ufeff${text}`, "utf16le");
const numbers = Array.from({ length: 30_000 }, (_, index) => index * 7919).join();

test("an ODT file made from a web page gives its text too", async () => {
  const file = createOdt("<text:p>a</text:p>", "application/vnd.oasis.opendocument.text-web");
  expect(await readOdtText(new Blob([file]), 1)).toBe("a");
});

test.each<[string, Uint8Array<ArrayBuffer>, string]>([
  ["UTF-8", gzipSync("Zoë"), "Zoë"],
  ["UTF-16", gzipSync(utf16("Zoë")), "Zoë"],
  [
    "UTF-16, the first byte alone",
    Buffer.concat([gzipSync(utf16("Zoë").subarray(0, 1)), gzipSync(utf16("Zoë").subarray(1))]),
    "Zoë",
  ],
  ["one byte", gzipSync("a"), "a"],
  ["nothing", gzipSync(""), ""],
  ["more than a slice", gzipSync(numbers), numbers],
  ["two members", Buffer.concat([gzipSync("a\n"), gzipSync("b")]), "a\nb"],
])("a gzip file gives its text: %s", async (_, file, text) => {
  expect(await readGzipText(new Blob([file]), text.length)).toBe(text);
});

test("a gzip file cut anywhere is damaged", async () => {
  const file = gzipSync(numbers.slice(0, 3000));
  for (let end = 0; end < file.length; end += 7) {
    await expect(readGzipText(new Blob([file.subarray(0, end)]), 9000), `${end}`).rejects.toThrow();
  }
});

test("unpacking ends where the text gets too long", async () => {
  const file = new Blob([gzipSync(Buffer.alloc(5_000_000))]);
  await expect(readGzipText(file, 1000)).rejects.toThrow("text-too-large");
});

const row = (...cells: string[]) =>
  `<table:table-row>${cells.map((cell) => `<table:table-cell>${cell}</table:table-cell>`).join("")}</table:table-row>`;

test.each<[string, string, string]>([
  ["paragraphs", "<text:h>a</text:h>\n  <text:p>b<text:span> c</text:span></text:p>", "a\nb c"],
  [
    "signs",
    '<text:p>a<text:s text:c="3"/><text:s/>b<text:tab/>c<text:line-break/>d</text:p>',
    "a    b\tc\nd",
  ],
  [
    "a table",
    `<table:table>${row("<text:p>a</text:p>", "<text:p>b</text:p>")}${row("<text:p>c</text:p>", "<text:p>d</text:p>")}</table:table>`,
    "a\tb\nc\td",
  ],
  [
    "a note behind the text that it belongs to",
    "<text:p>a<text:note><text:note-citation>1</text:note-citation><text:note-body><text:p>c</text:p></text:note-body></text:note> b</text:p>",
    "a1 b\n1 c",
  ],
  [
    "neither deleted passages nor comments",
    `<text:tracked-changes><text:changed-region><text:deletion><text:p>deleted</text:p></text:deletion></text:changed-region></text:tracked-changes>
    <text:p>a <office:annotation><dc:creator xmlns:dc="http://purl.org/dc/elements/1.1/">Ada</dc:creator><text:p>Really?</text:p></office:annotation>b</text:p>`,
    "a b",
  ],
  [
    "a frame behind the paragraph that it belongs to",
    `<text:p>a<draw:frame xmlns:draw="urn:oasis:names:tc:opendocument:xmlns:drawing:1.0"><draw:text-box><text:p>c</text:p></draw:text-box></draw:frame> b</text:p><text:p>d</text:p>`,
    "a b\nc\nd",
  ],
  [
    "words without their pronunciation",
    "<text:p><text:ruby><text:ruby-base>漢字</text:ruby-base><text:ruby-text>かんじ</text:ruby-text></text:ruby></text:p>",
    "漢字",
  ],
  ["text outside paragraphs", "<text:list>a<text:p>b</text:p></text:list>", "b"],
  ["nothing", "<text:p/>", ""],
])("an ODT file gives its text: %s", async (_, content, text) => {
  expect(await readOdtText(new Blob([createOdt(content)]), text.length)).toBe(text);
});

test.each<[string, Uint8Array<ArrayBuffer>, string]>([
  ["no archive", Buffer.from("text"), "invalid"],
  ["an archive without a type", createZip({ "content.xml": "<a/>" }), "invalid-file"],
  [
    "a spreadsheet",
    createOdt("", "application/vnd.oasis.opendocument.spreadsheet"),
    "invalid-file",
  ],
  ["broken XML", createOdt("<text:p>"), "mismatch"],
  ["no spaces", createOdt('<text:p><text:s text:c="0"/></text:p>'), "Invalid space count"],
  [
    "more spaces than fit",
    createOdt('<text:p><text:s text:c="99999999999"/></text:p>'),
    "text-too-large",
  ],
  ["more text than fits", createOdt(`<text:p>${"a".repeat(101)}</text:p>`), "text-too-large"],
  ["more tags than can be parsed", createOdt("<text:p/>".repeat(2_000_001)), "text-too-large"],
])("an ODT file is refused: %s", async (_, file, error) => {
  await expect(readOdtText(new Blob([file]), 100)).rejects.toThrow(error);
});
