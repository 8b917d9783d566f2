import { strFromU8, strToU8, zipSync } from "fflate";
import mammoth from "mammoth";
import { BlockText } from "./block-text.ts";
import { unpackXml } from "./unpack-xml.ts";

/** What the DOCX reader makes of a part of the document. */
interface DocxElement {
  type: string;
  /** Only of texts. */
  value?: string;
  children?: DocxElement[];
}

interface DocxDocument extends DocxElement {
  notes: { resolve(reference: DocxElement): { body: DocxElement[] } | undefined };
}

/** What parts a block from the next. */
const separators: Record<string, string> = { paragraph: "\n", tableRow: "\n", tableCell: "\t" };

const signs: Record<string, string> = { tab: "\t", break: "\n" };

export async function readDocxText(file: Blob, maxLength: number): Promise<string> {
  const parts = unpackXml(await file.arrayBuffer(), (name) => /\.(xml|rels)$/i.test(name));
  for (const [name, bytes] of Object.entries(parts)) parts[name] = keepFields(bytes);
  const text = new BlockText(maxLength);
  await mammoth.convertToHtml(
    { arrayBuffer: zipSync(parts, { level: 0 }).buffer },
    {
      // The reader's own plain text would join the lines of a paragraph and the cells of a row.
      transformDocument(document: DocxDocument) {
        const references: DocxElement[] = [];
        addText(text, document, references);
        // Foot and end notes go behind the text. They can have notes themselves, which the list then gets.
        for (const [index, reference] of references.entries()) {
          text.startBlock();
          text.add(`${index + 1} `);
          for (const part of document.notes.resolve(reference)?.body ?? []) {
            addText(text, part, references);
          }
          text.endBlock("\n");
        }
        return { ...document, children: [] };
      },
    },
  );
  return text.toString();
}

/** The reader drops simple fields, such as the number of a picture, but reads what stands in a smart tag. */
function keepFields(xml: Uint8Array): Uint8Array<ArrayBuffer> {
  const isByteByByte = true;
  const text = strFromU8(xml, isByteByByte);
  return strToU8(text.replace(/(<\/?\w+:)fldSimple\b/g, "$1smartTag"), isByteByByte);
}

function addText(text: BlockText, element: DocxElement, references: DocxElement[]): void {
  const { type, value, children = [] } = element;
  if (type === "noteReference") text.add(`${references.push(element)}`);
  const separator = separators[type];
  if (separator) text.startBlock();
  text.add(value ?? signs[type] ?? "");
  for (const child of children) addText(text, child, references);
  if (separator) text.endBlock(separator);
}
