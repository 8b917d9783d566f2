const characters: Record<string, string> = { t: "\t", r: "\r", n: "\n", 0: "\0" };

const escapes = /\\(?:([trn0\\"])|x([0-7][\da-fA-F])|u\{([\da-fA-F]{1,6})\})/g;

/** Reads the escapes of a Rust string literal; what is none stays as it is. */
export function unescapeStringLiteral(text: string): string {
  return text.replace(escapes, (written: string, character?: string, ...digits: string[]) => {
    if (character !== undefined) return characters[character] ?? character;
    const codePoint = Number.parseInt(digits[0] ?? digits[1] ?? "", 16);
    return codePoint > 0x10ffff ? written : String.fromCodePoint(codePoint);
  });
}
