/* What Boost's Unicode support asks of the ICU library, in as many functions as it calls. The tables
   behind them are written by ../unicode-tables.ts. */
#ifndef UNICODE_UTYPES_H
#define UNICODE_UTYPES_H

#include <cstdint>
#include <string>

using UChar = char16_t;
using UChar32 = char32_t;

#define U_NAMESPACE_QUALIFIER icu::
#define U_ICU_VERSION_MAJOR_NUM 72
#define U_SIZEOF_WCHAR_T __SIZEOF_WCHAR_T__

enum UErrorCode { U_ZERO_ERROR, U_INVALID_CHAR_FOUND };
inline bool U_SUCCESS(UErrorCode code) { return code == U_ZERO_ERROR; }

namespace icu {
struct Locale {};
struct UnicodeString : std::u16string {
  const UChar *getBuffer() const { return data(); }
};
} // namespace icu

inline std::size_t u_strlen(const UChar *text) { return std::char_traits<UChar>::length(text); }

#endif
