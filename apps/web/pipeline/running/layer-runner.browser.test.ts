/*
 * Runs layers through `LayerRunner` in a browser, with its workers and engines, and without the
 * store or the editor. One page and one runner are set up before the tests and shared by them. A
 * function kept in the page takes an input and layers, hands the output of each layer to the next,
 * and returns only the effects or errors and the final text.
 */
import type { PipelineLayer } from "@sievelab/schemas";
import type { JSHandle } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

/** Runs layers one after another, and gives what each did and the last output, or why one failed. */
type RunLayers = (
  input: string,
  layers: readonly PipelineLayer[],
  timeoutMs?: number,
) => Promise<{ steps: unknown[]; output: string }>;

let page: Awaited<ReturnType<typeof openModulePage>>;
let runLayers: JSHandle<RunLayers>;

beforeAll(async () => {
  page = await openModulePage();
  runLayers = await page.evaluateHandle(async (url): Promise<RunLayers> => {
    const { LayerRunner, unpackText }: typeof import("../index.ts") = await import(url);
    const runner = new LayerRunner();
    // Nothing ever aborts this signal; a run ends by itself or at its time limit.
    const { signal } = new AbortController();
    return async (input, layers, timeoutMs = 10_000) => {
      const steps = [];
      let text: Parameters<typeof unpackText>[0] = input;
      for (const layer of layers) {
        const result = await runner.run(text, layer, { signal, timeoutMs });
        // The value is passed on just as the runner gave it. The runner compares it with the text
        // its worker still has, and sends it only if it is another. After a failure the next layer
        // gets the same text as the failed one.
        if (result.status === "success") text = result.data.output;
        steps.push(result.status === "success" ? result.data.effect : result);
      }
      // A text may be packed at this point, so it is turned into a string before it leaves the
      // page.
      return { steps, output: await unpackText(text) };
    };
  }, "/apps/web/pipeline/index.ts");
});

const common = { key: "layer", name: null, disabled: false };
const unique: PipelineLayer = { ...common, type: "text", operation: "unique-lines", settings: {} };
const replace = (
  regex: string,
  substitution: string,
  flavor: "pcre2" | "javascript" = "pcre2",
): PipelineLayer => ({
  ...common,
  type: "regex",
  ...{ regex, flags: "g", delimiter: "/", flavor },
  operation: "replace",
  settings: {},
  substitution,
});

test("a long text goes through layers of several flavours", async () => {
  const result = await page.evaluate(
    ([run, layers]) => run("a-1 é\nb-2 é\n".repeat(50_000), layers),
    [
      runLayers,
      [
        replace("\\d", "0"),
        replace("-(\\d)", "$1", "javascript"),
        unique,
        replace("^b", "$0b", "javascript"),
        replace("a", "c"),
      ],
    ] as const,
  );
  // The input has 100,000 lines, each with one digit. Once digits and hyphens are dealt with, only
  // two different lines remain, so 99,998 go. Without the multiline flag "^b" looks only at the
  // start of the text, where an "a" stands, and finds nothing.
  expect(result.steps).toEqual([
    { type: "replacements", count: 100_000 },
    { type: "replacements", count: 100_000 },
    { type: "duplicates", count: 99_998 },
    { type: "replacements", count: 0 },
    { type: "replacements", count: 1 },
  ]);
  expect(result.output).toBe("c0 é\nb0 é\n");
});

test("says why a layer fails, and goes on with the next", async () => {
  const { steps, output } = await page.evaluate(
    ([run, layers]) => run(`${"a".repeat(40)}b`, layers, 500),
    [
      runLayers,
      [
        replace("", ""),
        replace("(", ""),
        replace("a", "$1"),
        replace("(a+)+$", "", "javascript"),
        replace("a+", "c", "javascript"),
      ],
    ] as const,
  );
  // The first three fail before any worker is asked: an empty pattern, an open group, and a
  // reference to a group that is not there. The fourth backtracks past the 500 milliseconds. None
  // has changed the text, so the last one turns the 40 letters into one "c".
  expect(steps).toEqual([
    { status: "error", error: { type: "regex-error" } },
    { status: "error", error: { type: "regex-error" } },
    { status: "error", error: { type: "substitution-error" } },
    { status: "error", error: { type: "engine-error", error: "TIMEOUT_ERROR" } },
    { type: "replacements", count: 1 },
  ]);
  expect(output).toBe("cb");
});
