import { zipSync } from "fflate";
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

/** What parts a block from the next. */
const separators: Record<string, string> = { paragraph: "\n", tableRow: "\n", tableCell: "\t" };

const signs: Record<string, string> = { tab: "\t", break: "\n" };

export async function readDocxText(file: Blob, maxLength: number): Promise<string> {
  const parts = unpackXml(await file.arrayBuffer(), (name) => /\.(xml|rels)$/i.test(name));
  const text = new BlockText(maxLength);
  await mammoth.convertToHtml(
    { arrayBuffer: zipSync(parts, { level: 0 }).buffer },
    {
      // The reader's own plain text would join the lines of a paragraph and the cells of a row.
      transformDocument(document: DocxElement) {
        addText(text, document);
        return { ...document, children: [] };
      },
    },
  );
  return text.toString();
}

function addText(text: BlockText, { type, value, children = [] }: DocxElement): void {
  const separator = separators[type];
  if (separator) text.startBlock();
  text.add(value ?? signs[type] ?? "");
  for (const child of children) addText(text, child);
  if (separator) text.endBlock(separator);
}
