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

/** Program text in the colours of patterns. */
export function HighlightedCode({ code, syntax }: { code: string; syntax: string }) {
  const element = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const target = element.current;
    if (!target) return;
    target.textContent = code;
    target.className = syntax;
    delete target.dataset.highlighted;
    if (code.length <= MAX_HIGHLIGHTED_LENGTH) highlighter.highlightElement(target);
  }, [code, syntax]);
  return (
    <GeneratedText className={styles.code}>
      <code ref={element} />
    </GeneratedText>
  );
}
