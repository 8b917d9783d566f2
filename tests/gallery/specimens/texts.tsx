/*
 * Shows how texts are drawn: highlighted pattern tokens, match group colors, headings, shortcuts,
 * whitespace, Markdown and tooltips. The constants at the top are sample data that the specimens
 * map over or pass on as props. One tooltip is held open, while another gets its popup through a
 * context that portals it into a separate element, which first has to be mounted and kept in
 * state.
 */
import { type ComponentProps, useState } from "react";
import { createPortal } from "react-dom";
import {
  Divider,
  LazyMarkdownContainer,
  Link,
  SectionHeading,
  ShortcutKeys,
  Tooltip,
  TooltipCard,
  TooltipPortalContext,
  TranslatedText,
  WhitespaceText,
} from "../../../apps/web/ui/index.ts";
import styles from "../gallery.module.css";
import { Row, Specimen, Stack } from "../specimen.tsx";

/**
 * Both platforms have the same keys here, with a plain space as the key.
 */
const completions = {
  osx: { key: " ", ctrlKey: true },
  fallback: { key: " ", ctrlKey: true },
};
const debug = { key: "d", altKey: true, shiftKey: true };

/**
 * In a template literal the backticks need a backslash and `\\d` stands for `\d`; with a single
 * one the text would read `d{4}`.
 */
const markdown = `## Dates

Matches **ISO dates** such as \`2026-03-01\`. See [the standard](https://example.org).

- a year
- a month

| token | meaning |
|---|---|
| \`\\d{4}\` | four digits |

![left out](https://example.org/x.png)
`;

/**
 * Pairs of class names and text. A name may hold two classes, as "meta inCharClass" does. Name and
 * text joined serve as the React key and so must differ between entries: ")" occurs twice, but as
 * "group-0)" and "error)".
 */
const tokens = [
  ["group-0", "(?<year>"],
  ["meta", "\\d"],
  ["quantifier", "{4}"],
  ["group-0", ")"],
  ["charClass", "[-"],
  ["meta inCharClass", "\\s"],
  ["charClass", "]"],
  ["backreference", "\\k<year>"],
  ["comment", "(?#note)"],
  ["error", ")"],
] as const;

/**
 * Props other than the frame, children included, go to the div, so whatever is put onto this
 * element reaches the popup.
 */
function PopupIn({ frame, ...rest }: ComponentProps<"div"> & { frame: HTMLElement | null }) {
  // Renders nothing while the frame is null, since a portal can't be made without a container.
  return frame && createPortal(<div {...rest} />, frame);
}

/** Draws its tooltip in a frame of its own, as the window's header does in another window. */
function TooltipElsewhere() {
  // State rather than a ref object: the div below exists only after the first commit, and setting
  // it renders again, which hands the context a function that knows the frame.
  const [frame, setFrame] = useState<HTMLElement | null>(null);
  return (
    <>
      <TooltipPortalContext value={() => <PopupIn frame={frame} />}>
        <Tooltip text="Shown elsewhere">
          <button type="button">elsewhere</button>
        </Tooltip>
      </TooltipPortalContext>
      <div ref={setFrame} aria-label="Elsewhere" role="note" />
    </>
  );
}

export function TextSpecimens() {
  // The line break between tokens and marks is a string expression because JSX drops line breaks
  // in its own layout.
  return (
    <>
      <Specimen title="Syntax and matches">
        <p className={styles.code}>
          {tokens.map(([name, text]) => (
            <span key={name + text} className={`token ${name}`}>
              {text}
            </span>
          ))}
          {"\n"}
          {[0, 1, 2, 3, 4, 5, 6].map((group) => (
            <mark key={group} className={`group-${group}`}>
              group {group}
            </mark>
          ))}
        </p>
      </Specimen>

      <Specimen title="Texts">
        <Stack>
          <SectionHeading text="A heading with room at its end">
            <ShortcutKeys shortcut={completions} keycaps />
          </SectionHeading>
          <TranslatedText
            text="Read {1} or press {2}"
            ph1={<Link to="/elsewhere">more about it</Link>}
            ph2={<ShortcutKeys shortcut={{ osx: debug, fallback: debug }} keycaps />}
          />
          <WhitespaceText
            className={styles.code}
            text={"two  blanks,\ta tab,\r\na NUL \u0000 and \u200b"}
          />
          <WhitespaceText
            className={styles.code}
            mode="remove-newlines"
            text={"one\nline of\r\nthree"}
          />
        </Stack>
        <Divider />
        <LazyMarkdownContainer>{markdown}</LazyMarkdownContainer>
      </Specimen>

      <Specimen title="Tooltips">
        <Row>
          <Tooltip
            open
            text="Export Matches"
            shortcut={{ osx: debug, fallback: debug }}
            direction="right"
          >
            <button type="button">beside</button>
          </Tooltip>
        </Row>
        <Row>
          <TooltipElsewhere />
        </Row>
        <Row>
          <TooltipCard
            header={
              <>
                <strong>Match 3</strong> · Group path · Position 247–272
              </>
            }
          >
            <code>/stations/kvitoya/2026-03</code>
          </TooltipCard>
        </Row>
      </Specimen>
    </>
  );
}
