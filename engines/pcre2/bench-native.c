/* The native side of the benchmark: runs one case as bench.ts does, with the same match-all.
   Arguments: pattern, text, how often the text is repeated, compile options, rounds, runs in a
   round, and whether each run compiles the pattern anew. Prints the number of matches in a round and
   the milliseconds of the quickest one. */
#include "pcre2.h"

#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <time.h>

int SVLB_PCRE2_MatchAll(const pcre2_code *, PCRE2_SPTR, PCRE2_SIZE, pcre2_match_data *, pcre2_match_context *, int,
                        int);

/* What the module's glue asks for while it debugs, which never happens here. */
int debug_event(const int32_t *record) {
  (void)record;
  return 0;
}
int pcre2_match_traced_16(const pcre2_code *code, PCRE2_SPTR subject, PCRE2_SIZE length, PCRE2_SIZE start,
                          uint32_t options, pcre2_match_data *data, pcre2_match_context *context) {
  return pcre2_match(code, subject, length, start, options, data, context);
}

static PCRE2_UCHAR *widen(const char *text, size_t repeat, size_t *length) {
  size_t once = strlen(text);
  PCRE2_UCHAR *wide = malloc((once * repeat + 1) * sizeof(PCRE2_UCHAR));
  for (size_t i = 0; i < once * repeat; i++) wide[i] = (unsigned char)text[i % once];
  *length = once * repeat;
  return wide;
}

static double now(void) {
  struct timespec time;
  clock_gettime(CLOCK_MONOTONIC, &time);
  return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
}

int main(int count, char **arguments) {
  if (count != 8) return 2;
  size_t pattern_length, subject_length;
  PCRE2_UCHAR *pattern = widen(arguments[1], 1, &pattern_length);
  PCRE2_UCHAR *subject = widen(arguments[2], strtoul(arguments[3], NULL, 10), &subject_length);
  uint32_t options = strtoul(arguments[4], NULL, 10);
  int rounds = atoi(arguments[5]), runs = atoi(arguments[6]), compiles = atoi(arguments[7]);

  pcre2_code *code = NULL;
  pcre2_match_data *data = NULL;
  double best = 1e9;
  int matches = 0;
  for (int round = 0; round < rounds; round++) {
    double start = now();
    matches = 0;
    for (int run = 0; run < runs; run++) {
      if (code == NULL || compiles) {
        int error;
        PCRE2_SIZE offset;
        pcre2_match_data_free(data);
        pcre2_code_free(code);
        code = pcre2_compile(pattern, pattern_length, options, &error, &offset, NULL);
        data = pcre2_match_data_create_from_pattern(code, NULL);
      }
      matches += SVLB_PCRE2_MatchAll(code, subject, subject_length, data, NULL, 1, 0);
    }
    double time = now() - start;
    if (time < best) best = time;
  }
  printf("%d %.4f\n", matches, best);
  return 0;
}
