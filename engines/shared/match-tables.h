/* The result tables that every compiled engine module fills in its match-all call, and the getters
   through which the page's worker reads them. Include it in exactly one C or C++ source of a module.

   A match has one entry for each of its groups, group 0 first. The tables describe the last
   match-all call and stay valid until the next one. */
#ifndef MATCH_TABLES_H
#define MATCH_TABLES_H

#include <limits.h>
#include <stddef.h>
#include <stdint.h>
#include <stdlib.h>

#ifdef __cplusplus
#define MODULE_C extern "C"
#else
#define MODULE_C
#endif

/* Marks a function that the worker calls. A native build, as the benchmark makes, has no exports. */
#ifdef __wasm__
#define MODULE_EXPORT(name) MODULE_C __attribute__((export_name(#name)))
#else
#define MODULE_EXPORT(name) MODULE_C
#endif

/* What a match-all call returns when the tables do not fit in memory. */
#define MATCH_RESULT_MEMORY_ERROR INT_MIN

/* The position of a group that took no part in its match. */
#define NO_POSITION (-1)

typedef struct {
  int32_t *items;
  size_t length;
  size_t capacity;
} match_table;

static match_table match_offsets;       /* start and end of each entry, in the engine's units */
static match_table match_utf16_offsets; /* the same in UTF-16 code units; empty where these are the engine's */
static match_table match_group_offsets; /* the first entry of each match, then the number of entries */
static match_table match_group_nums;    /* the group number of each entry */
static match_table match_marks;         /* the address of each match's mark name (UTF-16), or 0 */

/* Appends `count` words, which the caller fills; NULL when there is no memory for them. */
static inline int32_t *table_append(match_table *table, size_t count) {
  size_t length = table->length + count;
  if (length > table->capacity) {
    size_t capacity = 2 * length + 1024;
    if (capacity > SIZE_MAX / sizeof(int32_t)) return NULL;
    int32_t *items = (int32_t *)realloc(table->items, capacity * sizeof(int32_t));
    if (items == NULL) return NULL;
    table->items = items;
    table->capacity = capacity;
  }
  int32_t *added = table->items + table->length;
  table->length = length;
  return added;
}

/* Empties the tables at the start of a match-all call; 0 when there is no memory. */
static inline int matches_begin(void) {
  match_offsets.length = match_utf16_offsets.length = match_group_offsets.length = 0;
  match_group_nums.length = match_marks.length = 0;
  int32_t *first = table_append(&match_group_offsets, 1);
  if (first == NULL) return 0;
  *first = 0;
  return 1;
}

/* Appends a match whose groups are numbered 0 to groups - 1, and returns the place for their
   2 * groups offsets; NULL, with the tables as they were, when there is no memory. */
static inline int32_t *matches_add(uint32_t groups) {
  size_t entries = match_group_nums.length;
  int32_t *numbers = table_append(&match_group_nums, groups);
  int32_t *end = table_append(&match_group_offsets, 1);
  int32_t *offsets = table_append(&match_offsets, 2 * (size_t)groups);
  if (numbers == NULL || end == NULL || offsets == NULL) {
    match_group_nums.length = entries;
    match_offsets.length = 2 * entries;
    if (end != NULL) match_group_offsets.length--;
    return NULL;
  }
  for (uint32_t group = 0; group < groups; group++) numbers[group] = (int32_t)group;
  *end = (int32_t)match_group_nums.length;
  return offsets;
}

#define TABLE_GETTERS(name, table)                                       \
  MODULE_EXPORT(name) int32_t *name(void) { return (table).items; }      \
  MODULE_EXPORT(name##Length) size_t name##Length(void) { return (table).length; }

TABLE_GETTERS(SVLB_GetMatchOffsets, match_offsets)
TABLE_GETTERS(SVLB_GetMatchUtf16Offsets, match_utf16_offsets)
TABLE_GETTERS(SVLB_GetMatchGroupOffsets, match_group_offsets)
TABLE_GETTERS(SVLB_GetMatchGroupNums, match_group_nums)
TABLE_GETTERS(SVLB_GetMatchMarkPointers, match_marks)

#endif
