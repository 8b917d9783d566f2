/*
 * Turns an OpenDocument text file into plain text. The wanted parts are unpacked from the archive,
 * encryption and type are checked, and the content is parsed into a tree. Signs of symbol fonts
 * are replaced in that tree first, because `collectText` then walks it and asks `getRole` what
 * each element adds to the text. Files that cannot be read end in a `FileLoadError`, whose code
 * tells why.
 */
import type { Document, Element, Node } from "@xmldom/xmldom";
import { FileLoadError } from "../loading/file-load-error.ts";
import { collectText, isElement, type Role } from "./collect-text.ts";
import { parseXml } from "./parse-xml.ts";
import { movedSigns, readSign } from "./read-sign.ts";
import { unpackXml } from "./unpack-xml.ts";

/** Templates, master documents and web pages add an ending. */
const ODT_TYPE = "application/vnd.oasis.opendocument.text";

const OFFICE = "urn:oasis:names:tc:opendocument:xmlns:office:1.0";
const TEXT = "urn:oasis:names:tc:opendocument:xmlns:text:1.0";
const TABLE = "urn:oasis:names:tc:opendocument:xmlns:table:1.0";
const DRAWING = "urn:oasis:names:tc:opendocument:xmlns:drawing:1.0";
const STYLE = "urn:oasis:names:tc:opendocument:xmlns:style:1.0";
const PICTURE = "urn:oasis:names:tc:opendocument:xmlns:svg-compatible:1.0";

const paragraph: Role = { separator: "\n", isParagraph: true, holdsText: true };

/** What a document keeps beside its text. */
const besideText: Role = { text: "" };

/** By namespace and name. */
const roles: Record<string, Role> = {
  [`${TEXT} p`]: paragraph,
  [`${TEXT} h`]: paragraph,
  [`${TEXT} span`]: { holdsText: true },
  [`${TEXT} line-break`]: { text: "\n" },
  [`${TEXT} tab`]: { text: "\t" },
  [`${TEXT} note-citation`]: { separator: " ", holdsText: true },
  [`${TEXT} tracked-changes`]: besideText,
  [`${TEXT} ruby-text`]: besideText,
  [`${OFFICE} annotation`]: besideText,
  [`${PICTURE} title`]: besideText,
  [`${PICTURE} desc`]: besideText,
  [`${TABLE} table-cell`]: { separator: "\t" },
  [`${TABLE} table-row`]: { separator: "\n" },
};

/**
 * Other entries are neither unpacked nor counted towards the size limit in `unpackXml`.
 */
const partNames = ["mimetype", "content.xml", "META-INF/manifest.xml"];

export async function readOdtText(file: Blob, maxLength: number): Promise<string> {
  const {
    mimetype,
    "content.xml": content,
    "META-INF/manifest.xml": manifest,
  } = unpackXml(await file.arrayBuffer(), (name) => partNames.includes(name));
  // Checked before anything else, so that an encrypted document is reported as locked and not as
  // broken. A missing manifest is no error.
  if (manifest && new TextDecoder().decode(manifest).includes(":encryption-data")) {
    throw new FileLoadError("locked");
  }
  if (!mimetype || !content || !new TextDecoder().decode(mimetype).startsWith(ODT_TYPE)) {
    throw new FileLoadError("invalid-file");
  }
  const document = parseXml(content);
  const body = document.getElementsByTagNameNS(OFFICE, "text").item(0);
  if (!body) throw new FileLoadError("invalid-file");
  // `search` ignores the `lastIndex` of the global pattern, which `test` would carry over to the
  // next call. Documents without such signs skip the walk.
  if ((body.textContent ?? "").search(movedSigns) !== -1) replaceSymbols(document, body);
  return collectText(body, maxLength, getRole);
}

/** Writes the signs of symbol fonts as what they look like. */
function replaceSymbols(document: Document, body: Element): void {
  // From style name to font name; a style without text properties gets undefined, and the outer
  // font then stays in force.
  const fonts = new Map<string | null, string | null | undefined>();
  for (const style of Array.from(document.getElementsByTagNameNS(STYLE, "style"))) {
    const letters = style.getElementsByTagNameNS(STYLE, "text-properties").item(0);
    fonts.set(style.getAttributeNS(STYLE, "name"), letters?.getAttributeNS(STYLE, "font-name"));
  }
  // Goes down the tree with the font of the nearest ancestor whose style names one.
  const visit = (parent: Node, outerFont: string) => {
    const style = isElement(parent) && parent.getAttributeNS(TEXT, "style-name");
    const font = (style && fonts.get(style)) || outerFont;
    for (let child = parent.firstChild; child; child = child.nextSibling) {
      visit(child, font);
      if (child.nodeType !== child.TEXT_NODE) continue;
      // For example, U+F04A is looked up as 0x4A in the font, and stays as it is if nothing is
      // found there.
      child.nodeValue = (child.nodeValue ?? "").replace(movedSigns, (sign) =>
        readSign(font, sign.charCodeAt(0)),
      );
    }
  };
  visit(body, "");
}

/**
 * Handles the elements whose role depends on their content or namespace, then asks the table; an
 * unlisted element gets an empty role.
 */
function getRole(element: Element, room: number): Role {
  const name = `${element.namespaceURI} ${element.localName}`;
  if (name === `${TEXT} s`) return { text: readSpaces(element, room) };
  if (name === `${TEXT} note`) {
    const mark = element.getElementsByTagNameNS(TEXT, "note-citation").item(0);
    return { text: mark?.textContent ?? "", note: element };
  }
  if (element.namespaceURI === DRAWING) return { isFrame: element.localName !== "a" };
  return roles[name] ?? {};
}

/** A run of spaces is written as its length, which must be checked before the run is made. */
function readSpaces(element: Element, room: number): string {
  // A count of "3" gives three spaces, and null from both lookups gives one. "0", "2.5" and "x"
  // are refused below.
  const count = Number(element.getAttributeNS(TEXT, "c") ?? element.getAttribute("text:c") ?? 1);
  if (!Number.isSafeInteger(count) || count < 1) throw new Error("Invalid space count");
  if (count > room) throw new FileLoadError("text-too-large");
  return " ".repeat(count);
}
