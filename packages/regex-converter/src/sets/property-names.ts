import type { PropertyName } from "./character-set.ts";

/** The long names of the general categories, each behind its short one. */
const categories = `c other, cc control, cf format, cn unassigned, co privateuse, cs surrogate, l letter,
  lc casedletter, ll lowercaseletter, lm modifierletter, lo otherletter, lt titlecaseletter, lu uppercaseletter, m mark,
  mc spacingmark, me enclosingmark, mn nonspacingmark, n number, nd decimalnumber, nl letternumber, no othernumber,
  p punctuation, pc connectorpunctuation, pd dashpunctuation, pe closepunctuation, pf finalpunctuation,
  pi initialpunctuation, po otherpunctuation, ps openpunctuation, s symbol, sc currencysymbol, sk modifiersymbol,
  sm mathsymbol, so othersymbol, z separator, zl lineseparator, zp paragraphseparator, zs spaceseparator`;

const shortCategories = new Map(
  categories.split(",").map((pair): [string, string] => {
    const [short = "", long = ""] = pair.trim().split(" ");
    return [long, short];
  }),
);

/** The long names of the binary properties that the flavours call differently, by their short ones. */
const binaryProperties: Readonly<Record<string, string>> = {
  alpha: "alphabetic",
  lower: "lowercase",
  upper: "uppercase",
  space: "whitespace",
  wspace: "whitespace",
  hex: "hexdigit",
  ideo: "ideographic",
  nchar: "noncharactercodepoint",
};

/** A property's name in one spelling for all flavours: they differ in case, separators and length. */
export function canonicalName({ kind, name }: PropertyName): string {
  const squashed = name.toLowerCase().replace(/[\s_-]/g, "");
  if (kind === "block") return squashed.replace(/^i[sn]/, "");
  if (kind === "binary") {
    const bare = squashed.replace(/^is/, "");
    return binaryProperties[bare] ?? bare;
  }
  // PCRE has a sign of its own for letters that have a case.
  if (squashed === "l&") return "lc";
  return (kind === "category" && shortCategories.get(squashed)) || squashed;
}
