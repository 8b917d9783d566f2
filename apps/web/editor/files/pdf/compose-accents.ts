const marks: Record<string, string> = {
  "`": "\u0300",
  "´": "\u0301",
  ˆ: "\u0302",
  "˜": "\u0303",
  "¯": "\u0304",
  "˘": "\u0306",
  "˙": "\u0307",
  "¨": "\u0308",
  "˚": "\u030a",
  "˝": "\u030b",
  ˇ: "\u030c",
  "¸": "\u0327",
};

/** The tilde of a home page stands for itself. */
const accented = /(?<!\/)[`´ˆ˜¯˘˙¨˚˝ˇ¸]\p{L}/gu;

const accentInWord = /\p{L}[´¯˘˙¨˚˝ˇ¸]\p{L}/u;

/**
 * TeX's oldest fonts have no accented letters: it paints the accent before the letter, "M¨uller" for
 * "Müller". With other fonts the same signs stand for themselves, as in patterns and code. So they are
 * composed from the first one on that stands within a word.
 */
export function createAccentComposer(): (text: string) => string {
  let isPainted = false;
  return (text) => {
    isPainted ||= accentInWord.test(text);
    return isPainted ? text.replace(accented, compose) : text;
  };
}

function compose(pair: string): string {
  const [accent = "", letter = ""] = pair;
  const composed = `${letter === "ı" ? "i" : letter}${marks[accent]}`.normalize("NFC");
  return composed.length === 1 ? composed : pair;
}
