/** A text to copy, possibly one that is still being worked out; null when there is none. */
export type CopyText = string | null | Promise<string | Blob>;

/** There is nothing to take along, and the message tells the user why. */
export class NoResultError extends Error {}

/** Whether this page may write to the clipboard at all. */
export function canCopy(): boolean {
  return typeof navigator.clipboard?.writeText === "function";
}

/**
 * Writes a text to the clipboard. The browser allows that only within a user's click, so the write
 * starts at once, also with a text that comes later.
 */
export async function writeToClipboard(text: NonNullable<CopyText>): Promise<void> {
  if (typeof navigator.clipboard.write === "function" && typeof ClipboardItem === "function") {
    const content = Promise.resolve(text).then(
      (value) => new Blob([value], { type: "text/plain" }),
    );
    await navigator.clipboard.write([new ClipboardItem({ "text/plain": content })]);
  } else {
    await navigator.clipboard.writeText(await new Response(await text).text());
  }
}
