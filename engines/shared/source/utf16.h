/* Steps through a subject of UTF-16 code units, as both generations of PCRE read it. */
#ifndef UTF16_H
#define UTF16_H

#include <stddef.h>
#include <stdint.h>

/* How a pattern reads the subject, as far as it matters for going from match to match. */
typedef struct {
  int utf;
  int crlf_is_newline;
} reading;

static inline int is_high_surrogate(uint16_t unit) { return (unit & 0xfc00) == 0xd800; }
static inline int is_low_surrogate(uint16_t unit) { return (unit & 0xfc00) == 0xdc00; }

static inline int is_inside_character(const uint16_t *subject, size_t length, size_t at) {
  return at > 0 && at < length && is_low_surrogate(subject[at]) && is_high_surrogate(subject[at - 1]);
}

/* The position after the character at `at`; CR and LF together count as one where they end a line. */
static inline size_t next_character(const uint16_t *subject, size_t length, size_t at, reading reads) {
  size_t next = at + 1;
  if (next >= length) return next;
  if (reads.crlf_is_newline && subject[at] == '\r' && subject[next] == '\n') return next + 1;
  if (reads.utf && is_high_surrogate(subject[at]) && is_low_surrogate(subject[next])) return next + 1;
  return next;
}

#endif
