/*
 * Feeds raw texts to the reader of page messages: wrong forms, unknown types and broken JSON must
 * all give null, not an exception.
 */
import { expect, test } from "vitest";
import { readBridgeMessage } from "./bridge-messages.ts";

test.each([
  ['{"type":"focus","isTaken":true}', true],
  ['{"type":"filesDropped","count":3}', true],
  ['{"type":"filesDropped","count":4000000000}', false],
  ['{"type":"contextMenu"}', false],
  ['{"type":"__proto__"}', false],
  ["null", false],
  ["{", false],
])("the message %s is taken: %s", (text, isTaken) => {
  expect(readBridgeMessage(text) !== null).toBe(isTaken);
});
