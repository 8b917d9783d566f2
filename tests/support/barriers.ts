import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type axe from "axe-core";
import type { Frame } from "playwright-core";

const checker = readFileSync(createRequire(import.meta.url).resolve("axe-core/axe.min.js"), "utf8");

declare global {
  interface Window {
    axe: typeof axe;
  }
}

const falseAlarms = [
  // It has a value as soon as it has the focus.
  { rule: "aria-required-attr", element: 'role="separator"' },
  // The menu of each tab stands beside it.
  { rule: "aria-required-children", element: 'role="tablist"' },
];

/**
 * What keeps somebody from using a page, or the parts of it that a selector finds, in both themes: the
 * rule and the element.
 */
export async function findBarriers(page: Frame, parts: string): Promise<string[]> {
  // Colours on their way to the other theme would count as they are in between.
  await page.page().emulateMedia({ reducedMotion: "reduce" });
  if (!(await page.evaluate(() => "axe" in window))) await page.evaluate(checker);
  const given = { falseAlarms, parts };
  return page.evaluate(async ({ falseAlarms, parts }) => {
    const { dataset } = document.documentElement;
    const given = dataset.theme;
    const barriers = new Set<string>();
    for (const theme of ["dark", "light"]) {
      dataset.theme = theme;
      const { violations } = await window.axe.run(parts, {
        resultTypes: ["violations"],
        // The other frames are checked by themselves.
        iframes: false,
        // A name says what something is for; the text may also say what it holds or what is chosen.
        rules: { "label-content-name-mismatch": { enabled: false } },
      });
      for (const { id, impact, nodes } of violations) {
        if (impact !== "serious" && impact !== "critical") continue;
        for (const { html } of nodes) {
          const isFalseAlarm = falseAlarms.some(
            ({ rule, element }) => rule === id && html.includes(element),
          );
          if (!isFalseAlarm) barriers.add(`${id} (${theme}): ${html.slice(0, 200)}`);
        }
      }
    }
    dataset.theme = given;
    return [...barriers];
  }, given);
}
