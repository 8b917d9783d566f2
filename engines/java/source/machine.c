/* The matching machine: runs a program over a text. `operations.ts` says what each instruction does; the
   recipe makes `operations.h` of it. The machine keeps its own stack, so long texts and deep loops need no
   call stack. */
#include <stdint.h>
#include <stdlib.h>
#include <string.h>
#include "operations.h"

#define EXPORT(name) __attribute__((export_name(name)))
#define IMPORT(name) __attribute__((import_module("java"), import_name(name)))

/* What only `unicode/` knows; a place of -1 means that there is none. */
IMPORT("isBoundary") int is_boundary(int assertion, int position, int reached);
IMPORT("referenceEnd") int reference_end(int start, int end, int position, int folding);
IMPORT("clusterEnd") int cluster_end(int position);
IMPORT("composedEnd") int composed_end(int position, int set, int index);
IMPORT("giveUp") _Noreturn void give_up(void);

/* Answers of a set table. */
enum { OUTSIDE, INSIDE, PAIR };

enum { NO_SET = -1, UNBOUNDED = INT32_MAX };

/* Beyond this many numbers on the stack the machine gives up, as Java would long before. */
#define STACK_LIMIT (1 << 26)

/* So many VISIT instructions a search runs without looking anything up; most searches end before. */
#define FREE_VISITS 1000

/* As `machine.ts` writes it. */
typedef struct {
  int32_t slot_count, clear_slot_count, group_count, visit_slot, visit_count;
  int32_t start_kind, start_operand, skips_pairs;
  const int32_t *code, *pages, *set_ends, *flips;
  const uint8_t *bits;
} Program;

static const Program *program;
static const uint16_t *text;
static int end;
static int32_t *slots;
static int32_t *stack;
static int stack_length;
static int32_t *offsets;
static int offset_count, offset_length;
static int last_match_end, reached;
static int32_t **visits;
static int visit_period;
static int visits_left;

static void *resize(void *block, size_t bytes) {
  void *larger = realloc(block, bytes);
  if (!larger) give_up();
  return larger;
}

static inline int is_high(int unit) { return (unit & 0xfc00) == 0xd800; }
static inline int is_low(int unit) { return (unit & 0xfc00) == 0xdc00; }
static inline int is_line_end(int unit) {
  return unit == 0x0a || unit == 0x0d || unit == 0x85 || unit == 0x2028 || unit == 0x2029;
}
static int is_between_halves(int at) { return at > 0 && at < end && is_low(text[at]) && is_high(text[at - 1]); }

/* The place one code point back; half a pair at `lowest` counts as one. */
static int step_back(int lowest, int at) {
  return at - 2 >= lowest && is_low(text[at - 1]) && is_high(text[at - 2]) ? at - 2 : at - 1;
}

/* The place `distance` code points back, or the start if there are fewer. A distance that has wrapped around
   in 32 bits is measured forward and then taken back, as Java does it; the lowest one is none. */
static int go_back(int position, int distance) {
  int place = position;
  if (distance >= 0) {
    for (int left = distance; left > 0 && place > 0; left--) place = step_back(0, place);
    return place;
  }
  for (int left = (int)-(uint32_t)distance; left > 0 && place < end; left--) place += 1 + is_between_halves(place + 1);
  return position - (place - position);
}

static inline int answer(int set, int unit) {
  return program->bits[program->pages[set | unit >> 8] | (unit & 255)];
}

/* How many code units the code point at a high surrogate takes when the set contains it, else 0. */
static __attribute__((noinline)) int width_of_pair(int set, int at) {
  const int width = 1 + is_between_halves(at + 1);
  const int code_point = width == 1 ? text[at] : 0x10000 + ((text[at] - 0xd800) << 10) + (text[at + 1] - 0xdc00);
  const int first = set == 0 ? 0 : program->set_ends[set / 256 - 1];
  int low = first, high = program->set_ends[set / 256];
  while (low < high) {
    const int middle = (low + high) / 2;
    if (program->flips[middle] <= code_point) low = middle + 1;
    else high = middle;
  }
  return (low - first) & 1 ? width : 0;
}

/* How many code units the code point at a position takes when the set contains it, else 0. */
static inline int width_at(int set, int at) {
  if (at >= end) return 0;
  const int found = answer(set, text[at]);
  return found == PAIR ? width_of_pair(set, at) : found;
}

/* Whether the code point at a position may be in a set; one that is a surrogate pair always may. */
static inline int may_contain(int set, int at) { return at < end && answer(set, text[at]) != OUTSIDE; }

/* The last place, from `highest` down to `lowest`, where a code point of the set may stand, or -1. */
static int last_place_for(int set, int lowest, int highest) {
  int at = highest;
  while (at >= lowest && !may_contain(set, at)) at = step_back(lowest, at);
  return at >= lowest ? at : -1;
}

static int is_between_cr_lf(int at) { return text[at] == 0x0a && at > 0 && text[at - 1] == 0x0d; }

/* Whether a condition holds at a position. */
static int holds(int assertion, int at) {
  switch (assertion) {
    case IS_TEXT_START:
      return at == 0;
    case IS_TEXT_END:
      return at == end;
    case IS_LAST_MATCH_END:
      return at == last_match_end;
    case IS_LINE_START:
      return at != end && (at == 0 || (is_line_end(text[at - 1]) && !is_between_cr_lf(at)));
    case IS_UNIX_LINE_START:
      return at != end && (at == 0 || text[at - 1] == 0x0a);
    case IS_LINE_END:
      return at == end || (is_line_end(text[at]) && !is_between_cr_lf(at));
    case IS_UNIX_LINE_END:
      return at == end || text[at] == 0x0a;
    case IS_TEXT_OR_LAST_LINE_END:
      if (at == end - 2) return text[at] == 0x0d && text[at + 1] == 0x0a;
      return at == end || (at == end - 1 && is_line_end(text[at]) && !is_between_cr_lf(at));
    case IS_UNIX_TEXT_OR_LAST_LINE_END:
      return at == end || (at == end - 1 && text[at] == 0x0a);
    default:
      return is_boundary(assertion, at, reached);
  }
}

static int possible_start(int at) {
  switch (program->start_kind) {
    case START_UNIT:
      while (at < end && text[at] != program->start_operand) at++;
      return at < end ? at : end + 1;
    case START_SET:
      while (at < end && answer(program->start_operand, text[at]) == OUTSIDE) at++;
      return at < end ? at : end + 1;
    case START_TEXT_START:
      return at == 0 ? 0 : end + 1;
    case START_LINE_START:
      /* Behind a line's end; the match itself finds out whether a line begins there. */
      while (at > 0 && at < end && !is_line_end(text[at - 1])) at++;
      return at;
    default:
      return at;
  }
}

/* The first place from a position on where a match can begin, or one behind the text's end. The search as a
   whole began at `from`. */
static int next_start(int at, int from) {
  do at = possible_start(at);
  while (program->skips_pairs && at > from && is_between_halves(at) && ++at);
  return at;
}

/* The set with which a pattern begins when it takes all characters of it that there are and gives none back,
   as in `[a-z]+@`, or NO_SET. A group could keep something from one attempt to the next. */
static int find_first_run(void) {
  const int32_t *first = program->code + 1;
  const int is_run = first[0] == OP_SET_TIMES && first[2] == 1 && first[3] == OP_SET_POSSESSIVE &&
                     first[4] == first[1] && first[5] == UNBOUNDED && program->group_count == 1;
  return is_run ? first[1] : NO_SET;
}

/* Where to go on after a failure: behind the first run, since it would fail from each of its characters. */
static int skip_run(int first_run, int start) {
  int at = start;
  if (first_run != NO_SET) {
    while (at < end && answer(first_run, text[at]) == INSIDE) at++;
  }
  return at == start ? start + 1 : at;
}

static void store_match(int start, int position) {
  const int width = program->group_count * 2;
  if (offset_count + width > offset_length) {
    offset_length = offset_length * 2 + width;
    offsets = resize(offsets, offset_length * sizeof *offsets);
  }
  slots[0] = start;
  slots[1] = position;
  for (int slot = 0; slot < width; slot++) offsets[offset_count + slot] = slots[slot];
  for (int slot = 0; slot < program->clear_slot_count; slot++) slots[slot] = -1;
  offset_count += width;
}

/* An entry of the stack is a position and the instruction to go on with, or an old value and ~slot. Below it
   an instruction may keep more numbers, which it takes off itself. */
#define PUSH(first, second) (stack[height] = (first), stack[height + 1] = (second), height += 2)
#define FAIL_IF(condition) if (condition) goto fail
#define NEXT(length) { at += (length); continue; }

/* Where the match that begins at a place ends, or -1. */
static int match_at(const int start) {
  const int32_t *const code = program->code;
  int32_t *const slots_here = slots;
#define slots slots_here
  int position = start, height = 0;
  const int32_t *at = code + 1;
  PUSH(0, 0);

  for (;;) {
    if (height + 8 > stack_length) {
      if (stack_length >= STACK_LIMIT) give_up();
      stack_length = stack_length ? stack_length * 2 : 1024;
      stack = resize(stack, stack_length * sizeof *stack);
    }
    switch (*at) {
      case OP_MATCH:
        return position;
      case OP_GIVE_UP:
        return -1;
      case OP_FAIL:
        goto fail;

      case OP_UNIT:
        FAIL_IF(position >= end || text[position] != at[1]);
        position++;
        NEXT(2)
      case OP_UNITS: {
        const int count = at[1];
        FAIL_IF(position + count > end);
        for (int index = 0; index < count; index++) FAIL_IF(text[position + index] != at[2 + index]);
        position += count;
        NEXT(2 + count)
      }
      case OP_SET: {
        const int width = width_at(at[1], position);
        FAIL_IF(width == 0);
        position += width;
        NEXT(2)
      }
      case OP_SET_TIMES:
        for (int count = at[2]; count > 0; count--) {
          const int width = width_at(at[1], position);
          FAIL_IF(width == 0);
          position += width;
        }
        NEXT(3)

      case OP_SET_POSSESSIVE:
      case OP_SET_GREEDY: {
        const int set = at[1], most = at[2], lowest = position;
        /* In code units: each pair that is taken moves it on by one. */
        int limit = end - position > most ? position + most : end;
        /* What `width_at` does, written out: long runs take a third of the time. */
        while (position < limit) {
          const int found = answer(set, text[position]);
          if (found == INSIDE) {
            position++;
            continue;
          }
          if (found == OUTSIDE) break;
          const int width = width_of_pair(set, position);
          if (width == 0) break;
          position += width;
          if (width == 2 && limit < end) limit++;
        }
        if (*at == OP_SET_POSSESSIVE) NEXT(3)
        const int following = at[3];
        at += 4;
        if (following >= 0) FAIL_IF((position = last_place_for(following, lowest, position)) < 0);
        if (position > lowest) {
          stack[height++] = lowest;
          PUSH(position, at - code);
        }
        NEXT(3)
      }
      case OP_SET_GREEDY_BACK: {
        const int lowest = stack[--height], following = at[2];
        position = step_back(lowest, position);
        if (following >= 0) FAIL_IF((position = last_place_for(following, lowest, position)) < 0);
        if (position > lowest) {
          stack[height++] = lowest;
          PUSH(position, at - code);
        }
        NEXT(3)
      }
      case OP_SET_LAZY: {
        /* Counts how many more may be taken. */
        int limit = at[2];
        const int set = at[1], following = at[3];
        at += 4;
        while (following >= 0 && !may_contain(following, position)) {
          const int width = limit == 0 ? 0 : width_at(set, position);
          FAIL_IF(width == 0);
          position += width;
          limit--;
        }
        stack[height++] = limit;
        PUSH(position, at - code);
        NEXT(3)
      }
      case OP_SET_LAZY_MORE: {
        int limit = stack[--height];
        const int set = at[1], following = at[2];
        do {
          const int width = limit == 0 ? 0 : width_at(set, position);
          FAIL_IF(width == 0);
          position += width;
          limit--;
        } while (following >= 0 && !may_contain(following, position));
        stack[height++] = limit;
        PUSH(position, at - code);
        NEXT(3)
      }

      case OP_JUMP:
        at = code + at[1];
        continue;
      case OP_FORK:
        PUSH(position, at[1]);
        NEXT(2)
      case OP_FORK_BY_SET:
        if (at[1] >= 0 && !may_contain(at[1], position)) {
          at = code + at[2];
          continue;
        }
        if (at[3] < 0 || may_contain(at[3], position)) PUSH(position, at[2]);
        NEXT(4)
      case OP_BRANCH_BY_SET:
        if (width_at(at[1], position) > 0) NEXT(3)
        at = code + at[2];
        continue;

      case OP_MARK_POSITION:
        slots[at[1]] = position;
        NEXT(2)
      case OP_SAVE_POSITION:
        PUSH(slots[at[1]], ~at[1]);
        slots[at[1]] = position;
        NEXT(2)
      case OP_CAPTURE: {
        const int slot = at[1];
        PUSH(slots[slot], ~slot);
        PUSH(slots[slot + 1], ~(slot + 1));
        slots[slot] = slots[at[2]];
        slots[slot + 1] = position;
        NEXT(3)
      }
      case OP_KEEP_CAPTURE: {
        const int group = at[1], kept = at[2];
        if (slots[kept] < 0 && slots[at[3]] > at[4]) {
          PUSH(-1, ~kept);
          slots[kept] = slots[group];
          slots[kept + 1] = slots[group + 1];
        }
        NEXT(5)
      }
      case OP_RESTORE_CAPTURE: {
        const int group = at[1], kept = at[2];
        if (slots[kept] >= 0) {
          slots[group] = slots[kept];
          slots[group + 1] = slots[kept + 1];
          slots[kept] = -1;
        }
        NEXT(3)
      }

      case OP_LOOP_START:
      case OP_LOOP_ROUND: {
        const int count = at[1], start_slot = at[2];
        PUSH(slots[count], ~count);
        PUSH(slots[start_slot], ~start_slot);
        if (*at == OP_LOOP_START) slots[count] = 0;
        else {
          slots[count]++;
          slots[start_slot] = position;
        }
        NEXT(3)
      }
      case OP_LOOP_GREEDY:
      case OP_LOOP_LAZY: {
        const int rounds = slots[at[1]], behind = at[5];
        const int stands_still = rounds > at[6] && slots[at[2]] == position;
        if (stands_still || (rounds >= at[3] && rounds >= at[4])) {
          at = code + behind;
          continue;
        }
        if (rounds >= at[3]) {
          if (*at == OP_LOOP_LAZY) {
            PUSH(position, at + 7 - code);
            at = code + behind;
            continue;
          }
          PUSH(position, behind);
        }
        NEXT(7)
      }
      case OP_EXPECT_PROGRESS:
        FAIL_IF(slots[at[1]] > at[3] && slots[at[2]] == position);
        NEXT(4)
      case OP_FORGET_VISITS:
        slots[at[1]] = ++visit_period;
        NEXT(2)
      case OP_SKIP_VISIT:
        NEXT(slots[at[1]] < at[3] || slots[at[2]] == position ? 7 : 4)
      case OP_VISIT:
        if (visits_left > 0) visits_left--;
        else {
          int32_t **seen = &visits[at[2]];
          if (!*seen && !(*seen = calloc(end + 1, sizeof **seen))) give_up();
          FAIL_IF((*seen)[position] == slots[at[1]]);
          (*seen)[position] = slots[at[1]];
        }
        NEXT(3)

      case OP_MARK_CHOICES:
        slots[at[1]] = height;
        NEXT(2)
      case OP_COMMIT:
        height = slots[at[1]];
        NEXT(2)
      case OP_COMMIT_AND_FAIL:
        height = slots[at[1]];
        goto fail;
      case OP_NOTE_END:
        reached = position;
        NEXT(1)
      case OP_RETURN_TO:
        position = slots[at[1]];
        NEXT(2)
      case OP_EXPECT_POSITION:
        FAIL_IF(position != slots[at[1]]);
        NEXT(2)
      case OP_STEP_BACK:
        position -= at[1];
        FAIL_IF(position < 0);
        NEXT(2)
      case OP_LOOK_BACK: {
        const int least = at[2], most = at[3], by_code_point = at[4];
        slots[at[1]] = by_code_point ? go_back(position, most) : (int)((uint32_t)position - most);
        position = by_code_point ? go_back(position, least) : (int)((uint32_t)position - least);
        NEXT(5)
      }
      case OP_LOOK_BACK_MORE:
        FAIL_IF(position < 0 || position < slots[at[1]]);
        PUSH(at[2] ? step_back(0, position) : position - 1, at - code);
        NEXT(3)

      case OP_BACK_REFERENCE: {
        const int first = slots[at[1]], length = slots[at[1] + 1] - first;
        FAIL_IF(first < 0 || position + length > end);
        if (at[2] == 0) {
          FAIL_IF(memcmp(text + first, text + position, length * sizeof *text) != 0);
          position += length;
        } else {
          FAIL_IF((position = reference_end(first, first + length, position, at[2])) < 0);
        }
        NEXT(3)
      }
      case OP_ASSERT:
        FAIL_IF(!holds(at[1], position));
        NEXT(2)
      case OP_WORD_BOUNDARY: {
        const int before = position > 0 ? text[position - 1] : 0, behind = position < end ? text[position] : 0;
        if (before < 0x300 && behind < 0x300) {
          const int is_wanted = at[2] == IS_WORD_BOUNDARY || at[2] == IS_UNICODE_WORD_BOUNDARY;
          FAIL_IF((answer(at[1], before) != answer(at[1], behind)) != is_wanted);
        } else {
          FAIL_IF(!is_boundary(at[2], position, reached));
        }
        NEXT(3)
      }

      case OP_LINE_BREAK: {
        const int unit = position < end ? text[position] : 0;
        FAIL_IF(unit != 0x0b && unit != 0x0c && !is_line_end(unit));
        position++;
        at++;
        if (unit == 0x0d && position < end && text[position] == 0x0a) {
          PUSH(position, at - code);
          position++;
        }
        continue;
      }
      case OP_COMPOSED_SET: {
        FAIL_IF(position >= end);
        int count = 0;
        while (composed_end(position, at[1], count) >= 0) count++;
        FAIL_IF(count == 0);
        const int place = position;
        position = composed_end(place, at[1], 0);
        const int32_t *const next = at + 2;
        while (--count > 0) {
          if (height + 8 > stack_length) {
            stack_length *= 2;
            stack = resize(stack, stack_length * sizeof *stack);
          }
          PUSH(composed_end(place, at[1], count), next - code);
        }
        at = next;
        continue;
      }
      case OP_CLUSTER:
        FAIL_IF(position >= end);
        position = cluster_end(position);
        NEXT(1)
    }
    __builtin_unreachable();

  fail:
    for (;;) {
      height -= 2;
      position = stack[height];
      const int entry = stack[height + 1];
      if (entry >= 0) {
        at = code + entry;
        break;
      }
      slots[~entry] = position;
    }
  }
#undef slots
}

static void find_matches(int is_global) {
  const int first_run = find_first_run(), visit_slot = program->visit_slot;
  for (int from = 0; from <= end;) {
    visits_left = FREE_VISITS;
    if (visit_slot >= 0) slots[visit_slot] = ++visit_period;
    int start = next_start(from, from), position = -1;
    while (start <= end && (position = match_at(start)) < 0) start = next_start(skip_run(first_run, start), from);
    if (position < 0) return;
    store_match(start, position);
    if (!is_global) return;
    last_match_end = reached = position;
    from = position == start ? position + 1 : position;
  }
}

/* Finds the first match or all of them, one after the other as `Matcher.find` does. Answers how many numbers
   there are at `getOffsets`: the start and end of each group of each match, -1 for a group without part. */
EXPORT("findMatches")
int find(const Program *with, const uint16_t *in, int length, int is_global) {
  program = with;
  text = in;
  end = length;
  offset_count = last_match_end = reached = visit_period = 0;
  slots = resize(slots, program->slot_count * sizeof *slots);
  memset(slots, -1, program->slot_count * sizeof *slots);
  visits = calloc(program->visit_count + 1, sizeof *visits);
  find_matches(is_global);
  for (int index = 0; index < program->visit_count; index++) free(visits[index]);
  free(visits);
  return offset_count;
}

EXPORT("getOffsets")
const int32_t *get_offsets(void) { return offsets; }
