import highlighter from "highlight.js/lib/core";
import autoit from "highlight.js/lib/languages/autoit";
import bash from "highlight.js/lib/languages/bash";
import cpp from "highlight.js/lib/languages/cpp";
import csharp from "highlight.js/lib/languages/csharp";
import go from "highlight.js/lib/languages/go";
import java from "highlight.js/lib/languages/java";
import javascript from "highlight.js/lib/languages/javascript";
import perl from "highlight.js/lib/languages/perl";
import php from "highlight.js/lib/languages/php";
import python from "highlight.js/lib/languages/python";
import ruby from "highlight.js/lib/languages/ruby";
import rust from "highlight.js/lib/languages/rust";
import swift from "highlight.js/lib/languages/swift";
import { useLayoutEffect, useRef } from "react";
import { GeneratedText } from "../../../ui/index.ts";
import styles from "./highlighted-code.module.css";

const grammars = {
  ...{ autoit, bash, cpp, csharp, go, java, javascript },
  ...{ perl, php, python, ruby, rust, swift },
};
for (const [name, grammar] of Object.entries(grammars)) highlighter.registerLanguage(name, grammar);

/** Longer code stays plain, in characters: its colours would hold up the page. */
const MAX_HIGHLIGHTED_LENGTH = 200_000;

/** In characters: enough to fill a window, and little to lay out. One text of the user can be a line of 60 MB. */
const pieces = /.{1,20000}\n|.{1,20000}/gsu;

/** About as many characters fit in a row; a piece that was in sight knows its own height. */
const ROW_LENGTH = 100;

/** Shows long code in pieces: the browser lays out those in sight, and not the whole of it at once. */
function showPlain(element: HTMLElement, code: string): void {
  const parts = (code.match(pieces) ?? []).map((text) => {
    const part = document.createElement("span");
    part.className = styles.piece ?? "";
    const rows = Math.max(text.split("\n").length - 1, Math.ceil(text.length / ROW_LENGTH));
    part.style.setProperty("--rows", `${rows}`);
    part.textContent = text;
    return part;
  });
  element.replaceChildren(...parts);
}

/** Program text in the colours of patterns. */
export function HighlightedCode({ code, syntax }: { code: string; syntax: string }) {
  const element = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const target = element.current;
    if (!target) return;
    target.className = syntax;
    delete target.dataset.highlighted;
    if (code.length > MAX_HIGHLIGHTED_LENGTH) return showPlain(target, code);
    target.textContent = code;
    highlighter.highlightElement(target);
  }, [code, syntax]);
  return (
    <GeneratedText className={styles.code}>
      <code ref={element} />
    </GeneratedText>
  );
}
