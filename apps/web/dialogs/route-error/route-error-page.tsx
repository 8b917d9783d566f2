/*
 * Turns whatever the router caught for a route into a full page with a status, a title, a text and
 * the next steps. RouteErrorPage reduces the error to a status number, and describeStatus maps
 * that number to texts and to whether another try may help. That answer then steers both the
 * automatic retry and the reload button, while a 403 can bring a sign-in button instead. An error
 * that is no route response counts as 500 and is written to the console.
 */
import { t } from "@sievelab/translations";
import { type ReactNode, useEffect, useRef } from "react";
import { isRouteErrorResponse, useRevalidator, useRouteError } from "react-router";
import { SyntaxKeyword } from "../../explanation/index.ts";
import { PageLayout, PanelLayoutProvider } from "../../frame/index.ts";
import { GlobalShortcutListener } from "../../shortcuts/index.ts";
import { useAppSelector, useDocumentTitle, useSessionActions } from "../../store/index.ts";
import {
  Button,
  LinkButton,
  ToastViewport,
  TranslatedText,
  useRetry,
  useUiEnvironment,
} from "../../ui/index.ts";
import { GlobalDialogs } from "../global-dialogs.tsx";
import styles from "./route-error-page.module.css";
import { ScrambledText } from "./scrambled-text.tsx";

interface RouteErrorTexts {
  title: string;
  text: ReactNode;
  /** Trying again may help. */
  canReload?: boolean;
}

/**
 * Runs during rendering, so the texts are translated at that moment and not when the module loads.
 * A case that leaves out canReload counts as false for the caller, which then offers neither a
 * retry nor a reload button.
 */
function describeStatus(status: number): RouteErrorTexts {
  switch (status) {
    case 404:
      return {
        title: t("Match not found."),
        text: (
          <TranslatedText
            text="This page does not exist or is no longer available. Even {1} has its limits."
            ph1={<SyntaxKeyword element="code">.*</SyntaxKeyword>}
          />
        ),
      };
    case 403:
      return {
        title: t("You’re outside the character class."),
        text: t(
          "This workspace is private or your account does not have access. Wildcards won’t get you in.",
        ),
      };
    case 426:
      return {
        title: t("This pattern is ahead of its time."),
        text: t(
          "This workspace was saved by a newer version of SieveLab. Update SieveLab to open it.",
        ),
      };
    // The text promises that the page opens by itself. It is canReload that keeps this promise,
    // because RouteErrorPage passes it on to useRetry.
    case 502:
    case 503:
    case 504:
      return {
        title: t("This page didn’t load as intended."),
        text: t("The server does not answer. This page opens by itself as soon as it does."),
        canReload: true,
      };
    // Takes the 500 that stands for an error without a response, and any status without a case of
    // its own, such as 418.
    default:
      return {
        title: t("This page didn’t load as intended."),
        text: t("Please try again in a moment."),
        canReload: true,
      };
  }
}

/**
 * Kept outside the component so that each render passes on the same object.
 */
const noDetails = {};

/** Stands in the place of a page that cannot be shown. */
export function RouteErrorPage() {
  const error = useRouteError();
  const { revalidate, state } = useRevalidator();
  const { reloadPage } = useUiEnvironment();
  const heading = useRef<HTMLHeadingElement>(null);
  const isResponse = isRouteErrorResponse(error);
  const status = isResponse ? error.status : 500;
  const { title, text, canReload = false } = describeStatus(status);
  // Asks the loaders again only for a response. The state leaves "idle" while they run, so the
  // condition is false for that time. An idle 503 gives true; a 404 or a thrown TypeError gives
  // false.
  useRetry(isResponse && canReload && state === "idle", revalidate);
  const { signIn } = useSessionActions();
  // A private workspace may be the user's own.
  const canSignIn = useAppSelector(({ user }) => !user.signedIn) && status === 403;
  useDocumentTitle({ title: `${status} ${title}` });

  useEffect(() => {
    if (!isResponse) console.error("Unable to show the page", error);
  }, [error, isResponse]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another error is read out anew
  useEffect(() => {
    // The heading can take the focus from code because of its tabIndex of -1, and the user stays
    // outside the tab order with it. Its aria-label carries the title, as ScrambledText hides its
    // characters from assistive technology.
    heading.current?.focus({ preventScroll: true });
  }, [status, title]);

  return (
    <PanelLayoutProvider sectionContents={noDetails} fullscreenLayerOpen={false}>
      <PageLayout>
        <main aria-labelledby="route-error-title">
          <div className={styles.message}>
            <p aria-hidden="true" className={styles.status}>
              <span>/</span>
              {status}
              <span>/</span>
            </p>
            <h1
              ref={heading}
              id="route-error-title"
              tabIndex={-1}
              aria-label={title}
              className={styles.title}
            >
              <ScrambledText text={title} />
            </h1>
            <p className={styles.text}>{text}</p>
            <div className={styles.actions}>
              {canSignIn && (
                <Button color="primary" text={t("Sign in")} onClick={() => signIn(revalidate)} />
              )}
              {canReload && (
                <Button
                  color="primary"
                  text={t("Reload page")}
                  // What broke while it was drawn needs a new page; an answer only has to be asked for again.
                  onClick={isResponse ? revalidate : reloadPage}
                />
              )}
              <LinkButton
                to="/"
                color={canReload || canSignIn ? "secondary" : "primary"}
                text={t("Back to the {1}", "^start$")}
              />
            </div>
          </div>
        </main>
      </PageLayout>
      <GlobalDialogs />
      <GlobalShortcutListener />
      <ToastViewport />
    </PanelLayoutProvider>
  );
}
