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

/* Finds the first match, or all, and fills the result tables. Answers the number of matches, a
   negative code of PCRE2, or MATCH_RESULT_MEMORY_ERROR; the tables hold the matches found till then. */
MODULE_EXPORT(SVLB_PCRE2_MatchAll)
int SVLB_PCRE2_MatchAll(const pcre2_code *code, PCRE2_SPTR subject, PCRE2_SIZE length, pcre2_match_data *data,
                        pcre2_match_context *context, int global, int reserved) {
  (void)reserved;
  if (!matches_begin()) return MATCH_RESULT_MEMORY_ERROR;

  const reading reads = pattern_reading(code);
  uint32_t groups;
  pcre2_pattern_info(code, PCRE2_INFO_CAPTURECOUNT, &groups);
  groups++;

  const PCRE2_SIZE *found = pcre2_get_ovector_pointer(data);
  PCRE2_SIZE at = 0, start = PCRE2_UNSET, end = PCRE2_UNSET;
  /* The first call checks the whole subject. To check it again each time would make the cost of many
     matches grow with the square of the length. */
  uint32_t options = 0;
  int count = 0;

  for (;;) {
    int result = debugging ? pcre2_match_traced_16(code, subject, length, at, options, data, context)
                           : pcre2_match(code, subject, length, at, options, data, context);

    if (result == PCRE2_ERROR_NOMATCH) {
      if (!(options & AFTER_EMPTY_MATCH) || at >= length) return count;
      at = next_character(subject, length, at, reads);
      options = PCRE2_NO_UTF_CHECK;
      continue;
    }
    if (result < 0) return result;

    if (found[0] == start && found[1] == end) {
      /* \K in a lookbehind moved the start back and nothing was consumed, so the same match came
         again, as it would for ever. */
      if (at >= length) return count;
      at = next_character(subject, length, at, reads);
      continue;
    }
    start = found[0];
    end = found[1];

    int32_t *offsets = matches_add(groups, pcre2_get_mark(data));
    if (offsets == NULL) return MATCH_RESULT_MEMORY_ERROR;
    for (uint32_t i = 0; i < 2 * groups; i++) offsets[i] = (int32_t)found[i];
    count++;
    if (!global) return count;

    at = end;
    options = start == end ? PCRE2_NO_UTF_CHECK | AFTER_EMPTY_MATCH : PCRE2_NO_UTF_CHECK;
    /* \C can end a match inside a character, where the library must not start without its check. */
    if (reads.utf && is_inside_character(subject, length, at)) return PCRE2_ERROR_BADUTFOFFSET;
  }
}
