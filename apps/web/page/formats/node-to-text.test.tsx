/*
 * Checks that `nodeToText` joins the text of strings, numbers, lists, line breaks and translated
 * parts in reading order.
 */
import { updateTranslations } from "@sievelab/translations";
import { afterEach, expect, test } from "vitest";
import { TranslatedText } from "../../ui/text/translated-text.tsx";
import { nodeToText } from "./node-to-text.ts";

afterEach(() => updateTranslations({}));

test("a node's text is what it would show", () => {
  // This translation swaps the two, so `ph1` and `ph2` must be filled in by number, not by
  // position.
  updateTranslations({ "{1} of {2}": "{2}: {1}" });
  expect(
    nodeToText(
      <>
        one
        <br />
        {[2, null, false, <b key="b">{3}</b>]}
        {" and "}
        <TranslatedText text="{1} of {2}" ph1={<i>four</i>} ph2="five" />
      </>,
    ),
  ).toBe("one\n23 and five: four");
  expect(nodeToText(undefined)).toBe("");
});
