/* What the PCRE2 module offers beside the library's own functions: match-all, the counter of steps
   and the switch of the debugger. All texts are UTF-16 code units, all lengths count them. */
#include "pcre2.h"

#include "match-tables.h"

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

static int is_high_surrogate(PCRE2_UCHAR unit) { return (unit & 0xfc00) == 0xd800; }
static int is_low_surrogate(PCRE2_UCHAR unit) { return (unit & 0xfc00) == 0xdc00; }

/* How a pattern reads the subject, as far as it matters for going from match to match. */
typedef struct {
  int utf;
  int crlf_is_newline;
} reading;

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

/* The position after the character at `at`; CR and LF together count as one where they end a line. */
static PCRE2_SIZE next_character(PCRE2_SPTR subject, PCRE2_SIZE length, PCRE2_SIZE at, reading reads) {
  PCRE2_SIZE next = at + 1;
  if (next >= length) return next;
  if (reads.crlf_is_newline && subject[at] == '\r' && subject[next] == '\n') return next + 1;
  if (reads.utf && is_high_surrogate(subject[at]) && is_low_surrogate(subject[next])) return next + 1;
  return next;
}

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
  PCRE2_SIZE at = 0;
  int after_empty = 0; /* an empty match ended at `at`: only a longer one may follow there */
  int count = 0;

  for (;;) {
    /* The first call checks the whole subject. To check it again each time would make the cost of
       many matches grow with the square of the length. */
    uint32_t options = at == 0 && count == 0 ? 0 : PCRE2_NO_UTF_CHECK;
    if (after_empty) options |= PCRE2_NOTEMPTY_ATSTART | PCRE2_ANCHORED;
    int result = debugging ? pcre2_match_traced_16(code, subject, length, at, options, data, context)
                           : pcre2_match(code, subject, length, at, options, data, context);

    if (result == PCRE2_ERROR_NOMATCH) {
      if (!after_empty || at >= length) return count;
      at = next_character(subject, length, at, reads);
      after_empty = 0;
      continue;
    }
    if (result < 0) return result;

    int32_t *mark = table_append(&match_marks, 1);
    int32_t *offsets = mark == NULL ? NULL : matches_add(groups);
    if (offsets == NULL) {
      match_marks.length = (size_t)count;
      return MATCH_RESULT_MEMORY_ERROR;
    }
    *mark = (int32_t)(intptr_t)pcre2_get_mark(data);
    for (uint32_t i = 0; i < 2 * groups; i++) offsets[i] = (int32_t)found[i];
    count++;
    if (!global) return count;

    after_empty = found[0] == found[1];
    at = found[1];
    if (!after_empty && at <= pcre2_get_startchar(data)) {
      /* \K inside a lookbehind moved the start back, and nothing was consumed: without a step the
         same match would come for ever. */
      if (at >= length) return count;
      at = next_character(subject, length, at, reads);
    }
    /* \C can end a match inside a character, where the library must not start without its check. */
    if (reads.utf && at > 0 && at < length && is_low_surrogate(subject[at]) && is_high_surrogate(subject[at - 1])) {
      return PCRE2_ERROR_BADUTFOFFSET;
    }
  }
}
