/** Whether the pattern ignores case, or a part of it does. */
export function ignoresCase({ regex, flags }: { regex: string; flags: string }): boolean {
  return flags.includes("i") || /\(\?\^?[a-z]*i/.test(regex);
}

/** Where case is ignored, Ruby and Perl take "ss" for "ß", which no engine of the editor does. */
export function keepSharpS(regex: string): string {
  return regex.replace(/\\.|\[(?:\\.|[^\]])+\]|ß/gs, (part) => {
    if (!part.includes("ß") || /^(?:\\|\[\^)/.test(part)) return part;
    const others = part.replaceAll("ß", "");
    return others.length > 2 ? `(?:${others}|(?-i:ß))` : "(?-i:ß)";
  });
}
