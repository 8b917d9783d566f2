/** Writes invisible characters as the escapes that a pattern would have for them. */
export function escapeControlCharacters(text: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: it looks for just these
  return text.replace(/[\u0000-\u001f\u007f]/g, (character) =>
    // JSON leaves the last one as it is.
    character === "\u007f" ? "\\u007f" : JSON.stringify(character).slice(1, -1),
  );
}
