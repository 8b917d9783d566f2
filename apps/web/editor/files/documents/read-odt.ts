import { DOMParser, type Element, type Node } from "@xmldom/xmldom";
import { FileLoadError } from "../loading/file-load-error.ts";
import { BlockText } from "./block-text.ts";
import { unpackXml } from "./unpack-xml.ts";

/** Templates, master documents and web pages add an ending. */
const ODT_TYPE = "application/vnd.oasis.opendocument.text";

const OFFICE = "urn:oasis:names:tc:opendocument:xmlns:office:1.0";
const TEXT = "urn:oasis:names:tc:opendocument:xmlns:text:1.0";
const TABLE = "urn:oasis:names:tc:opendocument:xmlns:table:1.0";
const DRAWING = "urn:oasis:names:tc:opendocument:xmlns:drawing:1.0";
const PICTURE = "urn:oasis:names:tc:opendocument:xmlns:svg-compatible:1.0";

/** What parts a block from the next, by namespace and name. */
const separators: Record<string, string> = {
  [`${TEXT} p`]: "\n",
  [`${TEXT} h`]: "\n",
  [`${TABLE} table-cell`]: "\t",
  [`${TABLE} table-row`]: "\n",
};

/** What a document keeps beside its text: deleted passages, comments, pronunciations, descriptions of pictures. */
const besideText = new Set([
  `${TEXT} tracked-changes`,
  `${OFFICE} annotation`,
  `${TEXT} ruby-text`,
  `${PICTURE} title`,
  `${PICTURE} desc`,
]);

export async function readOdtText(file: Blob, maxLength: number): Promise<string> {
  const { mimetype, "content.xml": content } = unpackXml(
    await file.arrayBuffer(),
    (name) => name === "mimetype" || name === "content.xml",
  );
  if (!mimetype || !content || !decode(mimetype).startsWith(ODT_TYPE)) {
    throw new FileLoadError("invalid-file");
  }
  // Errors that it cannot get over are thrown; there is nobody to read of the others.
  const parser = new DOMParser({ onError() {} });
  const document = parser.parseFromString(decode(content), "text/xml");
  const body = document.getElementsByTagNameNS(OFFICE, "text").item(0);
  if (!body) throw new FileLoadError("invalid-file");
  const text = new BlockText(maxLength);
  const notes: Element[] = [];
  addText(text, body, false, notes);
  // Foot and end notes go behind the text. They can have notes themselves, which the list then gets.
  for (const note of notes) {
    text.startBlock();
    text.add(`${getMark(note)} `);
    const content = note.getElementsByTagNameNS(TEXT, "note-body").item(0);
    if (content) addText(text, content, false, notes);
    text.endBlock("\n");
  }
  return text.toString();
}

function decode(bytes: Uint8Array): string {
  return new TextDecoder().decode(bytes);
}

/** What stands for a note in the text, such as its number. */
function getMark(note: Element): string {
  return note.getElementsByTagNameNS(TEXT, "note-citation").item(0)?.textContent ?? "";
}

/**
 * What stands in no paragraph is no text of the document: the space between its tags, for one. Frames of
 * a paragraph, such as a picture with its caption, go behind it.
 */
function addText(
  text: BlockText,
  node: Node,
  isInText: boolean,
  notes: Element[],
  frames: Element[] = [],
): void {
  if (node.nodeType === node.TEXT_NODE) {
    if (isInText) text.add(node.nodeValue ?? "");
    return;
  }
  if (!isElement(node)) return;
  const name = `${node.namespaceURI} ${node.localName}`;
  if (besideText.has(name)) return;
  if (name === `${TEXT} note`) {
    text.add(getMark(node));
    notes.push(node);
    return;
  }
  if (isInText && node.namespaceURI === DRAWING && node.localName !== "a") {
    frames.push(node);
    return;
  }
  const sign = node.namespaceURI === TEXT ? readSign(node, text.room) : null;
  if (sign !== null) {
    text.add(sign);
    return;
  }
  const separator = separators[name];
  if (separator) text.startBlock();
  const isParagraph = node.namespaceURI === TEXT && /^[ph]$/.test(node.localName ?? "");
  const holdsText = isInText || isParagraph || name === `${TEXT} span`;
  const ownFrames = isParagraph ? [] : frames;
  for (let child = node.firstChild; child; child = child.nextSibling) {
    addText(text, child, holdsText, notes, ownFrames);
  }
  if (separator) text.endBlock(separator);
  if (isParagraph) for (const frame of ownFrames) addText(text, frame, false, notes);
}

function isElement(node: Node): node is Element {
  return node.nodeType === node.ELEMENT_NODE;
}

/** The characters that an element stands for, or null. */
function readSign(element: Element, room: number): string | null {
  switch (element.localName) {
    case "line-break":
      return "\n";
    case "tab":
      return "\t";
    case "s":
      return readSpaces(element, room);
    default:
      return null;
  }
}

/** A run of spaces is written as its length, which must be checked before the run is made. */
function readSpaces(element: Element, room: number): string {
  const count = Number(element.getAttributeNS(TEXT, "c") ?? element.getAttribute("text:c") ?? 1);
  if (!Number.isSafeInteger(count) || count < 1) throw new Error("Invalid space count");
  if (count > room) throw new FileLoadError("text-too-large");
  return " ".repeat(count);
}
