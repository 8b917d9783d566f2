/*
 * Takes down the groups of all matches while the crate's module believes that it builds lists and records of
 * them in JavaScript, which would take ten times as long as the search itself: these functions stand in for
 * the ones that it would call.
 *
 * For each group that took part in a match, the module makes a number of its start and one of its end, and adds
 * a record to the match's list. If the group has a name, it makes all that once more and sets the name to it.
 * Only groups that can stay out of a match have names, since each costs time; its length tells the group's number.
 */
#include <stdint.h>
#include <stdlib.h>
#include <string.h>

#define EXPORT(name) __attribute__((export_name(#name)))

/* The module never looks at the values that it gets, so there are none. */
typedef __externref_t value;
#define NO_VALUE __builtin_wasm_ref_null_extern()

/* In bytes of the text; -1 for a group that took no part. */
typedef struct {
  int32_t start, end;
} span;

static const span NO_SPAN = {-1, -1};

/* The length that group 1 has for a name; longer than the two names that end the record of a match. */
#define SHORTEST_NAME 5

/* Those of one match stand together: the whole match, then the groups. */
static span *spans;
static size_t span_count, capacity;
static int is_full;

/* With the whole match, which is group 0. */
static int32_t group_count;
/* By group. */
static uint8_t *has_name;

/* Where the present match begins, while its groups come. */
static size_t match;
static int is_match_open;
static int lists_to_skip;

/* The next group without a name, and the one before, as which the latest record was taken. */
static int32_t next_group, taken_as;
/* A group without a name stayed out of a match. */
static int is_incomplete;

static span latest_span;
static int32_t latest_length;

/* Tells of the next pattern; answers 0 when there is no memory. */
EXPORT(expect_groups) int expect_groups(int32_t count) {
  free(has_name);
  has_name = calloc(count, 1);
  group_count = count;
  return has_name != NULL;
}

EXPORT(expect_name) void expect_name(int32_t group) { has_name[group] = 1; }

/* Comes before a search; one for all matches puts them into a list, too. */
EXPORT(expect_matches) void expect_matches(int is_global) {
  span_count = 0;
  is_full = 0;
  is_incomplete = 0;
  lists_to_skip = is_global ? 1 : 0;
}

EXPORT(get_spans) span *get_spans(void) { return spans; }

/* Answers -1 when they did not fit into the memory, -2 when they cannot be told apart. */
EXPORT(count_spans) int32_t count_spans(void) {
  if (is_full) return -1;
  return is_incomplete ? -2 : (int32_t)span_count;
}

static int grow_table(size_t length) {
  size_t larger = 2 * (capacity + length) + 1024;
  span *moved = larger > SIZE_MAX / sizeof *spans ? NULL : realloc(spans, larger * sizeof *spans);
  if (!moved) return 0;
  spans = moved;
  capacity = larger;
  return 1;
}

static void begin_match(void) {
  size_t length = group_count;
  if (span_count + length > capacity && !grow_table(length)) {
    if (length > capacity) abort();
    /* The module cannot be stopped on its way, so the rest goes to the first match's place. */
    is_full = 1;
    span_count = 0;
  }
  match = span_count;
  span_count += length;
  is_match_open = 1;
  next_group = 0;
  memset(spans + match, 0xff, length * sizeof *spans);
}

EXPORT(make_number) value make_number(double number) {
  latest_span = (span){latest_span.end, (int32_t)number};
  return NO_VALUE;
}

EXPORT(make_text) value make_text(uint32_t address, int32_t length) {
  (void)address;
  latest_length = length;
  return NO_VALUE;
}

EXPORT(make_object) value make_object(void) { return NO_VALUE; }

EXPORT(make_list) value make_list(void) {
  if (lists_to_skip) lists_to_skip--;
  else begin_match();
  return NO_VALUE;
}

static int32_t find_unnamed(int32_t group) {
  while (group < group_count && has_name[group]) group++;
  return group;
}

EXPORT(add_to_list) int32_t add_to_list(value list, value item) {
  (void)list, (void)item;
  /* Between matches it is the list of them that grows. */
  if (!is_match_open) return 0;
  taken_as = next_group;
  if (taken_as < group_count) spans[match + taken_as] = latest_span;
  next_group = find_unnamed(taken_as + 1);
  return 0;
}

/* Sets a property that all records have. */
EXPORT(set_property) void set_property(value object, value name, value item) {
  (void)object, (void)name, (void)item;
}

EXPORT(set_name) int32_t set_name(value object, value name, value item) {
  (void)object, (void)name, (void)item;
  int32_t group = latest_length - SHORTEST_NAME + 1;
  if (group < 1) {
    is_match_open = 0;
    if (next_group < group_count) is_incomplete = 1;
  } else if (group < group_count) {
    if (taken_as < group_count) spans[match + taken_as] = NO_SPAN;
    next_group = taken_as;
    spans[match + group] = latest_span;
  }
  return 1;
}
