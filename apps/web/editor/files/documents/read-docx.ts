import { strFromU8, strToU8, zipSync } from "fflate";
import mammoth from "mammoth";
import { BlockText } from "./block-text.ts";
import { unpackXml } from "./unpack-xml.ts";

/** What the DOCX reader makes of a part of the document. */
interface DocxElement {
  type: string;
  /** Only of texts. */
  value?: string;
  /** Only of boxes to tick. */
  checked?: boolean;
  /** Only of references to notes. */
  noteType?: "footnote" | "endnote";
  children?: DocxElement[];
}

interface DocxDocument extends DocxElement {
  notes: { resolve(reference: DocxElement): { body: DocxElement[] } | undefined };
}

interface DocxNote {
  /** What stands for it in the text. */
  mark: string;
  reference: DocxElement;
}

/** What parts a block from the next. */
const separators: Record<string, string> = { paragraph: "\n", tableRow: "\n", tableCell: "\t" };

const signs: Record<string, string> = { tab: "\t", break: "\n" };

export async function readDocxText(file: Blob, maxLength: number): Promise<string> {
  const parts = unpackXml(await file.arrayBuffer(), (name) => /\.(xml|rels)$/i.test(name));
  for (const [name, bytes] of Object.entries(parts)) parts[name] = keepTexts(bytes);
  const text = new BlockText(maxLength);
  await mammoth.convertToHtml(
    { arrayBuffer: zipSync(parts, { level: 0 }).buffer },
    {
      // The reader's own plain text would join the lines of a paragraph and the cells of a row.
      transformDocument(document: DocxDocument) {
        const notes: DocxNote[] = [];
        addText(text, document, notes);
        // Foot and end notes go behind the text. They can have notes themselves, which the list then gets.
        for (const { mark, reference } of notes) {
          const note = new BlockText(text.room);
          for (const part of document.notes.resolve(reference)?.body ?? []) {
            addText(note, part, notes);
          }
          text.startBlock();
          text.add(`${mark} ${note.toString().trimStart()}`);
          text.endBlock("\n");
        }
        return { ...document, children: [] };
      },
    },
  );
  return text.toString();
}

/**
 * The reader drops simple fields, such as the number of a picture, words with their pronunciation and
 * those written in the other direction, but reads what stands in a smart tag.
 */
function keepTexts(xml: Uint8Array): Uint8Array<ArrayBuffer> {
  const isByteByByte = true;
  const text = strFromU8(xml, isByteByByte)
    .replace(/(<\/?\w+:)(?:fldSimple|ruby|rubyBase|bdo|dir)\b/g, "$1smartTag")
    .replace(/(<\w+:)cr\b/g, "$1br")
    .replace(/(<\w+:)ptab\b/g, "$1tab");
  return strToU8(text, isByteByByte);
}

function addText(text: BlockText, element: DocxElement, notes: DocxNote[]): void {
  const { type, value, checked, children = [] } = element;
  if (type === "noteReference") text.add(addNote(notes, element));
  if (type === "checkbox") text.add(checked ? "☒" : "☐");
  const separator = separators[type];
  if (separator) text.startBlock();
  text.add(value ?? signs[type] ?? "");
  for (const child of children) addText(text, child, notes);
  if (separator) text.endBlock(separator);
}

/** Gives the mark of the note: end notes are counted apart, in Roman numerals. */
function addNote(notes: DocxNote[], reference: DocxElement): string {
  const { noteType } = reference;
  const number = notes.filter((note) => note.reference.noteType === noteType).length + 1;
  const mark = noteType === "endnote" ? toRoman(number) : `${number}`;
  notes.push({ mark, reference });
  return mark;
}

const romanDigits = ["m", "cm", "d", "cd", "c", "xc", "l", "xl", "x", "ix", "v", "iv", "i"];
const romanValues = [1000, 900, 500, 400, 100, 90, 50, 40, 10, 9, 5, 4, 1];

function toRoman(number: number): string {
  const index = romanValues.findIndex((value) => value <= number);
  return index === -1 ? "" : romanDigits[index] + toRoman(number - romanValues[index]!);
}
