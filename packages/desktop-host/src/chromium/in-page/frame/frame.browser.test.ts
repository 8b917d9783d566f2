/*
 * Loads the frame script while the function to the host is still absent, then adds that function
 * and waits until a theme message arrives through it.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../../../tests/support/browser.ts";

test("the page tells the host that it is there, also when the browser is late with the line between them", async () => {
  const page = await openModulePage();
  await page.setContent(
    '<div id="menu-bar"></div><textarea id="keys"></textarea><main id="views"></main>',
  );
  // The script looks up these elements while it loads, so they must be there before the import.
  await page.evaluate(() => import("/packages/desktop-host/src/chromium/in-page/frame/frame.ts"));
  const sent: string[] = [];
  await page.exposeFunction("sendToHost", (message: string) => sent.push(JSON.parse(message).type));
  await expect.poll(() => sent).toContain("theme");
});
