/* Collation; see utypes.h. */
#ifndef UNICODE_COLL_H
#define UNICODE_COLL_H

#include <algorithm>

#include "unicode-tables.h"
#include "utypes.h"

namespace icu {

/* Compares texts by their letters alone (PRIMARY), as an equivalence class does, or by code units. */
class Collator {
public:
  enum Strength { PRIMARY, IDENTICAL };

  static Collator *createInstance(const Locale &, UErrorCode &) { return new Collator; }

  void setStrength(Strength strength) { strength_ = strength; }

  /* Writes as much of the key as there is room for, and answers its whole length with the final zero. */
  std::int32_t getSortKey(const UChar *text, std::int32_t length, std::uint8_t *key, std::int32_t room) const {
    std::int32_t at = 0;
    auto put = [&](UChar32 byte) {
      if (at < room) key[at] = static_cast<std::uint8_t>(byte);
      at++;
    };
    for (std::int32_t i = 0; i < length; i++) {
      UChar32 c = text[i];
      if (strength_ == PRIMARY) {
        if (c >= 0xd800 && c < 0xdc00 && i + 1 < length) c = 0x10000 + ((c & 0x3ff) << 10) + (text[++i] & 0x3ff);
        auto end = std::end(primary_equals);
        auto found = std::lower_bound(std::begin(primary_equals), end, c, [](auto &pair, UChar32 c) { return pair.character < c; });
        if (found != end && found->character == c) c = found->first_equal;
      }
      /* No byte but the last may be zero. */
      for (int shift = 14; shift >= 0; shift -= 7) put(0x80 | (c >> shift & 0x7f));
    }
    put(0);
    return at;
  }

private:
  Strength strength_ = IDENTICAL;
};

} // namespace icu

#endif
