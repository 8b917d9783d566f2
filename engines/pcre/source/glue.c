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

/* The run of match-all. */
static struct {
  int goes_on;    /* whether the matcher may look for the next match by itself */
  int at;         /* where the search starts or goes on */
  int start, end; /* of the latest match */
  int *found;     /* where the library leaves start and end of each group */
  int groups;
  PCRE_SPTR16 subject;
  int length;
  reading reads;
  int count;
} run;

/* Where a match ended inside a character, which \C can do, the library must not start without its check. */
static int may_start(int at) { return !run.reads.utf || !is_inside_character(run.subject, run.length, at); }

static int add_match(void) {
  int32_t *offsets = matches_add(run.groups, NULL);
  if (offsets == NULL) return 0;
  for (int i = 0; i < 2 * run.groups; i++) offsets[i] = run.found[i];
  run.start = run.found[0];
  run.at = run.end = run.found[1];
  run.count++;
  return 1;
}

/* The matcher asks whether to go on at the end of a match, which is then taken. Otherwise it returns, and
   search_all does what the match needs. */
int take_match(uint32_t options) {
  const int start = run.found[0], end = run.found[1];
  return run.goes_on && !(options & AFTER_EMPTY_MATCH) && start >= run.end && end > start && may_start(end) &&
         add_match();
}

static int search_all(const pcre16 *code, const pcre16_extra *extra, int global) {
  /* The first call checks the whole subject. To check it again each time would make the cost of many
     matches grow with the square of the length. */
  int options = 0;

  for (;;) {
    int result = pcre16_exec(code, extra, run.subject, run.length, run.at, options, run.found, 3 * run.groups);

    if (result == PCRE_ERROR_NOMATCH) {
      if (!(options & AFTER_EMPTY_MATCH) || run.at >= run.length) return run.count;
      run.at = next_character(run.subject, run.length, run.at, run.reads);
      options = PCRE_NO_UTF16_CHECK;
      continue;
    }
    if (result < 0) return result;

    if (run.found[0] == run.start && run.found[1] == run.end) {
      /* \K in a lookaround moved the start back and nothing was consumed, so the same match came again,
         as it would for ever. */
      if (run.at >= run.length) return run.count;
      run.at = next_character(run.subject, run.length, run.at, run.reads);
      continue;
    }
    if (!add_match()) return MATCH_RESULT_MEMORY_ERROR;
    if (!global) return run.count;

    options = run.start == run.end ? PCRE_NO_UTF16_CHECK | AFTER_EMPTY_MATCH : PCRE_NO_UTF16_CHECK;
    if (!may_start(run.at)) return PCRE_ERROR_BADUTF16_OFFSET;
  }
}

/* Lets the library find out with which characters a match can begin. Not while steps are counted, since it
   would take fewer. */
static pcre16_extra *study(const pcre16 *code) {
  const char *error;
  unsigned long options;
  pcre16_fullinfo(code, NULL, PCRE_INFO_OPTIONS, &options);
  return options & PCRE_AUTO_CALLOUT ? NULL : pcre16_study(code, 0, &error);
}

/* Finds the first match, or all, and fills the result tables. Answers the number of matches, a negative code
   of PCRE, or MATCH_RESULT_MEMORY_ERROR; the tables hold the matches found till then. */
MODULE_EXPORT(SVLB_PCRE16_MatchAll)
int SVLB_PCRE16_MatchAll(const pcre16 *code, const pcre16_extra *extra, PCRE_SPTR16 subject, int length, int global,
                         int reserved) {
  (void)reserved;
  if (!matches_begin()) return MATCH_RESULT_MEMORY_ERROR;

  pcre16_fullinfo(code, NULL, PCRE_INFO_CAPTURECOUNT, &run.groups);
  run.groups++;
  run.found = malloc(3 * run.groups * sizeof(int)); /* the library wants a third number for each group */
  if (run.found == NULL) return PCRE_ERROR_NOMEMORY;
  run.goes_on = global;
  run.at = run.end = 0;
  run.start = -1;
  run.subject = subject;
  run.length = length;
  run.reads = pattern_reading(code);
  run.count = 0;

  pcre16_callout = count_step;
  pcre16_extra with_study = *extra, *studied = study(code);
  if (studied != NULL) {
    with_study.flags |= PCRE_EXTRA_STUDY_DATA;
    with_study.study_data = studied->study_data;
  }
  int result = search_all(code, &with_study, global);
  pcre16_free_study(studied);
  free(run.found);
  return result;
}
