import { spawnSync } from "node:child_process";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import {
  assignAutoItString,
  escapeDelimiter,
  quoteBraced,
  quoteCpp,
  quoteJava,
  quoteJson,
  quotePerl,
  quotePhp,
  quoteShell,
} from "./quote-text.ts";

const { raw } = String;

test.each<[quote: (text: string) => string, text: string, code: string]>([
  [quoteJson, "\u2028\u0085\ufeff\ud800/", raw`"\u2028\u0085\ufeff\ud800/"`],
  [quoteBraced, 'é\t"\\😀', raw`"\u{e9}\u{9}\"\\\u{1f600}"`],
  [quotePerl, "$a@b\n", raw`"\$a\@b\x{a}"`],
  [quotePhp, "$a'\\", raw`'$a\'\\'`],
  [quotePhp, '$a"\\\r\n', raw`"\$a\"\\\r\n"`],
  [quoteShell, "it's\r\n", raw`$'it\'s\r\n'`],
  [quoteCpp, "a\nb", raw`std::string("\141\012\142", 3)`],
  [quoteCpp, ')svlb"', 'R"svlb_0()svlb")svlb_0"'],
  [quoteJava, "é".repeat(30_000), `"${"é".repeat(30_000)}"`],
  [quoteJava, "é".repeat(30_001), `String.join("", "${"é".repeat(30_000)}", "é")`],
  [(text) => escapeDelimiter(text, "/"), raw`a/b\/c\ `.trim(), raw`a\/b\/c\\ `.trim()],
  [
    (text) => assignAutoItString("s", text),
    '"\n😀',
    'Local $s = """" & ChrW(10) & "" & ChrW(55357) & "" & ChrW(56832) & ""',
  ],
])("%o writes %j as code", (quote, text, code) => {
  expect(quote(text)).toBe(code);
});

test("a long AutoIt string comes in lines that the language takes", () => {
  const lines = assignAutoItString("s", "x".repeat(2500)).split("\n");
  expect(lines.map((line) => line.match(/x+/)?.[0].length)).toEqual([1000, 1000, 500]);
  expect(lines[1]).toMatch(/^\$s &= "x/);
  // No cut goes through a quote or a character's number.
  for (const character of ['"', "\n"]) {
    const code = assignAutoItString("s", `x${character.repeat(999)}`);
    const form = character === '"' ? '""' : '" & ChrW(10) & "';
    expect(code.replace(/"\n\$s &= "/g, "")).toBe(`Local $s = "x${form.repeat(999)}"`);
    expect(Math.max(...code.split("\n").map(({ length }) => length))).toBeLessThan(1020);
  }
});

test("C# reads its literals back as the same text", () => {
  const texts = ['"\\', "\0\b\f\v\u001f", "\r\n\t", "\u2028\u0085\ufeff", "😀\ud800", "{0} $x"];
  const folder = mkdtempSync(join(tmpdir(), "sievelab-csharp-"));
  try {
    const source = `using System;
class Example { static void Main() {
  foreach (var text in new[] { ${texts.map(quoteJson).join(", ")} })
    foreach (var unit in text) Console.Write("{0:x4}", (int) unit);
} }`;
    writeFileSync(join(folder, "example.cs"), source);
    const compiled = spawnSync("mcs", ["example.cs"], { cwd: folder, encoding: "utf8" });
    expect(compiled.stderr).not.toContain("error");
    const { stdout } = spawnSync("mono", ["example.exe"], { cwd: folder, encoding: "utf8" });
    const units = texts
      .join("")
      .split("")
      .map((unit) => unit.charCodeAt(0));
    const expected = units.map((unit) => unit.toString(16).padStart(4, "0")).join("");
    expect(stdout).toBe(expected);
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
});
