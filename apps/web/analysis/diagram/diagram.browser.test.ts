/*
 * Checks the diagram in a real browser, where sizes, focus and computed colours exist. Each test
 * imports a fixture inside the page, opens the analysis page with a pattern, and drives the tool
 * through the handle that comes back.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

test("the diagram stays in sight while its pattern grows, until somebody moves it", async () => {
  const page = await openModulePage();
  const tool = await page.evaluateHandle(async () => {
    const { openAnalysisPage } = await import("/apps/web/analysis/analysis-page.fixture.tsx");
    return openAnalysisPage("diagram", { regex: "a" });
  });
  await tool.evaluate(({ open }) => open());
  const zoom = page.getByRole("button", { name: "Reset zoom" });
  await expect.poll(() => zoom.innerText()).toBe("100%");
  const pattern = page.getByRole("textbox", { name: "Regular expression" });
  await expect.poll(() => pattern.evaluate((field) => field.matches(":focus"))).toBe(true);
  const diagram = page.getByRole("region", { name: /^Regex diagram/ });
  const isInSight = () =>
    diagram.evaluate((view) => {
      // Only the left and right edges are compared; the height of the drawing is not looked at.
      const [outer, inner] = [view, view.querySelector("svg")!].map((element) =>
        element.getBoundingClientRect(),
      );
      return inner!.left >= outer!.left && inner!.right <= outer!.right;
    });

  // A pattern with errors comes in between, so the fitting has to outlast a state without a valid
  // diagram.
  await tool.evaluate(({ setRegex }) => setRegex("a("));
  await page.getByText("Pattern has errors").waitFor();
  await tool.evaluate(({ setRegex }) => setRegex(`a(${"[a-z]+b".repeat(9)})`));
  await expect.poll(() => zoom.innerText()).not.toBe("100%");
  expect(await isInSight()).toBe(true);

  // From this click on the zoom has to stay at 100%, although the next pattern is about as long as
  // the one that was zoomed out for.
  await zoom.click();
  await tool.evaluate(({ setRegex }) => setRegex(`last(${"[a-z]+b".repeat(9)})`));
  await diagram.getByText('"last"').waitFor();
  expect(await zoom.innerText()).toBe("100%");
});

test("a saved diagram has only colours that every program can read", async () => {
  const page = await openModulePage();
  const tool = await page.evaluateHandle(async () => {
    const { openAnalysisPage } = await import("/apps/web/analysis/analysis-page.fixture.tsx");
    return openAnalysisPage("diagram", { regex: "^(?<a>[b-c])d" });
  });
  await tool.evaluate(({ open }) => open());
  const drawing = page.locator("svg:has(text) > g");
  const text = await drawing.evaluate(async (group) => {
    const { saveDiagram } = await import("/apps/web/analysis/diagram/diagram-export.tsx");
    return (await saveDiagram(group as SVGGElement, "svg")).text();
  });
  // Finds colours written as attributes as well as those within styles; a value ends at a
  // semicolon or a quote.
  const colors = text.matchAll(/(?:fill|stroke)(?:="|: )([^;"]+)/g);
  // Every run of digits becomes 0, so rgb(12, 34, 56) and rgb(7, 8, 9) are one kind. Another
  // notation, such as a variable, would be a second kind and fail the test.
  const kinds = new Set(Array.from(colors, ([, color]) => color?.replace(/\d+/g, "0")));
  expect(kinds).toEqual(new Set(["none", "rgb(0, 0, 0)"]));
});
