/*
 * Answers the desktop program's sign-in address with a form that asks for a name, and makes the
 * posted name an identity without any proof. The form has no action, so the browser posts to the
 * address it was opened with, query included, and `readDesktopRequest` finds the same request both
 * times.
 */
import { t } from "@sievelab/translations";
import { html } from "hono/html";
import * as v from "valibot";
import { showPage } from "../links/page.ts";
import { plainTextSchema, readInput } from "../requests.ts";
import { readDesktopRequest, type SignInPages } from "./desktop-sign-in.ts";
import { showSignedIn } from "./signed-in-page.ts";

/**
 * Trimming comes before the check, so a name of spaces alone is refused.
 */
const formSchema = v.object({ name: v.pipe(plainTextSchema, v.trim(), v.nonEmpty()) });

/** Takes everybody for whom they say they are: only for a server that nobody else can reach. */
export const signInByName: SignInPages = (backend, finish) => {
  const path = "/oauth/desktop/authorize";
  backend.get(path, (context) => {
    readDesktopRequest(context);
    return showPage(
      context,
      html`<h1>${t("Sign in")}</h1>
        <p>This server is a trial: any name will do.</p>
        <form method="post">
          <input name="name" aria-label="Name" required autofocus>
          <button>${t("Sign in")}</button>
        </form>`,
    );
  });
  backend.post(path, async (context) => {
    const request = readDesktopRequest(context);
    const { name } = readInput(formSchema, await context.req.parseBody());
    // The name is also the subject: whoever types "anna" again gets the same identity.
    const identity = { provider: "trial", subject: name, name, email: null };
    return showSignedIn(context, await finish(request, identity));
  });
};
