/* Included in the matchers of both generations of PCRE: how they find the places where a match may start,
   eight or sixteen code units at a time. The libraries look at each by itself. */
#include <wasm_simd128.h>

/* Of the glue: whether it has taken the match and wants the next one from its end on. */
int take_match(uint32_t options);

/* Only for these functions: elsewhere the compiler would use it to copy a few numbers, which takes longer. */
#define SIMD __attribute__((target("simd128")))

/* Most places are near, where a step by eight would not pay. */
#define NEAR 4

SIMD static const uint16_t *find_far_unit(const uint16_t *at, const uint16_t *end, uint16_t one, uint16_t other) {
  const v128_t ones = wasm_u16x8_splat(one), others = wasm_u16x8_splat(other);
  for (; end - at >= 8; at += 8) {
    const v128_t units = wasm_v128_load(at);
    const v128_t found = wasm_v128_or(wasm_i16x8_eq(units, ones), wasm_i16x8_eq(units, others));
    if (wasm_v128_any_true(found)) return at + __builtin_ctz(wasm_i16x8_bitmask(found));
  }
  while (at < end && *at != one && *at != other) at++;
  return at;
}

/* The first place of one of two code units, or the end. */
static inline const uint16_t *find_unit(const uint16_t *at, const uint16_t *end, uint16_t one, uint16_t other) {
  for (int steps = NEAR; steps > 0; steps--, at++) {
    if (at >= end || *at == one || *at == other) return at;
  }
  return find_far_unit(at, end, one, other);
}

/* In a bitmap of 256 code units the last bit stands for all higher ones, too. */
static inline int is_in_bitmap(const uint8_t *bitmap, uint16_t unit) {
  const unsigned bit = unit > 255 ? 255 : unit;
  return bitmap[bit / 8] >> (bit % 8) & 1;
}

SIMD static const uint16_t *find_far_start(const uint16_t *at, const uint16_t *end, const uint8_t *bitmap) {
  const v128_t lower_half = wasm_v128_load(bitmap), upper_half = wasm_v128_load(bitmap + 16);
  const v128_t bits = wasm_u64x2_splat(0x8040201008040201);
  const v128_t highest = wasm_u16x8_splat(255);
  for (; end - at >= 16; at += 16) {
    const v128_t units = wasm_u8x16_narrow_i16x8(wasm_u16x8_min(wasm_v128_load(at), highest),
                                                 wasm_u16x8_min(wasm_v128_load(at + 8), highest));
    /* A place outside of its half gives 0. */
    const v128_t byte = wasm_u8x16_shr(units, 3);
    const v128_t row = wasm_v128_or(wasm_i8x16_swizzle(lower_half, byte),
                                    wasm_i8x16_swizzle(upper_half, wasm_i8x16_sub(byte, wasm_u8x16_splat(16))));
    const v128_t bit = wasm_i8x16_swizzle(bits, wasm_v128_and(units, wasm_u8x16_splat(7)));
    const v128_t found = wasm_i8x16_eq(wasm_v128_and(row, bit), bit);
    if (wasm_v128_any_true(found)) return at + __builtin_ctz(wasm_i8x16_bitmask(found));
  }
  while (at < end && !is_in_bitmap(bitmap, *at)) at++;
  return at;
}

/* The first place of a code unit that is in the bitmap, or the end. */
static inline const uint16_t *find_start(const uint16_t *at, const uint16_t *end, const uint8_t *bitmap) {
  for (int steps = NEAR; steps > 0; steps--, at++) {
    if (at >= end || is_in_bitmap(bitmap, *at)) return at;
  }
  return find_far_start(at, end, bitmap);
}

/* The class with which a pattern begins when it takes all characters that it can and gives none back, as in
   `[a-z]+@`; else NULL. Where the match fails after them, it would fail in the same way from each of them. */
static const uint8_t *get_first_run(const uint16_t *code) {
  const uint16_t *first = code + 1 + LINK_SIZE, *repeat = first + 1 + 32 / sizeof(uint16_t);
  const int is_run = *code == OP_BRA && code[GET(code, 1)] == OP_KET && *first == OP_CLASS && *repeat == OP_CRPOSPLUS;
  return is_run ? (const uint8_t *)(first + 1) : NULL;
}

/* The next place to try after a match from `start` has failed. */
static inline const uint16_t *skip_run(const uint16_t *start, const uint16_t *end, const uint8_t *run) {
  const uint16_t *at = start;
  while (at < end && *at <= 255 && is_in_bitmap(run, *at)) at++;
  return at == start ? at + 1 : at;
}
