/* Character properties; see utypes.h. */
#ifndef UNICODE_UCHAR_H
#define UNICODE_UCHAR_H

#include <cctype>
#include <cstdlib>
#include <cstring>

#include "unicode-tables.h"
#include "utypes.h"

/* The categories in ICU's order, which unicode-tables.ts follows. */
enum : std::uint32_t {
  U_GC_CN_MASK = 1 << 0,
  U_GC_LU_MASK = 1 << 1,
  U_GC_LL_MASK = 1 << 2,
  U_GC_LT_MASK = 1 << 3,
  U_GC_LM_MASK = 1 << 4,
  U_GC_LO_MASK = 1 << 5,
  U_GC_MN_MASK = 1 << 6,
  U_GC_ME_MASK = 1 << 7,
  U_GC_MC_MASK = 1 << 8,
  U_GC_ND_MASK = 1 << 9,
  U_GC_NL_MASK = 1 << 10,
  U_GC_NO_MASK = 1 << 11,
  U_GC_ZS_MASK = 1 << 12,
  U_GC_ZL_MASK = 1 << 13,
  U_GC_ZP_MASK = 1 << 14,
  U_GC_CC_MASK = 1 << 15,
  U_GC_CF_MASK = 1 << 16,
  U_GC_CO_MASK = 1 << 17,
  U_GC_CS_MASK = 1 << 18,
  U_GC_PD_MASK = 1 << 19,
  U_GC_PS_MASK = 1 << 20,
  U_GC_PE_MASK = 1 << 21,
  U_GC_PC_MASK = 1 << 22,
  U_GC_PO_MASK = 1 << 23,
  U_GC_SM_MASK = 1 << 24,
  U_GC_SC_MASK = 1 << 25,
  U_GC_SK_MASK = 1 << 26,
  U_GC_SO_MASK = 1 << 27,
  U_GC_PI_MASK = 1 << 28,
  U_GC_PF_MASK = 1 << 29,
  U_CHAR_CATEGORY_COUNT = 30,

  U_GC_L_MASK = U_GC_LU_MASK | U_GC_LL_MASK | U_GC_LT_MASK | U_GC_LM_MASK | U_GC_LO_MASK,
  U_GC_M_MASK = U_GC_MN_MASK | U_GC_ME_MASK | U_GC_MC_MASK,
  U_GC_N_MASK = U_GC_ND_MASK | U_GC_NL_MASK | U_GC_NO_MASK,
  U_GC_Z_MASK = U_GC_ZS_MASK | U_GC_ZL_MASK | U_GC_ZP_MASK,
  U_GC_C_MASK = U_GC_CN_MASK | U_GC_CC_MASK | U_GC_CF_MASK | U_GC_CO_MASK | U_GC_CS_MASK,
  U_GC_P_MASK = U_GC_PD_MASK | U_GC_PS_MASK | U_GC_PE_MASK | U_GC_PC_MASK | U_GC_PO_MASK | U_GC_PI_MASK | U_GC_PF_MASK,
  U_GC_S_MASK = U_GC_SM_MASK | U_GC_SC_MASK | U_GC_SK_MASK | U_GC_SO_MASK,
};

enum { U_FOLD_CASE_DEFAULT };
enum UCharNameChoice { U_UNICODE_CHAR_NAME, U_EXTENDED_CHAR_NAME };

inline const character_record &character_properties(UChar32 c) {
  if (static_cast<std::uint32_t>(c) > 0x10ffff) return character_records[0];
  return character_records[character_blocks[character_block_of[c / CHARACTER_BLOCK]][c % CHARACTER_BLOCK]];
}

inline int u_charType(UChar32 c) { return character_properties(c).category; }
inline UChar32 u_foldCase(UChar32 c, int) { return c + character_properties(c).to_folded; }
inline UChar32 u_tolower(UChar32 c) { return c + character_properties(c).to_lower; }
inline UChar32 u_toupper(UChar32 c) { return c + character_properties(c).to_upper; }

inline bool is_of(UChar32 c, std::uint32_t categories) { return (1u << u_charType(c) & categories) != 0; }

inline bool u_isblank(UChar32 c) { return c == '\t' || is_of(c, U_GC_ZS_MASK); }

inline bool u_isspace(UChar32 c) {
  return (c >= '\t' && c <= '\r') || (c >= 0x1c && c <= 0x1f) || c == 0x85 || is_of(c, U_GC_Z_MASK);
}

/* The value of a digit in any script, or of an ASCII or fullwidth letter; -1 when the radix lacks it. */
inline int u_digit(UChar32 c, std::int8_t radix) {
  int value = -1;
  if (is_of(c, U_GC_ND_MASK)) {
    /* The digits of a script stand together, in order; some scripts have several sets in a row. */
    UChar32 zero = c;
    while (is_of(zero - 1, U_GC_ND_MASK)) zero--;
    value = (c - zero) % 10;
  } else {
    UChar32 letter = c >= 0xff21 && c <= 0xff5a ? c - 0xff21 + 'A' : c;
    if (letter < 0x80 && std::isalpha(letter)) value = std::tolower(letter) - 'a' + 10;
  }
  return value < radix ? value : -1;
}

/* Finds a character by its full name, in any case. Only a few kinds of characters have their names by a rule. */
inline UChar32 u_charFromName(UCharNameChoice choice, const char *name, UErrorCode *error) {
  if (choice == U_UNICODE_CHAR_NAME) {
    std::string line = "\n";
    for (const char *at = name; *at; at++) line += static_cast<char>(std::toupper(*at));
    for (const char *prefix : {"\nCJK UNIFIED IDEOGRAPH-", "\nTANGUT IDEOGRAPH-"}) {
      if (line.rfind(prefix, 0) != 0) continue;
      const char *digits = line.c_str() + std::strlen(prefix);
      char *end;
      UChar32 c = static_cast<UChar32>(std::strtol(digits, &end, 16));
      if (*end == 0 && end - digits >= 4 && is_of(c, U_GC_LO_MASK)) return c;
    }
    line += ';';
    if (const char *found = std::strstr(character_names, line.c_str())) {
      return static_cast<UChar32>(std::strtol(found + line.size(), nullptr, 16));
    }
  }
  *error = U_INVALID_CHAR_FOUND;
  return 0;
}

#endif
