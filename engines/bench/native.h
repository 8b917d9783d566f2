/* The native side of a benchmark. The source that includes it says how to prepare a pattern and a text,
   both ASCII, and how to find all matches.
   Arguments: pattern, text, how often the text is repeated, rounds. Prints the number of matches and the
   milliseconds of the quickest round. */
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <time.h>

static void prepare(const char *pattern, const char *text, size_t length);
static int find_all(void);

static double now(void) {
  struct timespec time;
  clock_gettime(CLOCK_MONOTONIC, &time);
  return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
}

int main(int count, char **arguments) {
  if (count != 5) return 2;
  size_t once = strlen(arguments[2]), length = once * strtoul(arguments[3], NULL, 10);
  char *text = (char *)malloc(length);
  for (size_t i = 0; i < length; i++) text[i] = arguments[2][i % once];
  prepare(arguments[1], text, length);

  int matches = 0;
  double best = 1e9;
  for (int round = atoi(arguments[4]); round > 0; round--) {
    double start = now();
    matches = find_all();
    double time = now() - start;
    if (time < best) best = time;
  }
  printf("%d %.4f\n", matches, best);
  return 0;
}
