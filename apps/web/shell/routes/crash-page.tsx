/*
 * Prints the message and stack of an error as plain text, with a request to report it where the
 * issue tracker has a real host.
 */
import { hasRealHost } from "@sievelab/shared";
import { ISSUE_TRACKER_URL } from "../../page/index.ts";
import styles from "./crash-page.module.css";

/** What is left when a page has broken: what the makers need to know of it. Always in English. */
export function CrashPage({ error }: { error: unknown }) {
  // Anything can be thrown: a bare string is no Error, so both lines then read "unknown" and the
  // string itself is not shown. An Error without a stack keeps its message.
  const { message, stack } = error instanceof Error ? error : { message: "unknown", stack: null };
  return (
    <main className={styles.page}>
      <h1>A critical error has occurred</h1>
      <p>To go on, choose “Reload Application” in the Help menu.</p>
      {hasRealHost(ISSUE_TRACKER_URL) && (
        <>
          <p>
            {"Please "}
            <a href={ISSUE_TRACKER_URL}>open an issue</a>
            {" with as many details as possible. "}
            It might be a good idea to take a screen shot of your dev console window, if you know
            how to open it.
          </p>
          <p>Please also ensure to include the following information in your report:</p>
        </>
      )}
      <pre>{`Error Message: ${message}`}</pre>
      <pre>{`Error Stack: ${stack ?? "unknown"}`}</pre>
    </main>
  );
}
