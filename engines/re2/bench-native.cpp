#include "engine.cpp"

#include "native.h"

static re2::RE2 *regex;
static subject *text_subject;

static void prepare(const char *pattern, const char *text, size_t length) {
  regex = RE2_CreateRegex(pattern, strlen(pattern));
  text_subject = RE2_CreateSubject(text, length);
}

static int find_all() { return RE2_MatchAll(regex, text_subject, 1); }
