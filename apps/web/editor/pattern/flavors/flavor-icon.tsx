import { RegexFlavor } from "@sievelab/regex-parser";
import dotnet from "simple-icons/icons/dotnet.svg?raw";
import go from "simple-icons/icons/go.svg?raw";
import javascript from "simple-icons/icons/javascript.svg?raw";
import java from "simple-icons/icons/openjdk.svg?raw";
import python from "simple-icons/icons/python.svg?raw";
import rust from "simple-icons/icons/rust.svg?raw";
import { type IconComponent, joinClasses, pageIcons } from "../../../ui/index.ts";
import styles from "./flavor-icon.module.css";

/** Draws the sign of a language in the colour of the text around it. */
function createLanguageIcon(svg: string): IconComponent {
  const path = svg.match(/ d="([^"]+)"/)?.[1];
  return ({ className }) => (
    <svg className={joinClasses(styles.icon, className)} viewBox="0 0 24 24" aria-hidden>
      <path d={path} />
    </svg>
  );
}

const languageIcons: Partial<Record<RegexFlavor, IconComponent>> = {
  [RegexFlavor.JAVASCRIPT]: createLanguageIcon(javascript),
  [RegexFlavor.PYTHON]: createLanguageIcon(python),
  [RegexFlavor.GOLANG]: createLanguageIcon(go),
  [RegexFlavor.JAVA]: createLanguageIcon(java),
  [RegexFlavor.DOTNET]: createLanguageIcon(dotnet),
  [RegexFlavor.RUST]: createLanguageIcon(rust),
};

/** The sign of the flavour's language; that of patterns for those at home in many languages. */
export function getFlavorIcon(flavor: RegexFlavor): IconComponent {
  return languageIcons[flavor] ?? pageIcons.regex;
}
