import { replaceExactly } from "../../build/source-files.ts";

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

type Change = [purpose: string, place: string | RegExp, replacement: string, times?: number];

function apply(source: string, changes: Change[]): string {
  return changes.reduce((text, change) => replaceExactly(text, ...change), source);
}

/**
 * Speed: compiles `match()` twice, for plain and for Unicode subjects. V8 11 (Node 20) gives a
 * function as large as the original its poor register allocator, which takes 1.6 times as long.
 * If `bench.ts` is quicker under `--no-turbo-use-mid-tier-regalloc-for-huge-functions`, a copy has
 * grown too large again.
 */
export function splitMatcher(source: string): string {
  return apply(source, [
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
  ]);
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

/**
 * The shortest length of a match, which the study of a pattern also finds, is too long where (*ACCEPT)
 * stands in a repeated group.
 */
export function dropShortestLength(source: string): string {
  return replaceExactly(
    source,
    "drop the shortest length",
    "min = find_minlength(re, code, code, re->options, NULL, &count)",
    "min = 0",
  );
}

const SEARCH = "/* Loop for handling unanchored repeated matching attempts;";
const MARK = "  /* Return MARK data if requested */\n";

/**
 * Speed: goes on from match to match without leaving the library, which prepares very much for each
 * call, and searches for the start of a match as `quick_search.h` tells.
 */
export function quickenSearch(source: string): string {
  return apply(source, [
    ["searches", OUTER_FUNCTION_TITLE, `#include "quick_search.h"\n\n${OUTER_FUNCTION_TITLE}`],
    [
      "find the first character",
      /if \(first_char != first_char2\)\n {8}while[^;]*;\n {6}else\n {8}while[^;]*;/,
      "start_match = find_unit(start_match, end_subject, first_char, first_char2);",
    ],
    ["leave out its variable", "      pcre_uchar smc;\n", ""],
    [
      "find one of many first characters",
      /while \(start_match < end_subject\)\n {8}\{\n {8}register pcre_uint32 c = [^}]*\}/,
      "start_match = find_start(start_match, end_subject, start_bits);",
    ],
    [
      "find the needed character",
      /if \(req_char != req_char2\)\n {10}\{[^}]*\}[^}]*\}\n {10}\}\n {8}else\n {10}\{[^}]*\}[^}]*\}\n {10}\}/,
      "p = find_unit(p, end_subject, req_char, req_char2);",
    ],
    [
      "look for a first run",
      SEARCH,
      `const uint8_t *first_run = firstline? NULL : get_first_run(md->start_code);\n\nNEXT_MATCH:\n\n${SEARCH}`,
    ],
    [
      "skip the first run",
      "md->ignore_skip_arg = 0;\n    new_start_match = start_match + 1;\n",
      "md->ignore_skip_arg = 0;\n    new_start_match = first_run != NULL && rc == MATCH_NOMATCH?\n" +
        "      skip_run(start_match, end_subject, first_run) : start_match + 1;\n",
    ],
    [
      "go on behind a match",
      MARK,
      `  if (!using_temporary_offsets && take_match(options))
    {
    start_offset = md->start_offset = offsets[1];
    start_match = md->start_subject + start_offset;
    md->ignore_skip_arg = 0;
    md->mark = md->nomatch_mark = NULL;
    md->capture_last = 0;
    for (int i = 0; i < ocount; i++) offsets[i] = -1;
    goto NEXT_MATCH;
    }

${MARK}`,
    ],
  ]);
}
