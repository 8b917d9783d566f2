import { RegexFlavor } from "@sievelab/regex-parser";
import dotnet from "simple-icons/icons/dotnet.svg?url";
import go from "simple-icons/icons/go.svg?url";
import javascript from "simple-icons/icons/javascript.svg?url";
import java from "simple-icons/icons/openjdk.svg?url";
import python from "simple-icons/icons/python.svg?url";
import rust from "simple-icons/icons/rust.svg?url";
import { createBrandIcon, type IconComponent, pageIcons } from "../../../ui/index.ts";

const languageIcons: Partial<Record<RegexFlavor, IconComponent>> = {
  [RegexFlavor.JAVASCRIPT]: createBrandIcon(javascript),
  [RegexFlavor.PYTHON]: createBrandIcon(python),
  [RegexFlavor.GOLANG]: createBrandIcon(go),
  [RegexFlavor.JAVA]: createBrandIcon(java),
  [RegexFlavor.DOTNET]: createBrandIcon(dotnet),
  [RegexFlavor.RUST]: createBrandIcon(rust),
};

/** The sign of the flavour's language; that of patterns for those at home in many languages. */
export function getFlavorIcon(flavor: RegexFlavor): IconComponent {
  return languageIcons[flavor] ?? pageIcons.regex;
}
