/*
 * Renders patterns to static markup and checks the text a reader sees, and that a replacement is
 * parsed against its pattern's groups.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import { RegexDisplay, type RegexDisplayProps } from "./regex-display.tsx";

test.each<[RegexDisplayProps, string]>([
  [{ regex: "a+", flavor: "pcre2", flags: "gm", delimiter: "/" }, "/a+/gm"],
  [{ regex: "a", flavor: "rust", flags: "", delimiter: "##" }, 'r##"a"##'],
  [
    { regex: "(?<n>a)", substitution: "$1-b", flavor: "pcre2", flags: "g", delimiter: "~" },
    "s~(?<n>a)~$1-b~g",
  ],
  [{ regex: "", flavor: "javascript", flags: "g", delimiter: "/" }, "//g"],
])("%j is shown as %s", (props, text) => {
  const markup = renderToStaticMarkup(<RegexDisplay {...props} />);
  // Tags go before entities are decoded; the other way round, the `<n>` of `(?<n>a)` would be
  // removed as a tag.
  const shown = markup
    .replace(/<[^>]*>/g, "")
    .replaceAll("&lt;", "<")
    .replaceAll("&gt;", ">")
    .replaceAll("&quot;", '"');
  expect(shown).toBe(text);
});

test("a replacement is read by the groups of its pattern", () => {
  const show = (regex: string) =>
    renderToStaticMarkup(
      <RegexDisplay regex={regex} substitution="$1" flavor="pcre2" flags="" delimiter="/" />,
    );
  // `$1` has a group to refer to in "(a)" but none in "a".
  expect(show("(a)")).not.toContain("error");
  expect(show("a")).toContain("error");
});
