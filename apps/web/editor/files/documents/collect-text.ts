import { type Element, Node } from "@xmldom/xmldom";
import { BlockText } from "./block-text.ts";

/** What an element is to the text of its document. One without a role is only looked into. */
export interface Role {
  /** Stands in place of all that the element holds. */
  text?: string;
  /** Holds the foot or end note that the text is the mark of. */
  note?: Element;
  /** What parts the element, a block, from the next one. */
  separator?: string;
  isParagraph?: boolean;
  /** A picture with its caption or a text box: it goes behind the paragraph that it hangs on. */
  isFrame?: boolean;
  /** What stands between the tags of other elements is no text, such as the space that indents them. */
  holdsText?: boolean;
}

/** Text may also be marked as such, so that it can hold the signs of tags. */
const textTypes: ReadonlySet<number> = new Set([Node.TEXT_NODE, Node.CDATA_SECTION_NODE]);

/** `room` is how many characters may follow. */
export type GetRole = (element: Element, room: number) => Role;

/** Gives the text in an element of a document, with its foot and end notes behind it. */
export function collectText(body: Element, maxLength: number, getRole: GetRole): string {
  const text = new BlockText(maxLength);
  const notes: Element[] = [];

  function addChildren(parent: Node, isText: boolean, frames: Element[] | null): void {
    for (let child = parent.firstChild; child; child = child.nextSibling) {
      if (isElement(child)) addElement(child, isText, frames);
      else if (isText && textTypes.has(child.nodeType)) text.add(child.nodeValue ?? "");
    }
  }

  /** `frames` gathers those of the paragraph around the element. */
  function addElement(element: Element, isText: boolean, frames: Element[] | null): void {
    const role = getRole(element, text.room);
    if (role.note) notes.push(role.note);
    if (role.text !== undefined) {
      text.add(role.text);
      return;
    }
    if (role.isFrame && frames) {
      frames.push(element);
      return;
    }
    const ownFrames = role.isParagraph ? [] : frames;
    if (role.separator !== undefined) text.startBlock();
    addChildren(element, isText || role.holdsText === true, ownFrames);
    if (role.separator !== undefined) text.endBlock(role.separator);
    if (role.isParagraph) for (const frame of ownFrames ?? []) addElement(frame, false, null);
  }

  addChildren(body, false, null);
  // Notes can have notes themselves, which the list then gets.
  for (const note of notes) addChildren(note, false, null);
  return text.toString();
}

export function isElement(node: Node): node is Element {
  return node.nodeType === node.ELEMENT_NODE;
}
