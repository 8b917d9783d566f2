import { parseEditorPath } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { html } from "hono/html";
import { inTransaction } from "../database/open-database.ts";
import type { Database } from "../database/tables.ts";
import { type Backend, VERSION } from "../requests.ts";
import { deleteByCode } from "../workspaces/delete-workspace.ts";
import { showPage } from "./page.ts";

const CODE = ":code{[\\w-]{43}}";

/**
 * The addresses that people pass on and open in a browser. A page never holds anything of a workspace:
 * its button opens the desktop program, which asks for itself.
 */
export function addLinks(backend: Backend, database: Database, desktopScheme: string): void {
  // Whoever only looks at the address, as a messenger does for its preview, must delete nothing.
  backend.on("GET", [`/delete/${CODE}`, `/delete/${VERSION}/${CODE}`], (context) => {
    const version = context.req.param("version");
    const question = version
      ? t("Delete version {1} of this workspace?", version)
      : t("Delete this workspace with all its versions?");
    return showPage(
      context,
      html`<h1>${question}</h1>
        <p>${t("Deleted work cannot be recovered.")}</p>
        <form method="post"><button class="danger">${t("Delete forever")}</button></form>`,
    );
  });
  backend.on("POST", [`/delete/${CODE}`, `/delete/${VERSION}/${CODE}`], async (context) => {
    const { code = "", version } = context.req.param();
    const deleted = await inTransaction(database, (queries) =>
      deleteByCode(queries, version ? Number(version) : null, code),
    );
    if (deleted) return showPage(context, html`<h1>${t("The workspace was deleted.")}</h1>`);
    const text = t("This link has been used, or it was never valid.");
    return showPage(context, html`<h1>${t("There is nothing to delete.")}</h1><p>${text}</p>`, {
      status: 404,
    });
  });

  backend.get("*", (context, next) => {
    const { pathname, search } = new URL(context.req.url);
    const isPage = /^\/(library|quiz|account)(\/|$)/.test(pathname) || parseEditorPath(pathname);
    if (!isPage) return next();
    const link = `${desktopScheme}://open?url=${encodeURIComponent(pathname + search)}`;
    return showPage(
      context,
      html`<h1>${t("This link opens in SieveLab")}</h1>
        <p><a href="${link}">${t("Open in SieveLab")}</a></p>`,
    );
  });
}
