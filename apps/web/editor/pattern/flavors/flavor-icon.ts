import type { RegexFlavor } from "@sievelab/regex-parser";
import { brandIcons, type IconComponent, pageIcons } from "../../../ui/index.ts";

const { dotnet, golang, java, javascript, python, rust } = brandIcons;
const languageIcons: Partial<Record<RegexFlavor, IconComponent>> = {
  dotnet,
  golang,
  java,
  javascript,
  python,
  rust,
};

/** The sign of the flavour's language; that of patterns for those at home in many languages. */
export function getFlavorIcon(flavor: RegexFlavor): IconComponent {
  return languageIcons[flavor] ?? pageIcons.regex;
}
