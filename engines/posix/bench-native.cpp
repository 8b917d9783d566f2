#include "engine.cpp"

#include "native.h"

const std::exception &caught_exception() { std::abort(); }

static regex *extended_regex;
static subject *text_subject;

static void prepare(const char *pattern, const char *text, size_t length) {
  extended_regex = ERegex_CreateRegex(pattern, strlen(pattern), 0);
  text_subject = ERegex_CreateSubject(text, length);
}

static int find_all() { return ERegex_MatchAll(extended_regex, text_subject, 1); }
