/*
 * Builds small PDF, ZIP, DOCX and ODT files in memory and returns their bytes. The PDF is put
 * together as text: numbered objects, a table of their offsets and a trailer, with the content
 * streams encrypted if there is a password. DOCX and ODT are ZIP archives of XML parts. Operators
 * and XML are inserted unescaped, so callers must pass them well-formed.
 */
import { createHash } from "node:crypto";
import { strToU8, zipSync } from "fflate";

/** Makes a PDF file of pages, each given by the operators that write its text in the font F1. */
export function createPdf(
  pages: readonly string[],
  {
    font = "/Subtype /Type1 /BaseFont /Helvetica",
    password,
  }: { font?: string; password?: string } = {},
): Uint8Array<ArrayBuffer> {
  const lock = password === undefined ? null : createPdfLock(password);
  // Objects 1 to 3 are the catalog, the page tree and the font. Each page then takes an even
  // number and its content the next odd one: two pages are 4 and 6, their streams 5 and 7. An
  // object's number is its place in the array plus one, so the order below must match.
  const kids = pages.map((_, index) => `${4 + index * 2} 0 R`).join(" ");
  const objects = [
    "<< /Type /Catalog /Pages 2 0 R >>",
    `<< /Type /Pages /Kids [${kids}] /Count ${pages.length} >>`,
    `<< /Type /Font ${font} >>`,
    ...pages.flatMap((operators, index) => {
      const content = Buffer.from(`BT /F1 12 Tf 14 TL 50 700 Td ${operators} ET`, "latin1");
      const stream = lock ? lock.encrypt(content, 5 + index * 2) : content;
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 600 800] /Contents ${5 + index * 2} 0 R
          /Resources << /Font << /F1 3 0 R >> >> >>`,
        `<< /Length ${stream.length} >> stream\n${stream.toString("latin1")}\nendstream`,
      ];
    }),
  ];
  // Written as Latin-1 at the end, each character becomes one byte, so the string's length serves
  // as a byte offset.
  let file = "%PDF-1.4\n";
  const offsets = objects.map((object, index) => {
    const offset = file.length;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    // The format wants entries of exactly 20 bytes, hence the padding and the space before the
    // line break.
    return `${String(offset).padStart(10, "0")} 00000 n \n`;
  });
  const trailer = `/Size ${objects.length + 1} /Root 1 0 R ${lock ? lock.entries : ""}`;
  // The length inside the template is still that of the text before this addition, which is where
  // "xref" begins.
  file += `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${offsets.join("")}trailer << ${trailer} >>
startxref\n${file.length}\n%%EOF`;
  return Uint8Array.from(Buffer.from(file, "latin1"));
}

/** Encrypts as the first version of PDF's passwords did. */
function createPdfLock(password: string) {
  const padding = Buffer.from(
    "28BF4E5E4E758A4164004E56FFFA01082E2E00B6D0683E802F0CA9FE6453697A",
    "hex",
  );
  const md5 = (...parts: Uint8Array[]) => createHash("md5").update(Buffer.concat(parts)).digest();
  const id = Buffer.from("0123456789abcdef");
  // Cut or filled to 32 bytes: a password of six bytes is followed by the first 26 of the padding.
  const padded = Buffer.concat([Buffer.from(password), padding]).subarray(0, 32);
  const owner = encryptRc4(md5(padded).subarray(0, 5), padded);
  // This is -4 as four bytes, lowest first. It goes into the key, so it must agree with /P below.
  const permissions = Buffer.from([0xfc, 0xff, 0xff, 0xff]);
  const key = md5(padded, owner, permissions, id).subarray(0, 5);
  const user = encryptRc4(key, padding);
  return {
    entries: `/ID [<${id.toString("hex")}> <${id.toString("hex")}>] /Encrypt << /Filter /Standard
      /V 1 /R 2 /P -4 /O <${owner.toString("hex")}> /U <${user.toString("hex")}> >>`,
    // Each object has its own key, made from the file's key, three bytes of object number and two
    // of generation. The number fills only the lowest byte, so it must stay below 256.
    encrypt: (data: Buffer, objectNumber: number) =>
      encryptRc4(md5(key, Buffer.from([objectNumber, 0, 0, 0, 0])).subarray(0, 10), data),
  };
}

function encryptRc4(key: Uint8Array, data: Uint8Array): Buffer {
  const state = Array.from({ length: 256 }, (_, index) => index);
  const swap = (a: number, b: number) => {
    [state[a], state[b]] = [state[b]!, state[a]!];
  };
  for (let i = 0, j = 0; i < 256; i++) {
    j = (j + state[i]! + key[i % key.length]!) % 256;
    swap(i, j);
  }
  // The key stream is combined with the data by XOR, so the length stays the same and a second
  // pass with the same key decrypts.
  let i = 0;
  let j = 0;
  return Buffer.from(
    data.map((byte) => {
      i = (i + 1) % 256;
      j = (j + state[i]!) % 256;
      swap(i, j);
      return byte ^ state[(state[i]! + state[j]!) % 256]!;
    }),
  );
}

/** Makes a ZIP archive of texts by their names. */
export function createZip(files: Record<string, string>): Uint8Array<ArrayBuffer> {
  return zipSync(
    Object.fromEntries(Object.entries(files).map(([name, text]) => [name, strToU8(text)])),
  );
}

/** Makes a DOCX file of what stands in its body and its footnotes. */
export function createDocx(body: string, footnotes = ""): Uint8Array<ArrayBuffer> {
  const namespace = `xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"
    xmlns:mc="http://schemas.openxmlformats.org/markup-compatibility/2006" xmlns:v="urn:schemas-microsoft-com:vml"`;
  return createZip({
    "word/document.xml": `<w:document ${namespace}><w:body>${body}</w:body></w:document>`,
    "word/footnotes.xml": `<w:footnotes ${namespace}>${footnotes}</w:footnotes>`,
  });
}

/** Makes an ODT file of what stands in its text. */
export function createOdt(
  text: string,
  mimetype = "application/vnd.oasis.opendocument.text",
): Uint8Array<ArrayBuffer> {
  const prefix = "urn:oasis:names:tc:opendocument:xmlns:";
  return createZip({
    mimetype,
    "content.xml": `<office:document-content xmlns:office="${prefix}office:1.0" xmlns:text="${prefix}text:1.0" xmlns:table="${prefix}table:1.0"><office:body><office:text>${text}</office:text></office:body></office:document-content>`,
  });
}
