/*
 * Loads the notices of third parties and shows the text of one component at a time, or the list of
 * source archives. The popup owns the fetch, its retry and the download of all notices as one
 * file. `Notices` is mounted only once the data is there and keeps the choice, and
 * `SourceArchives` draws the links.
 */
import { t } from "@sievelab/translations";
import { useMemo, useRef, useState } from "react";
import { getDesktopRuntime, useToast } from "../../page/index.ts";
import {
  Button,
  DialogBody,
  DialogFooter,
  DialogHeader,
  DialogPopup,
  downloadBlob,
  EmptyState,
  Link,
  Select,
  Spinner,
} from "../../ui/index.ts";
import { useFetchedFile } from "../use-fetched-file.ts";
import styles from "./licenses-dialog-popup.module.css";
import { joinNotices, sortComponents, type ThirdPartyNotices } from "./third-party-notices.ts";

/**
 * Shares the selection with the names of the components, so it must not equal one of them.
 */
const SOURCE_ARCHIVES = "source-archives";

const readNotices = (response: Response): Promise<ThirdPartyNotices> => response.json();

/** Shows the licences one by one, and saves them all. */
export function LicensesDialogPopup() {
  const title = useRef<HTMLHeadingElement>(null);
  const { toast } = useToast();
  // What is left in `file` keeps the status and the value together, so that checking the status
  // shows whether there is a value.
  const { retry, ...file } = useFetchedFile("/static/third-party-notices.json", readNotices);
  const notices = file.status === "ready" ? file.value : null;

  // Nothing waits for the runtime's promise, so a rejection is caught here and its message shown
  // as a toast.
  function openChromiumCredits() {
    getDesktopRuntime()
      .openChromiumCredits()
      .catch((error) => toast(String(error.message), { type: "error" }));
  }

  function downloadNotices() {
    // The button is disabled without notices; the check also narrows the type for `joinNotices`.
    if (!notices) return;
    const text = new Blob([joinNotices(notices)], { type: "text/plain;charset=utf-8" });
    downloadBlob(text, "THIRD-PARTY-NOTICES.txt");
  }

  return (
    <DialogPopup size="medium" initialFocus={title}>
      <DialogHeader titleRef={title}>{t("Licenses and attribution")}</DialogHeader>
      <DialogBody className={styles.body}>
        {file.status === "loading" && <Spinner />}
        {file.status === "failed" && (
          <EmptyState isError actions={<Button text={t("Retry")} onClick={retry} />}>
            {t("Unable to load licenses.")}
          </EmptyState>
        )}
        {notices && <Notices notices={notices} />}
      </DialogBody>
      <DialogFooter>
        <Button text={t("Open Chromium credits")} onClick={openChromiumCredits} />
        <Button text={t("Download notices")} disabled={!notices} onClick={downloadNotices} />
      </DialogFooter>
    </DialogPopup>
  );
}

function Notices({ notices: { notices, sources } }: { notices: ThirdPartyNotices }) {
  // Sorted again only when the notices change, not with each choice.
  const components = useMemo(() => sortComponents(notices), [notices]);
  const [chosen, setChosen] = useState(components[0] ?? null);
  return (
    <>
      <Select
        aria-label={t("Component")}
        className={styles.component}
        options={[
          ...components.map((name) => ({ value: name, label: name })),
          { value: SOURCE_ARCHIVES, label: t("Source archives"), separatorBefore: true },
        ]}
        value={chosen}
        onValueChange={setChosen}
      />
      {/* Made anew for each choice, so that it starts at its top. */}
      <section
        key={chosen}
        aria-label={chosen === SOURCE_ARCHIVES ? t("Source archives") : (chosen ?? undefined)}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: by keyboard it scrolls only with the focus
        tabIndex={0}
        className={styles.text}
      >
        {chosen === SOURCE_ARCHIVES ? (
          <SourceArchives sources={sources} />
        ) : (
          chosen !== null && notices[chosen]
        )}
      </section>
    </>
  );
}

function SourceArchives({ sources }: Pick<ThirdPartyNotices, "sources">) {
  return (
    <ul>
      {Object.entries(sources).map(([name, address]) => (
        <li key={name}>
          {address.startsWith("https://") ? (
            <Link absolute to={address} target="_blank" withExternalIcon>
              {name}
            </Link>
          ) : (
            <Link absolute to={address} download>
              {name}
            </Link>
          )}
        </li>
      ))}
    </ul>
  );
}
