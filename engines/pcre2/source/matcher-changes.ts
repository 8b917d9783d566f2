import { replaceExactly } from "../../build/source-files.ts";

/** One change of the matcher's source: what it is for, the place, and the new text. */
type Change = [purpose: string, place: string | RegExp, replacement: string, times?: number];

function apply(source: string, changes: Change[]): string {
  return changes.reduce((text, change) => replaceExactly(text, ...change), source);
}

const after = (place: string, added: string) => place + added;
const before = (place: string, added: string) => added + place;

const MATCH_CALL =
  "  rc = match(start_match, mb->start_code, re->top_bracket, frame_size,\n    match_data, mb);";

const OUTER_FUNCTION_TITLE =
  "/*************************************************\n*           Match a Regular Expression           *";

/** One of the two copies of `match()`: its UTF flag is a constant in it. */
const matcherCopy = (name: string, utf: "TRUE" | "FALSE") => `
static __attribute__((noinline)) int
${name}(PCRE2_SPTR start_eptr, PCRE2_SPTR start_ecode, uint16_t top_bracket,
  PCRE2_SIZE frame_size, pcre2_match_data *match_data, match_block *mb)
{
return match_body(start_eptr, start_ecode, top_bracket, frame_size, match_data, mb, ${utf},
  (mb->poptions & PCRE2_UCP) != 0);
}
`;

/**
 * Speed: compiles `match()` twice, for plain and for Unicode subjects. V8 11 (Node 20) gives a
 * function as large as the original its poor register allocator, which takes 1.6 times as long.
 * If `bench.ts` is quicker under `--no-turbo-use-mid-tier-regalloc-for-huge-functions`, a copy has
 * grown too large again; so it does when a tool inlines more, as wasm-opt and -O3 do.
 */
export function splitMatcher(source: string): string {
  return apply(source, [
    [
      "turn match() into a template",
      /static int\nmatch\(PCRE2_SPTR start_eptr,([^{]*?)match_block \*mb\)\n\{/,
      "static inline __attribute__((always_inline)) int\nmatch_body(PCRE2_SPTR start_eptr,$1" +
        "match_block *mb,\n  const BOOL utf, const BOOL ucp)\n{",
    ],
    [
      "take its Unicode flags from the parameters",
      /#ifdef SUPPORT_UNICODE\nBOOL utf = \(mb->poptions & PCRE2_UTF\) != 0;\nBOOL ucp = [^#]*#else\n[^#]*#endif/,
      "",
    ],
    [
      "add the two copies",
      OUTER_FUNCTION_TITLE,
      before(
        OUTER_FUNCTION_TITLE,
        `${matcherCopy("match_plain", "FALSE")}${matcherCopy("match_utf", "TRUE")}\n`,
      ),
    ],
    [
      "call the copy that fits",
      MATCH_CALL,
      "  rc = (utf? match_utf : match_plain)(start_match, mb->start_code, re->top_bracket,\n" +
        "    frame_size, match_data, mb);",
    ],
  ]);
}

/** Speed: nothing here asks for partial matches, so the matcher need not look out for them. */
export function dropPartialMatching(source: string): string {
  const end = source.indexOf(OUTER_FUNCTION_TITLE);
  const matcher = replaceExactly(
    source.slice(0, end),
    "drop partial matching",
    "mb->partial",
    "0",
    27,
  );
  return matcher + source.slice(end);
}

const RESTART = "#ifdef SUPPORT_UNICODE\nFRAGMENT_RESTART:\n#endif\n";
const SUCCESS = "  else match_data->subject = subject;\n\n  return match_data->rc;\n";

/**
 * Speed: goes on from match to match without leaving the library, which prepares very much for each
 * call, and searches for the start of a match as `quick_search.h` tells.
 */
export function quickenSearch(source: string): string {
  return apply(source, [
    [
      "searches",
      OUTER_FUNCTION_TITLE,
      before(OUTER_FUNCTION_TITLE, '#include "quick_search.h"\n\n'),
    ],
    [
      "find one of two first code units",
      /PCRE2_UCHAR smc;\n {10}while [^;]*;\n/,
      "start_match = find_unit(start_match, end_subject, first_cu, first_cu2);\n",
    ],
    [
      "find the first code unit",
      /while \(start_match < end_subject && UCHAR21TEST\(start_match\) !=\n\s*first_cu\)\n\s*start_match\+\+;/,
      "start_match = find_unit(start_match, end_subject, first_cu, first_cu);",
    ],
    [
      "find one of many first code units",
      /while \(start_match < end_subject\)\n {10}\{\n {10}uint32_t c = [^}]*\}/,
      "start_match = find_start(start_match, end_subject, start_bits);",
    ],
    [
      "find one of two needed code units",
      /while \(p < end_subject\)\n {14}\{\n {14}uint32_t pp = [^}]*\}\n {14}\}/,
      "p = find_unit(p, end_subject, req_cu, req_cu2);",
    ],
    [
      "find the needed code unit",
      /while \(p < end_subject\)\n {14}\{\n {14}if \(UCHAR21INCTEST\(p\) == req_cu\)[^}]*\}\n {14}\}/,
      "p = find_unit(p, end_subject, req_cu, req_cu);",
    ],
    [
      "look for a first run",
      RESTART,
      before(
        RESTART,
        "const uint8_t *first_run = firstline? NULL : get_first_run(mb->start_code);\n\n",
      ),
    ],
    [
      "skip the first run",
      "mb->ignore_skip_arg = 0;\n    new_start_match = start_match + 1;\n",
      "mb->ignore_skip_arg = 0;\n    new_start_match = first_run != NULL && rc == MATCH_NOMATCH?\n" +
        "      skip_run(start_match, end_subject, first_run) : start_match + 1;\n",
    ],
    [
      "go on behind a match",
      SUCCESS,
      `  else match_data->subject = subject;

  if (take_match(options))
    {
    start_offset = mb->start_offset = match_data->ovector[1];
    start_match = subject + start_offset;
    cb.callout_flags = 0;
    mb->ignore_skip_arg = 0;
    mb->mark = mb->nomatch_mark = NULL;
    memset((char *)(match_data->heapframes) + offsetof(heapframe, ovector), 0xff,
      frame_size - offsetof(heapframe, ovector));
    goto FRAGMENT_RESTART;
    }
  return match_data->rc;
`,
    ],
  ]);
}

/** C code that ends the match when the debugger has refused an event. */
const report = (call: string) => `if (${call}) return PCRE2_ERROR_CALLOUT;\n`;

const INNER_FUNCTION_TITLE =
  "/*************************************************\n*         Match from current position            *";
const FIRST_FRAME = "goto NEW_FRAME;                     /* Start processing with this frame */";
const NEXT_FRAME = "\nN->rdepth = Frdepth + 1;\nF = N;\n";
const PATTERN_END = "return MATCH_MATCH;  /* Note: NOT RRETURN */";
const FRAME_END = "if (Frdepth == 0) return rrc;                     /* Exit from the top level */";
const CALLOUT = "rrc = do_callout(F, mb, &length);";
const FIXED_STEP_BACK = "/* Save the earliest consulted character, then skip to next opcode */";
const VARIABLE_STEP_BACK =
  "/* Now try matching, moving forward one character on failure, until we\n";
const FIRST_COPIED_FIELD = "  PCRE2_SPTR eptr;              /* MUST BE FIRST */\n";
const NEGATIVE_ASSERTION = "case OP_ASSERT_NOT:\n      RRETURN(MATCH_MATCH);";

/**
 * Makes the second matcher, `pcre2_match_traced_16`, which reports to the debugger what it does;
 * `trace.h` has the events and their records.
 */
export function addTrace(source: string): string {
  return apply(source, [
    [
      "name",
      "\npcre2_match(const pcre2_code *code,",
      "\npcre2_match_traced_16(const pcre2_code *code,",
    ],
    ["events", INNER_FUNCTION_TITLE, before(INNER_FUNCTION_TITLE, '#include "trace.h"\n\n')],
    [
      "attempt at a start position",
      FIRST_FRAME,
      before(FIRST_FRAME, report("trace_attempt(F, mb)")),
    ],
    [
      "the old frame goes on before it makes a new one",
      "\nMATCH_RECURSE:\n",
      after("\nMATCH_RECURSE:\n", report("trace_leave(F, mb)")),
    ],
    ["new frame", NEXT_FRAME, after(NEXT_FRAME, report("trace_event(EVENT_ENTER, F, mb)"))],
    // At every item of the pattern, since the debugger compiles it with automatic callouts.
    [
      "pattern item",
      CALLOUT,
      before(CALLOUT, `${report("trace_item(F, Fecode, GET(Fecode, 1 + LINK_SIZE), mb)")}    `),
      2,
    ],
    [
      "lookbehind of a fixed length",
      FIXED_STEP_BACK,
      before(FIXED_STEP_BACK, `${report("trace_step_back(F, 1 + IMM2_SIZE, mb)")}\n    `),
    ],
    [
      "lookbehind of a variable length",
      VARIABLE_STEP_BACK,
      before(VARIABLE_STEP_BACK, `${report("trace_step_back(F, 1 + 2 * IMM2_SIZE, mb)")}\n    `),
    ],
    [
      "end of the pattern",
      PATTERN_END,
      before(PATTERN_END, `${report("trace_event(EVENT_MATCH, F, mb)")}    `),
    ],
    [
      "inner success that makes a negative assertion fail",
      NEGATIVE_ASSERTION,
      "case OP_ASSERT_NOT:\n      inside_not = 1;\n      RRETURN(MATCH_MATCH);",
    ],
    [
      "end of a frame",
      FRAME_END,
      before(
        FRAME_END,
        report(
          "trace_return(F, Frdepth == 0? -1 :\n" +
            "  (int)((heapframe *)((char *)F - Fback_frame))->rdepth, rrc, mb)",
        ),
      ),
    ],
    [
      "end of the attempt",
      MATCH_CALL,
      after(
        MATCH_CALL,
        "\n  if (trace_finish(match_data->heapframes, start_match, rc, mb)) rc = PCRE2_ERROR_CALLOUT;",
      ),
    ],
  ]);
}

/** The fields that `trace.h` uses; the plain matcher keeps its smaller frames. */
export function addTraceFields(frameHeader: string): string {
  const fields = "  PCRE2_SPTR left_at;\n  int32_t item_offset;\n  int32_t item_length;\n";
  return apply(frameHeader, [
    [
      "what the traced matcher remembers of a frame",
      FIRST_COPIED_FIELD,
      before(FIRST_COPIED_FIELD, `#ifdef TRACED_MATCHER\n${fields}#endif\n\n`),
    ],
  ]);
}
