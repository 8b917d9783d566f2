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

/** Lines together, in characters: enough to fill a window, and little to lay out. */
const lineGroup = /.{1,20000}[^\n]*\n?/gs;

/** Shows long code in groups of lines: the browser lays out those in sight, and not millions of lines at once. */
function showPlain(element: HTMLElement, code: string): void {
  const groups = (code.match(lineGroup) ?? []).map((text) => {
    const group = document.createElement("span");
    group.className = styles.lines ?? "";
    group.style.setProperty("--lines", `${text.split("\n").length - 1}`);
    group.textContent = text;
    return group;
  });
  element.replaceChildren(...groups);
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
