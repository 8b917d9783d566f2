import type { Element, Node } from "@xmldom/xmldom";
import { FileLoadError } from "../loading/file-load-error.ts";
import { collectText, isElement, type Role } from "./collect-text.ts";
import { findPart } from "./find-part.ts";
import { parseXml } from "./parse-xml.ts";
import { movedSigns, readSign } from "./read-sign.ts";
import { unpackXml } from "./unpack-xml.ts";

/** What a document keeps beside its text. */
const besideText: Role = { text: "" };

/** By name, on which the many namespaces of these documents agree. */
const roles: Record<string, Role | ((element: Element) => Role)> = {
  t: readText,
  footnoteRef: { holdsText: true },
  endnoteRef: { holdsText: true },
  tab: { text: "\t" },
  ptab: { text: "\t" },
  br: { text: "\n" },
  cr: { text: "\n" },
  noBreakHyphen: { text: "\u2011" },
  softHyphen: { text: "\u00ad" },
  sym: (element) => ({ text: readSymbol(element) }),
  checkBox: (element) => ({ text: isTicked(element) ? "☒" : "☐" }),
  ddList: (element) => ({ text: readChoice(element) }),
  // Without its end a paragraph goes on in the next.
  p: (element) => ({ isParagraph: true, separator: isDeleted(element, "pPr", "rPr") ? "" : "\n" }),
  tr: (element) => (isDeleted(element, "trPr") ? besideText : { separator: "\n" }),
  tc: { separator: "\t" },
  txbxContent: { isFrame: true },
  Choice: readAlternative,
  Fallback: readAlternative,
  // Also names tab stops.
  pPr: besideText,
  del: besideText,
  moveFrom: besideText,
  // How a word is pronounced.
  rt: besideText,
};

/** How cells and letters look, and who wrote them: in a long table that is more than all the rest. */
const unread = new RegExp(
  [
    "<(w:(?:tcPr|tblPr|tblPrEx|tblGrid))>.*?</\\1>",
    // Of paragraphs and letters it counts whether they are deleted, and the fonts of symbols.
    "<(w:[pr]Pr)>(?:(?!</\\2>|<w:(?:del|moveFrom|rFonts)\\b).)*</\\2>",
    ' w(?:14)?:(?:rsid\\w*|paraId|textId)="\\w*"',
  ].join("|"),
  "gs",
);

/** A document with a password is an older kind of file, and holds the archive under this name. */
const lockedStart = [0xd0, 0xcf, 0x11, 0xe0];
const lockedName = "EncryptedPackage";

function isLocked(archive: ArrayBuffer): boolean {
  const bytes = new Uint8Array(archive);
  if (!lockedStart.every((byte, index) => bytes[index] === byte)) return false;
  return new TextDecoder("utf-16le").decode(archive).includes(lockedName);
}

export async function readDocxText(file: Blob, maxLength: number): Promise<string> {
  const archive = await file.arrayBuffer();
  if (isLocked(archive)) throw new FileLoadError("locked");
  const relations = unpackXml(archive, (name) => name.endsWith(".rels"));
  const main = findPart(relations, "", "officeDocument") ?? "word/document.xml";
  const footnotes = findPart(relations, main, "footnotes") ?? "word/footnotes.xml";
  const endnotes = findPart(relations, main, "endnotes") ?? "word/endnotes.xml";
  const parts = unpackXml(archive, (name) => [main, footnotes, endnotes].includes(name));
  const document = parts[main] && parseXml(parts[main], unread).documentElement;
  if (!document) throw new FileLoadError("invalid-file");
  const readReference: Record<string, (reference: Element) => Role> = {
    footnoteReference: createNoteReader(document, parts[footnotes], "footnote"),
    endnoteReference: createNoteReader(document, parts[endnotes], "endnote"),
  };
  return collectText(document, maxLength, (element) => {
    const name = element.localName ?? "";
    const role = readReference[name] ?? roles[name] ?? {};
    return typeof role === "function" ? role(element) : role;
  });
}

/** Notes are counted in the order in which the text refers to them. */
function createNoteReader(
  document: Element,
  part: Uint8Array | undefined,
  name: "footnote" | "endnote",
): (reference: Element) => Role {
  const properties = document.getElementsByTagNameNS("*", `${name}Pr`).item(0);
  const format = properties && findChild(properties, "numFmt");
  const isRoman = format ? getAttribute(format, "val") === "lowerRoman" : name === "endnote";
  const elements = part ? parseXml(part).getElementsByTagNameNS("*", name) : [];
  const notes = new Map(Array.from(elements, (note) => [getAttribute(note, "id"), note]));
  let count = 0;
  return (reference) => {
    const id = getAttribute(reference, "id");
    const note = notes.get(id);
    // A note that refers to itself would never end.
    notes.delete(id);
    // The writer's own mark stands as text in both places.
    if (isOn(getAttribute(reference, "customMarkFollows"))) return { text: "", note };
    count++;
    const mark = isRoman ? toRoman(count) : `${count}`;
    const ownMark = note?.getElementsByTagNameNS("*", `${name}Ref`).item(0);
    if (ownMark) ownMark.textContent = mark;
    return { text: mark, note };
  };
}

/** Of several ways to show something, such as a drawing and its picture, the first with a text counts. */
function readAlternative(element: Element): Role {
  for (let other = element.previousSibling; other; other = other.previousSibling) {
    if (isElement(other) && other.getElementsByTagNameNS("*", "t").length > 0) return besideText;
  }
  return {};
}

function readSymbol(element: Element): string {
  return readSign(
    getAttribute(element, "font"),
    Number.parseInt(getAttribute(element, "char"), 16),
  );
}

/** Some programs write symbols into the text. */
function readText(element: Element): Role {
  const text = element.textContent ?? "";
  if (text.search(movedSigns) === -1) return { holdsText: true };
  const fonts = findChild(findChild(element.parentNode, "rPr"), "rFonts");
  const font = fonts ? getAttribute(fonts, "ascii") : "";
  return { text: text.replace(movedSigns, (sign) => readSign(font, sign.charCodeAt(0))) };
}

function isTicked(element: Element): boolean {
  const state = findChild(element, "checked") ?? findChild(element, "default");
  return state !== undefined && isOn(getAttribute(state, "val") || "on");
}

/** Without a choice a form shows the first entry of a list. */
function readChoice(list: Element): string {
  const chosen = findChild(list, "result") ?? findChild(list, "default");
  const entries = list.getElementsByTagNameNS("*", "listEntry");
  const entry = entries.item(chosen ? Number(getAttribute(chosen, "val")) : 0);
  return entry ? getAttribute(entry, "val") : "";
}

/** Looks for a mark of deletion in the properties that the path leads to. */
function isDeleted(element: Element, ...path: string[]): boolean {
  let properties: Element | undefined = element;
  for (const name of path) properties = findChild(properties, name);
  return ["del", "moveFrom"].some((name) => findChild(properties, name));
}

function findChild(parent: Node | null | undefined, name: string): Element | undefined {
  for (let child = parent?.firstChild; child; child = child.nextSibling) {
    if (isElement(child) && child.localName === name) return child;
  }
  return undefined;
}

function isOn(value: string): boolean {
  return /^(1|true|on)$/.test(value);
}

/** Attributes have the namespace of their element. */
function getAttribute(element: Element, name: string): string {
  return element.getAttributeNS(element.namespaceURI, name) ?? "";
}

const romanDigits = ["m", "cm", "d", "cd", "c", "xc", "l", "xl", "x", "ix", "v", "iv", "i"];
const romanValues = [1000, 900, 500, 400, 100, 90, 50, 40, 10, 9, 5, 4, 1];

function toRoman(number: number): string {
  const index = romanValues.findIndex((value) => value <= number);
  return index === -1 ? "" : romanDigits[index] + toRoman(number - romanValues[index]!);
}
