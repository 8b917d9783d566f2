#include "pcre.h"

#include "native.h"

int SVLB_PCRE16_MatchAll(const pcre16 *, const pcre16_extra *, PCRE_SPTR16, int, int, int);
const pcre16_extra *getExtraAddress(void);

static pcre16 *code;
static PCRE_UCHAR16 *subject;
static int subject_length;

static PCRE_UCHAR16 *widen(const char *text, size_t length) {
  PCRE_UCHAR16 *wide = malloc((length + 1) * sizeof(PCRE_UCHAR16));
  for (size_t i = 0; i < length; i++) wide[i] = (unsigned char)text[i];
  wide[length] = 0;
  return wide;
}

static void prepare(const char *pattern, const char *text, size_t length) {
  const char *error;
  int offset;
  code = pcre16_compile(widen(pattern, strlen(pattern)), 0, &error, &offset, NULL);
  subject = widen(text, length);
  subject_length = (int)length;
}

static int find_all(void) { return SVLB_PCRE16_MatchAll(code, getExtraAddress(), subject, subject_length, 1, 0); }
