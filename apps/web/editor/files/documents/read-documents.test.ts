import { gzipSync } from "node:zlib";
import { expect, test } from "vitest";
import { createDocx, createOdt, createZip } from "../sample-files.fixture.ts";
import { parseXml } from "./parse-xml.ts";
import { readDocxText } from "./read-docx.ts";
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

test("an ODT file's signs of symbol fonts are what they look like", async () => {
  const font = (name: string) =>
    `<style:style xmlns:style="urn:oasis:names:tc:opendocument:xmlns:style:1.0" style:name="${name}"><style:text-properties style:font-name="${name}"/></style:style>`;
  const file = createOdt(
    `${font("Symbol")}${font("Wingdings")}<text:p text:style-name="Symbol">\uf061 <text:span text:style-name="Wingdings">\uf0fc</text:span></text:p>`,
  );
  expect(await readOdtText(new Blob([file]), 9)).toBe("α ✓");
});

const run = (...parts: string[]) => `<w:r>${parts.join("")}</w:r>`;
const textRun = (text: string) => run(`<w:t xml:space="preserve">${text}</w:t>`);
const paragraph = (...runs: string[]) => `<w:p>${runs.join("")}</w:p>`;
const cell = (text: string, properties = "") =>
  `<w:tc>${properties}${paragraph(textRun(text))}</w:tc>`;
const textBox = (text: string) =>
  `<w:pict><v:oval><v:textbox><w:txbxContent>${paragraph(textRun(text))}</w:txbxContent></v:textbox></v:oval></w:pict>`;

test.each<[string, string, string]>([
  [
    "signs",
    paragraph(
      "<w:pPr><w:tabs><w:tab/></w:tabs></w:pPr>",
      run("<w:t>a</w:t><w:tab/><w:t><![CDATA[<b>]]></w:t><w:br/><w:t>c</w:t><w:noBreakHyphen/>"),
      run('<w:sym w:font="Wingdings" w:char="F0FC"/><w:sym w:font="Arial" w:char="2022"/>'),
      run('<w:rPr><w:rFonts w:ascii="Symbol"/></w:rPr><w:t>\uf061 b</w:t>'),
      run(
        "<w:fldChar><w:ffData><w:checkBox><w:default w:val='0'/><w:checked/></w:checkBox></w:ffData></w:fldChar>",
      ),
    ),
    "a\t<b>\nc\u2011✓•α b☒",
  ],
  [
    "what is chosen in a form",
    paragraph(
      run(
        "<w:fldChar><w:ffData><w:ddList><w:result w:val='1'/><w:listEntry w:val='a'/><w:listEntry w:val='b'/></w:ddList></w:ffData></w:fldChar>",
      ),
    ),
    "b",
  ],
  [
    "a table, in whose columns a cell of several rows leaves its place",
    `<w:tbl><w:tr>${cell("a")}${cell("b")}</w:tr>
      <w:tr><w:trPr><w:del/></w:trPr>${cell("deleted")}</w:tr>
      <w:tr>${cell("", "<w:tcPr><w:vMerge/></w:tcPr>")}${cell("c")}</w:tr></w:tbl>`,
    "a\tb\n\tc",
  ],
  [
    "neither deleted nor moved passages, nor the ends of their paragraphs",
    paragraph(
      "<w:pPr><w:rPr><w:del/></w:rPr></w:pPr>",
      textRun("a"),
      "<w:del><w:r><w:delText>b</w:delText><w:tab/></w:r></w:del>",
    ) + paragraph(`<w:moveFrom>${textRun("c")}</w:moveFrom>`, `<w:ins>${textRun(" d")}</w:ins>`),
    "a d",
  ],
  [
    "numbers of pictures, and words without their pronunciation",
    paragraph(
      `<w:fldSimple w:instr="SEQ">${textRun("1 ")}</w:fldSimple>`,
      run(
        `<w:ruby><w:rt>${textRun("かんじ")}</w:rt><w:rubyBase>${textRun("漢字")}</w:rubyBase></w:ruby>`,
      ),
    ),
    "1 漢字",
  ],
  [
    "a text box once and behind its paragraph, and a sign that has no other form",
    paragraph(
      run(
        `<mc:AlternateContent><mc:Choice>${textBox("box")}</mc:Choice><mc:Fallback>${textBox("box")}</mc:Fallback></mc:AlternateContent>`,
      ),
      textRun("a"),
      run(
        "<mc:AlternateContent><mc:Choice><w:drawing/></mc:Choice><mc:Fallback><w:t>😊</w:t></mc:Fallback></mc:AlternateContent>",
      ),
    ),
    "a😊\nbox",
  ],
  [
    "notes behind the text, with the marks that they have in it",
    paragraph(
      textRun("a"),
      run('<w:footnoteReference w:id="7" w:customMarkFollows="1"/><w:t>*</w:t>'),
      textRun(" b"),
      run('<w:footnoteReference w:id="5"/>'),
    ),
    "a* b1\n* own\n1 self2",
  ],
  [
    "end notes with numbers, where the document has them",
    paragraph(textRun("a"), run('<w:endnoteReference w:id="1"/>')) +
      '<w:sectPr><w:endnotePr><w:numFmt w:val="decimal"/></w:endnotePr></w:sectPr>',
    "a1",
  ],
])("a DOCX file gives its text: %s", async (_, body, text) => {
  const file = createDocx(
    body,
    `<w:footnote w:id="5">${paragraph(run("<w:footnoteRef/>"), textRun(" self"), run('<w:footnoteReference w:id="5"/>'))}</w:footnote>
      <w:footnote w:id="7">${paragraph(textRun("* own"))}</w:footnote>`,
  );
  expect(await readDocxText(new Blob([file]), text.length)).toBe(text);
});

test("a DOCX file says where its text is", async () => {
  const relations = (type: string, target: string) =>
    `<Relationships><Relationship Type="http://purl.oclc.org/ooxml/officeDocument/relationships/${type}" Target="${target}"/></Relationships>`;
  const file = createZip({
    "_rels/.rels": relations("officeDocument", "/text/document2.xml"),
    "text/_rels/document2.xml.rels": relations("endnotes", "../end%20notes.xml"),
    "text/document2.xml": "<document><p><t>a</t><endnoteReference id='1'/></p></document>",
    "end notes.xml": "<endnotes><endnote id='1'><p><endnoteRef/><t> b</t></p></endnote></endnotes>",
  });
  expect(await readDocxText(new Blob([file]), 9)).toBe("ai\ni b");
});

test("a long table is no more than its text, however its cells look", async () => {
  const look = `<w:tcPr>${'<w:shd w:val="clear"/>'.repeat(110)}</w:tcPr>`;
  const rows = `<w:tr w:rsidR="1">${cell("a", look)}</w:tr>`.repeat(10_000);
  const text = await readDocxText(new Blob([createDocx(`<w:tbl>${rows}</w:tbl>`)]), 1_000_000);
  expect(text.length).toBe(19_999);
});

test("a document with a password is not taken for a damaged one", async () => {
  const docx = Buffer.concat([
    Buffer.from("d0cf11e0a1b11ae1", "hex"),
    Buffer.from("EncryptedPackage", "utf16le"),
  ]);
  await expect(readDocxText(new Blob([docx]), 9)).rejects.toThrow("locked");
  const odt = createZip({
    mimetype: "application/vnd.oasis.opendocument.text",
    "META-INF/manifest.xml": "<manifest:encryption-data/>",
    "content.xml": "\u0001",
  });
  await expect(readOdtText(new Blob([odt]), 9)).rejects.toThrow("locked");
});

test("a part of a document may be UTF-16", () => {
  expect(parseXml(utf16("<a>Zoë</a>")).documentElement?.textContent).toBe("Zoë");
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
