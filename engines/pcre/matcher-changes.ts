import { replaceExactly } from "../build/source-files.ts";

const OUTER_FUNCTION_TITLE =
  "/*************************************************\n*         Execute a Regular Expression           *";

const OLD_PARAMETERS =
  "match(REGISTER PCRE_PUCHAR eptr, REGISTER const pcre_uchar *ecode,\n" +
  "  PCRE_PUCHAR mstart, int offset_top, match_data *md, eptrblock *eptrb,\n" +
  "  unsigned int rdepth)\n{";

/** One of the two copies of `match()`: its UTF flag is a constant in it. */
const matcherCopy = (name: string, utf: "TRUE" | "FALSE") => `
static __attribute__((noinline)) int
${name}(PCRE_PUCHAR start, const pcre_uchar *code, match_data *md)
{
return match_body(start, code, start, 2, md, NULL, 0, ${utf});
}
`;

/**
 * Speed: compiles `match()` twice, for plain and for Unicode subjects. V8 11 (Node 20) gives a
 * function as large as the original its poor register allocator, which takes 1.6 times as long.
 * If `bench.ts` is quicker under `--no-turbo-use-mid-tier-regalloc-for-huge-functions`, a copy has
 * grown too large again.
 */
export function splitMatcher(source: string): string {
  const changes: [purpose: string, place: string, replacement: string, times?: number][] = [
    [
      "turn match() into a template",
      `static int\n${OLD_PARAMETERS}`,
      "static inline __attribute__((always_inline)) int\n" +
        OLD_PARAMETERS.replace("match(", "match_body(").replace(
          "rdepth)",
          "rdepth, const BOOL utf)",
        ),
    ],
    ["take its UTF flag from the parameter", "register BOOL utf; ", "/* utf is a parameter */ "],
    ["leave out the old flag", "\nutf = md->utf; ", "\n"],
    [
      "add the two copies",
      OUTER_FUNCTION_TITLE,
      `${matcherCopy("match_plain", "FALSE")}${matcherCopy("match_utf", "TRUE")}\n${OUTER_FUNCTION_TITLE}`,
    ],
    [
      "call the copy that fits",
      "rc = match(start_match, md->start_code, start_match, 2, md, NULL, 0);",
      "rc = (utf? match_utf : match_plain)(start_match, md->start_code, md);",
    ],
  ];
  return changes.reduce((text, change) => replaceExactly(text, ...change), source);
}

/** Speed: nothing here asks for partial matches, so the matcher need not look out for them. */
export function dropPartialMatching(source: string): string {
  const end = source.indexOf(OUTER_FUNCTION_TITLE);
  const matcher = replaceExactly(
    source.slice(0, end),
    "drop partial matching",
    "md->partial",
    "0",
    24,
  );
  return matcher + source.slice(end);
}
