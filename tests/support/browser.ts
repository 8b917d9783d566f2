import { type Browser, type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { expect, inject } from "vitest";
import { PATIENCE } from "./patience.ts";
import { patientPage } from "./patient-page.ts";

/** The next file in the same process goes on with it. */
let browser: Promise<Browser> | undefined;

/** Closes what the tests of a file have opened. */
export async function closePages(): Promise<void> {
  const contexts = (await browser)?.contexts() ?? [];
  await Promise.all(contexts.map((context) => context.close()));
}

/**
 * Opens an empty page in real Chromium that can load every source file of the repository:
 * `page.evaluate(async () => (await import("/apps/web/…/x.ts")).run())`.
 * Errors that the page throws outside `evaluate` are kept in `errors`.
 */
export async function openModulePage(
  options: BrowserContextOptions = {},
): Promise<Page & { errors: string[] }> {
  browser ??= chromium.connect(inject("browserEndpoint"));
  const context = await (await browser).newContext(options);
  context.setDefaultTimeout(PATIENCE);
  const page = Object.assign(await context.newPage(), { errors: [] as string[] });
  page.on("pageerror", (error) => page.errors.push(String(error)));
  // Vitest rewrites `import()` in test files, also inside functions that run in the page.
  await context.addInitScript("globalThis.__vite_ssr_dynamic_import__ = (path) => import(path)");
  await context.addInitScript(patientPage);
  // The server notes for which test it answers.
  const { testPath = "" } = expect.getState();
  await context.addCookies([
    { name: "test", value: encodeURIComponent(testPath), url: inject("sourceServer") },
  ]);
  await page.goto(`${inject("sourceServer")}blank`);
  return page;
}
