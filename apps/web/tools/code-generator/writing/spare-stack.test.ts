import { expect, test } from "vitest";
import { spareStack } from "./spare-stack.ts";

const { raw } = String;

test.each<[regex: string, spared: string]>([
  [raw`^"(?:[^"\\]|\\.)*"$`, raw`^"(?:[^"\\]|\\.)*+"$`],
  ["^(?:(?!<script).)*$", "^(?:(?!<script).)*+$"],
  // The engine may have to go back into it, or it is never long.
  ["^(?:[^,]+,?)*,", "^(?:[^,]+,?)*,"],
  [raw`(?:[^a]|b)*?c|(?:\r?\n)+`, raw`(?:[^a]|b)*?c|(?:\r?\n)+`],
])("%s becomes %s", (regex, spared) => {
  const source = { regex, flags: "g", delimiter: "/", flavor: "pcre2" } as const;
  expect(spareStack(source).regex).toBe(spared);
});
