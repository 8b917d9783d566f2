const marks: Record<string, string> = {
  "`": "\u0300",
  "´": "\u0301",
  ˆ: "\u0302",
  "˜": "\u0303",
  "˘": "\u0306",
  "˙": "\u0307",
  "¨": "\u0308",
  "˚": "\u030a",
  "˝": "\u030b",
  ˇ: "\u030c",
  "¸": "\u0327",
};

/** Of these some also stand for themselves, as in addresses and patterns, but not within a word. */
const accents = /(?:[`´˘˙¨˚˝ˇ¸]|(?<=\p{L})[ˆ˜])\p{L}/gu;

/** TeX paints the accent before its letter: "M¨uller" is "Müller". */
export function composeAccents(text: string): string {
  return text.replace(accents, (pair) => {
    const [accent = "", letter = ""] = pair;
    const composed = `${letter === "ı" ? "i" : letter}${marks[accent]}`.normalize("NFC");
    return composed.length === 1 ? composed : pair;
  });
}
