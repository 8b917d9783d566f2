import { t } from "@sievelab/translations";
import type { Context } from "hono";
import { html } from "hono/html";
import { showPage } from "../links/page.ts";

/** Ends a sign-in in the browser; the link takes its result to the desktop program. */
export const showSignedIn = (context: Context, link: string) =>
  showPage(
    context,
    html`<h1>${t("You are signed in")}</h1>
      <p>${t("Go back to SieveLab, and close this page.")}</p>
      <p><a href="${link}">${t("Go back to SieveLab")}</a></p>`,
    { head: html`<meta http-equiv="refresh" content="0;url=${link}">` },
  );
