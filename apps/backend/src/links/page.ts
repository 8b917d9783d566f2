import { t } from "@sievelab/translations";
import type { Context } from "hono";
import { html } from "hono/html";
import type { ContentfulStatusCode } from "hono/utils/http-status";

type Html = ReturnType<typeof html>;

/** Such a page runs no script, loads nothing, and tells no other address where it was. */
const HEADERS = {
  "content-security-policy":
    "default-src 'none'; style-src 'unsafe-inline'; base-uri 'none'; form-action 'self'; frame-ancestors 'none'",
  "referrer-policy": "no-referrer",
  "cache-control": "no-store",
};

const STYLE = html`<style>
  :root { color-scheme: light dark; font: 1rem/1.45 "Source Sans 3", system-ui, sans-serif; }
  body { display: grid; place-content: center; justify-items: center; gap: 24px; min-height: 100vh;
    margin: 0; padding: 24px; box-sizing: border-box; text-align: center;
    color: light-dark(#1c1c1c, #dedede); background: light-dark(#f6f6f6, #1c1c1c); }
  h1, p { margin: 0; }
  h1 { font-size: 1.5rem; font-weight: 600; }
  form { display: flex; gap: 8px; }
  input { padding: 8px; border: 1px solid #888; border-radius: 5px; font: inherit; }
  a, button { padding: 8px 16px; border: 0; border-radius: 5px; color: #fff; cursor: pointer;
    background: light-dark(#1d60bc, #3a72c4); font: inherit; text-decoration: none; }
  .danger { background: light-dark(#b92222, #b93a35); }
</style>`;

/** Answers with a small page for a browser; `head` holds what belongs there. */
export function showPage(
  context: Context,
  body: Html,
  { status = 200, head }: { status?: ContentfulStatusCode; head?: Html } = {},
) {
  const page = html`<!doctype html><meta charset="utf-8"><title>SieveLab</title>
    <meta name="viewport" content="width=device-width">${head ?? ""}${STYLE}<body>${body}`;
  return context.html(page, status, HEADERS);
}

/** Tells whoever opened an address in a browser that it leads no further. */
export function showError(context: Context, status: ContentfulStatusCode) {
  const title = status === 404 ? t("Page not found") : t("Unable to continue. Please try again.");
  const body = html`<h1>${title}</h1><p>${t("Go back to SieveLab, and close this page.")}</p>`;
  return showPage(context, body, { status });
}
