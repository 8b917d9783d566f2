/* What the PCRE module offers beside the library's own functions: match-all with its limits, and the
   counter of steps. All texts are UTF-16 code units, all lengths count them. */
#include "pcre.h"

#include "match-tables.h"
#include "utf16.h"

/* A nested call takes some 450 bytes of heap, so the second limit is one of memory. */
static const pcre16_extra limits = {
    .flags = PCRE_EXTRA_MATCH_LIMIT | PCRE_EXTRA_MATCH_LIMIT_RECURSION,
    .match_limit = 10000000,
    .match_limit_recursion = 1000000,
};

MODULE_EXPORT(getExtraAddress) const pcre16_extra *getExtraAddress(void) { return &limits; }

static uint32_t step_count;

/* The number of callouts since the worker last set it to 0. */
MODULE_EXPORT(getStepCounterAddress) uint32_t *getStepCounterAddress(void) { return &step_count; }

static int count_step(pcre16_callout_block *callout) {
  (void)callout;
  step_count++;
  return 0;
}

static reading pattern_reading(const pcre16 *code) {
  unsigned long options;
  pcre16_fullinfo(code, NULL, PCRE_INFO_OPTIONS, &options);
  unsigned long newline = options & (PCRE_NEWLINE_ANY | PCRE_NEWLINE_CRLF | PCRE_NEWLINE_ANYCRLF);
  return (reading){
      .utf = (options & PCRE_UTF16) != 0,
      .crlf_is_newline = newline == PCRE_NEWLINE_CRLF || newline == PCRE_NEWLINE_ANY || newline == PCRE_NEWLINE_ANYCRLF,
  };
}

/* Where an empty match ended, only a longer one may follow. */
#define AFTER_EMPTY_MATCH (PCRE_NOTEMPTY_ATSTART | PCRE_ANCHORED)

/* Finds the first match, or all, and fills the result tables. `found` has room for three numbers for
   each group. Answers the number of matches, a negative code of PCRE, or MATCH_RESULT_MEMORY_ERROR. */
static int match_all(const pcre16 *code, const pcre16_extra *extra, PCRE_SPTR16 subject, int length, int global,
                     int groups, int *found) {
  const reading reads = pattern_reading(code);
  int at = 0, start = -1, end = -1, count = 0;
  /* The first call checks the whole subject. To check it again each time would make the cost of many
     matches grow with the square of the length. */
  int options = 0;

  for (;;) {
    int result = pcre16_exec(code, extra, subject, length, at, options, found, 3 * groups);

    if (result == PCRE_ERROR_NOMATCH) {
      if (!(options & AFTER_EMPTY_MATCH) || at >= length) return count;
      at = next_character(subject, length, at, reads);
      options = PCRE_NO_UTF16_CHECK;
      continue;
    }
    if (result < 0) return result;

    if (found[0] == start && found[1] == end) {
      /* \K in a lookaround moved the start back and nothing was consumed, so the same match came again,
         as it would for ever. */
      if (at >= length) return count;
      at = next_character(subject, length, at, reads);
      continue;
    }
    start = found[0];
    end = found[1];

    int32_t *offsets = matches_add(groups, NULL);
    if (offsets == NULL) return MATCH_RESULT_MEMORY_ERROR;
    for (int i = 0; i < 2 * groups; i++) offsets[i] = found[i];
    count++;
    if (!global) return count;

    at = end;
    options = start == end ? PCRE_NO_UTF16_CHECK | AFTER_EMPTY_MATCH : PCRE_NO_UTF16_CHECK;
    /* \C can end a match inside a character, where the library must not start without its check. */
    if (reads.utf && is_inside_character(subject, length, at)) return PCRE_ERROR_BADUTF16_OFFSET;
  }
}

/* Match-all, as described above; the tables hold the matches found till it ended. */
MODULE_EXPORT(SVLB_PCRE16_MatchAll)
int SVLB_PCRE16_MatchAll(const pcre16 *code, const pcre16_extra *extra, PCRE_SPTR16 subject, int length, int global,
                         int reserved) {
  (void)reserved;
  if (!matches_begin()) return MATCH_RESULT_MEMORY_ERROR;
  int groups;
  pcre16_fullinfo(code, NULL, PCRE_INFO_CAPTURECOUNT, &groups);
  groups++;
  int *found = malloc(3 * groups * sizeof(int));
  if (found == NULL) return PCRE_ERROR_NOMEMORY;
  pcre16_callout = count_step;
  int result = match_all(code, extra, subject, length, global, groups, found);
  free(found);
  return result;
}
