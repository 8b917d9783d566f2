import { highlightSpecialChars } from "@codemirror/view";
import { getCharacterLabel } from "../../../ui/index.ts";
import styles from "./whitespace.module.css";

/** Shows invisible characters by their names. */
export const specialCharacterLabels = highlightSpecialChars({
  render(code, description) {
    const element = document.createElement("span");
    // A line feed stands inside a line only where carriage returns end the lines.
    const isLineBreak = code === 10;
    element.className = (isLineBreak ? styles.lineBreak : styles.character)!;
    element.dataset.role = "special-char";
    element.textContent = isLineBreak ? "↵" : getCharacterLabel(String.fromCodePoint(code));
    element.setAttribute("aria-label", description ?? "");
    return element;
  },
});
