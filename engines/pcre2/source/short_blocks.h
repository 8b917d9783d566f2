/* Included before the sources that copy short blocks at every step: the matcher copies a frame at each
   branch, the substitution copies its output by the character. For memcpy and memset of a length that
   the compiler does not know it writes the instructions memory.copy and memory.fill, which leave
   WebAssembly each time; short blocks are done here instead. */
#include <stdint.h>
#include <string.h>

typedef uint64_t __attribute__((may_alias, aligned(1))) any_uint64;
typedef uint32_t __attribute__((may_alias, aligned(1))) any_uint32;
typedef uint16_t __attribute__((may_alias, aligned(1))) any_uint16;

#define LONGEST_SHORT_BLOCK 512

static inline __attribute__((always_inline)) void *copy_block(void *to, const void *from, size_t bytes) {
  if (bytes > LONGEST_SHORT_BLOCK || bytes % 2 != 0) return memcpy(to, from, bytes);
  char *target = to;
  const char *source = from, *end = source + bytes / 8 * 8;
  while (source < end) {
    *(any_uint64 *)target = *(const any_uint64 *)source;
    target += 8;
    source += 8;
  }
  if (bytes & 4) {
    *(any_uint32 *)target = *(const any_uint32 *)source;
    target += 4;
    source += 4;
  }
  if (bytes & 2) *(any_uint16 *)target = *(const any_uint16 *)source;
  return to;
}

static inline __attribute__((always_inline)) void *fill_block(void *to, int value, size_t bytes) {
  if (bytes > LONGEST_SHORT_BLOCK || bytes % 4 != 0) return memset(to, value, bytes);
  uint32_t word = (uint32_t)(value & 255) * 0x01010101u;
  for (char *at = to, *end = at + bytes; at < end; at += 4) *(any_uint32 *)at = word;
  return to;
}

#define memcpy(to, from, bytes) copy_block(to, from, bytes)
#define memset(to, value, bytes) fill_block(to, value, bytes)
