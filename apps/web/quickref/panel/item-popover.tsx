import { Dialog } from "@base-ui/react/dialog";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { getTranslation, type TextKey, t } from "@sievelab/translations";
import { useState } from "react";
import { SyntaxKeyword, SyntaxSample } from "../../explanation/index.ts";
import { usePageValue } from "../../page/index.ts";
import { useRouteHandleValue } from "../../store/index.ts";
import { DialogCloseButton, Link } from "../../ui/index.ts";
import { getParagraphs, type QuickrefEntry, type QuickrefExample } from "../content/entry.ts";
import { openReferenceEntry } from "../reference-view.ts";
import { ExampleText } from "./example-text.tsx";
import styles from "./item-popover.module.css";
import { getExampleFlags, LoadExampleButton } from "./load-example-button.tsx";

/** The sheet of the open entry, which covers the section that it stands in. */
export function QuickrefItemPopover() {
  const opened = usePageValue(openReferenceEntry);
  const [container, setContainer] = useState<HTMLElement | null>(null);
  // What slides away still shows its entry.
  const [shown, setShown] = useState(opened);
  if (opened && opened !== shown) setShown(opened);
  return (
    <Dialog.Root
      open={opened !== null}
      modal={false}
      disablePointerDismissal
      onOpenChange={() => openReferenceEntry.set(null)}
    >
      <div ref={setContainer} />
      {container && shown && (
        <Dialog.Portal container={container}>
          {/* It takes the focus however it was opened: the row that had it rests, and Escape closes the sheet. */}
          <Dialog.Popup className={styles.sheet}>
            <header className={styles.header}>
              <Dialog.Title className={styles.title}>{t(shown.entry.title)}</Dialog.Title>
              <DialogCloseButton />
            </header>
            <EntryBody {...shown} />
          </Dialog.Popup>
        </Dialog.Portal>
      )}
    </Dialog.Root>
  );
}

function EntryBody({ entry, flavor }: { entry: QuickrefEntry; flavor: RegexFlavor }) {
  const { token, code, links = [], example } = entry;
  return (
    <div className={styles.body}>
      <div className={styles.meaning}>
        <div className={styles.token}>
          <SyntaxSample element="code">{token}</SyntaxSample>
        </div>
        <div className={styles.description}>
          {getParagraphs(entry, flavor).map((text) => (
            <Paragraph key={text} text={text} />
          ))}
          {links.map(({ text, address }) => (
            <Link key={address} to={address} absolute target="_blank" withExternalIcon>
              {text ? t(text) : address}
            </Link>
          ))}
        </div>
      </div>
      {code && <pre className={styles.code}>{code}</pre>}
      {example && <Example example={example} flavor={flavor} />}
    </div>
  );
}

function Example({ example, flavor }: { example: QuickrefExample; flavor: RegexFlavor }) {
  const isInEditor = useRouteHandleValue("routeId") === "regex";
  const { regex, testString, note } = example;
  return (
    <>
      {note && <p className={styles.note}>{t(note)}</p>}
      <div className={styles.example}>
        {regex !== undefined && (
          <SyntaxKeyword element="code">
            {`/${regex}/${getExampleFlags(example, flavor)}`}
          </SyntaxKeyword>
        )}
        <ExampleText text={testString} />
        {isInEditor && regex !== undefined && (
          <LoadExampleButton example={example} flavor={flavor} />
        )}
      </div>
    </>
  );
}

/** A paragraph in the page's language. What stands between backticks is code. */
function Paragraph({ text }: { text: TextKey }) {
  // Splitting by a pattern with one group puts the code at the odd places.
  const pieces = getTranslation(text).split(/`([^`]+)`/);
  return (
    <p>
      {pieces.map((piece, index) => {
        if (index % 2 === 0) return piece;
        // Flags and whole patterns begin with a slash.
        const Code = piece.startsWith("/") ? SyntaxKeyword : SyntaxSample;
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text never move
        return <Code key={index}>{piece}</Code>;
      })}
    </p>
  );
}
