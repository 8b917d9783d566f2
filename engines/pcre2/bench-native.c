#include "pcre2.h"

#include "native.h"

int SVLB_PCRE2_MatchAll(const pcre2_code *, PCRE2_SPTR, PCRE2_SIZE, pcre2_match_data *, pcre2_match_context *, int,
                        int);

/* What the module's glue asks for while it debugs, which never happens here. */
int debug_event(const int32_t *record) { return record == NULL; }
int pcre2_match_traced_16(const pcre2_code *code, PCRE2_SPTR subject, PCRE2_SIZE length, PCRE2_SIZE start,
                          uint32_t options, pcre2_match_data *data, pcre2_match_context *context) {
  return pcre2_match(code, subject, length, start, options, data, context);
}

static pcre2_code *code;
static pcre2_match_data *data;
static PCRE2_UCHAR *subject;
static size_t subject_length;

static PCRE2_UCHAR *widen(const char *text, size_t length) {
  PCRE2_UCHAR *wide = malloc((length + 1) * sizeof(PCRE2_UCHAR));
  for (size_t i = 0; i < length; i++) wide[i] = (unsigned char)text[i];
  return wide;
}

static void prepare(const char *pattern, const char *text, size_t length) {
  int error;
  PCRE2_SIZE offset;
  size_t pattern_length = strlen(pattern);
  code = pcre2_compile(widen(pattern, pattern_length), pattern_length, 0, &error, &offset, NULL);
  data = pcre2_match_data_create_from_pattern(code, NULL);
  subject = widen(text, length);
  subject_length = length;
}

static int find_all(void) { return SVLB_PCRE2_MatchAll(code, subject, subject_length, data, NULL, 1, 0); }
