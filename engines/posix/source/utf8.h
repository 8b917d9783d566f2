/* Texts as they cross between the worker and the engine. */
#pragma once
#include <algorithm>
#include <string>

/* Reads UTF-8, which the worker's encoder never writes wrong. */
inline std::u32string decode(const char *bytes, std::size_t length) {
  std::u32string text;
  text.reserve(std::count_if(bytes, bytes + length, [](char byte) { return (byte & 0xc0) != 0x80; }));
  auto *at = reinterpret_cast<const unsigned char *>(bytes), *end = at + length;
  while (at < end) {
    char32_t c = *at++;
    int following = c >= 0xf0 ? 3 : c >= 0xe0 ? 2 : c >= 0xc0 ? 1 : 0;
    if (following > 0) c &= 0x3f >> following;
    for (; following > 0; following--) c = c << 6 | (*at++ & 0x3f);
    text.push_back(c);
  }
  return text;
}

inline int utf8_length(char32_t c) { return c < 0x80 ? 1 : c < 0x800 ? 2 : c < 0x10000 ? 3 : 4; }

/* Writes UTF-8. A replacement can ask for numbers that are no characters. */
inline std::string encode(const char32_t *text, const char32_t *end) {
  std::string bytes;
  for (; text < end; text++) {
    char32_t c = *text;
    if (c > 0x10ffff || (c >= 0xd800 && c < 0xe000)) c = 0xfffd;
    int length = utf8_length(c);
    static constexpr unsigned char first_bits[] = {0, 0, 0xc0, 0xe0, 0xf0};
    bytes.push_back(static_cast<char>(first_bits[length] | c >> 6 * (length - 1)));
    for (int left = length - 2; left >= 0; left--) bytes.push_back(static_cast<char>(0x80 | (c >> 6 * left & 0x3f)));
  }
  return bytes;
}
