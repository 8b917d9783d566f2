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
} match_table;

static match_table match_offsets;       /* start and end of each entry, in the engine's units */
static match_table match_utf16_offsets; /* the same in UTF-16 code units; empty where these are the engine's */
static match_table match_group_offsets; /* the first entry of each match, then the number of entries */
static match_table match_group_nums;    /* the group number of each entry */
static match_table match_marks;         /* the address of each match's mark name (UTF-16), or 0 */

/* What the tables have room for. They grow together, so that a match needs one test. */
static size_t entry_room;
static size_t match_room;

static int table_resize(match_table *table, size_t length) {
  if (length > SIZE_MAX / sizeof(int32_t)) return 0;
  int32_t *items = (int32_t *)realloc(table->items, length * sizeof(int32_t));
  if (items == NULL) return 0;
  table->items = items;
  return 1;
}

static int tables_grow(uint32_t groups) {
  size_t entries = 2 * (match_group_nums.length + groups) + 1024;
  size_t matches = 2 * match_marks.length + 512;
  if (!table_resize(&match_offsets, 2 * entries) || !table_resize(&match_group_nums, entries) ||
      !table_resize(&match_group_offsets, matches + 1) || !table_resize(&match_marks, matches)) {
    return 0;
  }
  entry_room = entries;
  match_room = matches;
  return 1;
}

/* Empties the tables at the start of a match-all call; 0 when there is no memory. */
static inline int matches_begin(void) {
  match_offsets.length = match_utf16_offsets.length = match_group_nums.length = match_marks.length = 0;
  match_group_offsets.length = 0;
  if (match_room == 0 && !tables_grow(0)) return 0;
  match_group_offsets.items[match_group_offsets.length++] = 0;
  return 1;
}

/* Appends a match whose groups are numbered 0 to groups - 1. Returns the place for the start and end
   of each, or NULL, with the tables as they were, when there is no memory. */
static inline int32_t *matches_add(uint32_t groups, const void *mark) {
  size_t entry = match_group_nums.length;
  if ((entry + groups > entry_room || match_marks.length == match_room) && !tables_grow(groups)) return NULL;
  int32_t *numbers = match_group_nums.items + entry;
  for (uint32_t group = 0; group < groups; group++) numbers[group] = (int32_t)group;
  match_group_nums.length = entry + groups;
  match_offsets.length = 2 * (entry + groups);
  match_group_offsets.items[match_group_offsets.length++] = (int32_t)(entry + groups);
  match_marks.items[match_marks.length++] = (int32_t)(intptr_t)mark;
  return match_offsets.items + 2 * entry;
}

/* For engines that count bytes, after the last match: the place for the UTF-16 offsets of all entries,
   or NULL when there is no memory. */
static inline int32_t *matches_add_utf16(void) {
  if (!table_resize(&match_utf16_offsets, match_offsets.length + 1)) return NULL;
  match_utf16_offsets.length = match_offsets.length;
  return match_utf16_offsets.items;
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
