import { WhitespaceText } from "../../ui/index.ts";
import { readMarkedText, type TextRun } from "../content/marked-text.ts";
import styles from "./item-popover.module.css";

/** The text of an example, with what its pattern finds marked as in the editor. */
export function ExampleText({ text }: { text: string }) {
  const runs = readMarkedText(text);
  return runs.map((run, index) => {
    // biome-ignore-start lint/suspicious/noArrayIndexKey: the runs of an example never move
    if (run.group === null) return run.text;
    if (run.text === "") return <mark key={index} className={styles.emptyMatch} />;
    return (
      <mark key={index} className={getMarkClass(runs, index)}>
        {/* Blanks are made visible where they are what was looked for. */}
        {run.text.trim() ? run.text : <WhitespaceText minimal text={run.text} />}
      </mark>
    );
    // biome-ignore-end lint/suspicious/noArrayIndexKey: the runs of an example never move
  });
}

/** The class of a run's colour; neighbours of one kind differ in shade. */
function getMarkClass(runs: readonly TextRun[], index: number): string {
  const { group } = runs[index]!;
  const isAlternate = group
    ? runs[index - 1]?.group === group
    : runs.slice(0, index).filter((run) => run.group !== null).length % 2 === 1;
  return `group-${group}${isAlternate ? "-alt" : ""}`;
}
