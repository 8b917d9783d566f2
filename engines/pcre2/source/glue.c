/* What the PCRE2 module offers beside the library's own functions: match-all, the counter of steps
   and the switch of the debugger. All texts are UTF-16 code units, all lengths count them. */
#include "pcre2.h"

#include "match-tables.h"
#include "utf16.h"

/* The second matcher, made from the same source by the build; it reports all it does. */
int pcre2_match_traced_16(const pcre2_code *, PCRE2_SPTR, PCRE2_SIZE, PCRE2_SIZE, uint32_t, pcre2_match_data *,
                          pcre2_match_context *);

#ifdef __wasm__
__attribute__((import_module("env"), import_name("debug_event")))
#endif
int debug_event(const int32_t *record);

static int debugging;

/* While it is on, match-all uses the traced matcher, which hands each event to the worker. */
MODULE_EXPORT(SVLB_SetDebugCallback) void SVLB_SetDebugCallback(int on) { debugging = on; }

int report_debug_event(const int32_t *record) { return debugging ? debug_event(record) : 0; }

static int count_step(pcre2_callout_block *callout, void *counter) {
  (void)callout;
  ++*(uint64_t *)counter;
  return 0;
}

/* Adds 1 to the counter at every callout of the matches that use the context. */
MODULE_EXPORT(setStepCountingCallout)
void setStepCountingCallout(pcre2_match_context *context, uint64_t *counter) {
  pcre2_set_callout(context, count_step, counter);
}

static reading pattern_reading(const pcre2_code *code) {
  uint32_t options, newline;
  pcre2_pattern_info(code, PCRE2_INFO_ALLOPTIONS, &options);
  pcre2_pattern_info(code, PCRE2_INFO_NEWLINE, &newline);
  return (reading){
      .utf = (options & PCRE2_UTF) != 0,
      .crlf_is_newline =
          newline == PCRE2_NEWLINE_CRLF || newline == PCRE2_NEWLINE_ANY || newline == PCRE2_NEWLINE_ANYCRLF,
  };
}

/* Where an empty match ended, only a longer one may follow. */
#define AFTER_EMPTY_MATCH (PCRE2_NOTEMPTY_ATSTART | PCRE2_ANCHORED)

/* The run of match-all. */
static struct {
  int goes_on;             /* whether the matcher may look for the next match by itself */
  PCRE2_SIZE at;           /* where the search starts or goes on */
  PCRE2_SIZE start, end;   /* of the latest match */
  const PCRE2_SIZE *found; /* where the library leaves start and end of each group */
  uint32_t groups;
  pcre2_match_data *data;
  PCRE2_SPTR subject;
  PCRE2_SIZE length;
  reading reads;
  int count;
} run;

/* Where a match ended inside a character, which \C can do, the library must not start without its check. */
static int may_start(PCRE2_SIZE at) {
  return !run.reads.utf || !is_inside_character(run.subject, run.length, at);
}

static int add_match(void) {
  int32_t *offsets = matches_add(run.groups, pcre2_get_mark(run.data));
  if (offsets == NULL) return 0;
  for (uint32_t i = 0; i < 2 * run.groups; i++) offsets[i] = (int32_t)run.found[i];
  run.start = run.found[0];
  run.at = run.end = run.found[1];
  run.count++;
  return 1;
}

/* The matcher asks whether to go on at the end of a match, which is then taken. Otherwise it returns, and
   search_all does what the match needs. */
int take_match(uint32_t options) {
  const PCRE2_SIZE start = run.found[0], end = run.found[1];
  return run.goes_on && !(options & AFTER_EMPTY_MATCH) && start >= run.end && end > start && may_start(end) &&
         add_match();
}

static int search_all(const pcre2_code *code, pcre2_match_context *context, int global) {
  /* The first call checks the whole subject. To check it again each time would make the cost of many
     matches grow with the square of the length. */
  uint32_t options = 0;

  for (;;) {
    int result = (debugging ? pcre2_match_traced_16 : pcre2_match)(code, run.subject, run.length, run.at, options,
                                                                   run.data, context);

    if (result == PCRE2_ERROR_NOMATCH) {
      if (!(options & AFTER_EMPTY_MATCH) || run.at >= run.length) return run.count;
      run.at = next_character(run.subject, run.length, run.at, run.reads);
      options = PCRE2_NO_UTF_CHECK;
      continue;
    }
    if (result < 0) return result;

    if (run.found[0] == run.start && run.found[1] == run.end) {
      /* \K in a lookbehind moved the start back and nothing was consumed, so the same match came
         again, as it would for ever. */
      if (run.at >= run.length) return run.count;
      run.at = next_character(run.subject, run.length, run.at, run.reads);
      continue;
    }
    if (!add_match()) return MATCH_RESULT_MEMORY_ERROR;
    if (!global) return run.count;

    options = run.start == run.end ? PCRE2_NO_UTF_CHECK | AFTER_EMPTY_MATCH : PCRE2_NO_UTF_CHECK;
    if (!may_start(run.at)) return PCRE2_ERROR_BADUTFOFFSET;
  }
}

/* Finds the first match, or all, and fills the result tables. Answers the number of matches, a
   negative code of PCRE2, or MATCH_RESULT_MEMORY_ERROR; the tables hold the matches found till then. */
MODULE_EXPORT(SVLB_PCRE2_MatchAll)
int SVLB_PCRE2_MatchAll(const pcre2_code *code, PCRE2_SPTR subject, PCRE2_SIZE length, pcre2_match_data *data,
                        pcre2_match_context *context, int global, int reserved) {
  (void)reserved;
  if (!matches_begin()) return MATCH_RESULT_MEMORY_ERROR;

  run.goes_on = global;
  run.at = run.end = 0;
  run.start = PCRE2_UNSET;
  run.found = pcre2_get_ovector_pointer(data);
  pcre2_pattern_info(code, PCRE2_INFO_CAPTURECOUNT, &run.groups);
  run.groups++;
  run.data = data;
  run.subject = subject;
  run.length = length;
  run.reads = pattern_reading(code);
  run.count = 0;

  int result = search_all(code, context, global);
  run.goes_on = 0; /* the library also matches to substitute */
  return result;
}
