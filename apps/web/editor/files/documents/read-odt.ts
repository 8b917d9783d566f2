import type { Element } from "@xmldom/xmldom";
import { FileLoadError } from "../loading/file-load-error.ts";
import { collectText, type Role } from "./collect-text.ts";
import { parseXml } from "./parse-xml.ts";
import { unpackXml } from "./unpack-xml.ts";

/** Templates, master documents and web pages add an ending. */
const ODT_TYPE = "application/vnd.oasis.opendocument.text";

const OFFICE = "urn:oasis:names:tc:opendocument:xmlns:office:1.0";
const TEXT = "urn:oasis:names:tc:opendocument:xmlns:text:1.0";
const TABLE = "urn:oasis:names:tc:opendocument:xmlns:table:1.0";
const DRAWING = "urn:oasis:names:tc:opendocument:xmlns:drawing:1.0";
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

export async function readOdtText(file: Blob, maxLength: number): Promise<string> {
  const { mimetype, "content.xml": content } = unpackXml(
    await file.arrayBuffer(),
    (name) => name === "mimetype" || name === "content.xml",
  );
  if (!mimetype || !content || !new TextDecoder().decode(mimetype).startsWith(ODT_TYPE)) {
    throw new FileLoadError("invalid-file");
  }
  const body = parseXml(content).getElementsByTagNameNS(OFFICE, "text").item(0);
  if (!body) throw new FileLoadError("invalid-file");
  return collectText(body, maxLength, getRole);
}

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
  const count = Number(element.getAttributeNS(TEXT, "c") ?? element.getAttribute("text:c") ?? 1);
  if (!Number.isSafeInteger(count) || count < 1) throw new Error("Invalid space count");
  if (count > room) throw new FileLoadError("text-too-large");
  return " ".repeat(count);
}
