/* The POSIX engine: Boost.Regex over code points, with the functions that the pages' workers call.
   Texts come and go as UTF-8. A function that fails leaves the reason for ERegex_GetLastError. */
#include "utf8.h"

/* After the texts, since the library writes its messages with them. */
#include <boost/regex/v5/icu.hpp>
#include <string>
#include <vector>

#include "exceptions.h"
#include "match-tables.h"

namespace {

constexpr int FAILED = -1;
constexpr int TOO_COMPLEX = -2;

enum compile_flag { IGNORE_CASE = 1, MULTILINE = 2, DOT_ALL = 4, BASIC = 8 };
enum replace_flag { REPLACE_ALL = 1, EXTRACT = 2 };

std::string last_message;
const char *last_error = "";

/* For a `catch (...)` clause: keeps the reason and answers the code. */
int note_failure(const char *out_of_memory) {
  if (auto *error = dynamic_cast<const boost::regex_error *>(&caught_exception())) {
    last_message = error->what();
    last_error = last_message.c_str();
    return error->code() == boost::regex_constants::error_complexity ? TOO_COMPLEX : FAILED;
  }
  /* The library throws nothing else but where memory runs out, or a text would be longer than can be. */
  last_error = out_of_memory;
  return FAILED;
}

struct regex {
  boost::u32regex program;
  boost::match_flag_type match_flags;
};

/* A text, and where its characters lie in the same text as UTF-8 and as UTF-16. */
class subject {
public:
  struct position {
    int32_t bytes, utf16_units;
  };

  const std::u32string text;

  explicit subject(std::u32string characters) : text(std::move(characters)) {
    position at{0, 0};
    marks.reserve(text.size() / MARK_STEP + 1);
    for (std::size_t i = 0; i < text.size(); i++) {
      if (i % MARK_STEP == 0) marks.push_back(at);
      pass(at, text[i]);
    }
    if (text.size() % MARK_STEP == 0) marks.push_back(at);
  }

  position position_of(std::size_t index) const {
    position at = marks[index / MARK_STEP];
    for (std::size_t i = index / MARK_STEP * MARK_STEP; i < index; i++) pass(at, text[i]);
    return at;
  }

private:
  static constexpr std::size_t MARK_STEP = 8;
  std::vector<position> marks;

  static void pass(position &at, char32_t c) {
    at.bytes += utf8_length(c);
    at.utf16_units += c < 0x10000 ? 1 : 2;
  }
};

using match_iterator = boost::regex_iterator<const char32_t *, char32_t, boost::icu_regex_traits>;

match_iterator first_match(const regex &regex, const subject &subject) {
  const char32_t *text = subject.text.data();
  return match_iterator(text, text + subject.text.size(), regex.program, regex.match_flags);
}

int find_matches(const regex &regex, const subject &subject, bool all) {
  int count = 0;
  for (match_iterator match = first_match(regex, subject), end; match != end; ++match) {
    int32_t *offsets = matches_add(static_cast<uint32_t>(match->size()), nullptr);
    if (offsets == nullptr) return MATCH_RESULT_MEMORY_ERROR;
    for (auto &group : *match) {
      *offsets++ = group.matched ? static_cast<int32_t>(group.first - subject.text.data()) : NO_POSITION;
      *offsets++ = group.matched ? static_cast<int32_t>(group.second - subject.text.data()) : NO_POSITION;
    }
    count++;
    if (!all) break;
  }

  /* The offsets count characters till here. */
  int32_t *utf16_offsets = matches_add_utf16();
  if (utf16_offsets == nullptr) return MATCH_RESULT_MEMORY_ERROR;
  for (std::size_t i = 0; i < match_offsets.length; i++) {
    int32_t &offset = match_offsets.items[i];
    subject::position at{NO_POSITION, NO_POSITION};
    if (offset != NO_POSITION) at = subject.position_of(offset);
    offset = at.bytes;
    utf16_offsets[i] = at.utf16_units;
  }
  return count;
}

std::string replacement_result;
int replacement_count;

/* Replaces the first match, or all. To extract is to keep the replacements alone. */
void replace_matches(const regex &regex, const subject &subject, const std::u32string &replacement, int flags) {
  std::u32string result;
  replacement_count = 0;
  const char32_t *copied_to = subject.text.data(), *text_end = copied_to + subject.text.size();
  for (match_iterator match = first_match(regex, subject), end; match != end; ++match) {
    if (!(flags & EXTRACT)) result.append(copied_to, (*match)[0].first);
    match->format(std::back_inserter(result), replacement, boost::format_perl, regex.program);
    copied_to = (*match)[0].second;
    replacement_count++;
    if (!(flags & REPLACE_ALL)) break;
  }
  if (!(flags & EXTRACT)) result.append(copied_to, text_end);
  replacement_result = encode(result.data(), result.data() + result.size());
}

} // namespace

/* The address of the text that says why the last function failed. */
MODULE_EXPORT(ERegex_GetLastError) const char *ERegex_GetLastError() { return last_error; }

/* Answers the regex, or null. */
MODULE_EXPORT(ERegex_CreateRegex)
regex *ERegex_CreateRegex(const char *pattern, std::size_t length, int flags) {
  try {
    using namespace boost::regex_constants;
    /* Without collation a range goes from code point to code point. */
    unsigned syntax = (flags & BASIC ? basic : extended) & ~collate;
    if (flags & IGNORE_CASE) syntax |= icase;
    std::u32string text = decode(pattern, length);
    /* The rules of POSIX also say, as sed does, that no empty match follows another match at once. */
    boost::match_flag_type match_flags = match_posix;
    if (!(flags & MULTILINE)) match_flags |= match_single_line;
    /* Told here, as the syntax has no such bit for basic patterns: there mod_s turns on the operators of Emacs. */
    if (!(flags & DOT_ALL)) match_flags |= match_not_dot_newline;
    return new regex{boost::u32regex(text.data(), text.data() + text.size(), syntax), match_flags};
  } catch (...) {
    note_failure("compile failed: std::bad_alloc");
    return nullptr;
  }
}

MODULE_EXPORT(ERegex_DeleteRegex) void ERegex_DeleteRegex(regex *regex) { delete regex; }

MODULE_EXPORT(ERegex_GetCaptureGroupCount) int ERegex_GetCaptureGroupCount(const regex *regex) {
  return static_cast<int>(regex->program.mark_count());
}

/* Answers a subject with a copy of the text, or null. */
MODULE_EXPORT(ERegex_CreateSubject) subject *ERegex_CreateSubject(const char *text, std::size_t length) {
  try {
    return new subject(decode(text, length));
  } catch (...) {
    note_failure("subject creation failed: std::bad_alloc");
    return nullptr;
  }
}

MODULE_EXPORT(ERegex_DeleteSubject) void ERegex_DeleteSubject(subject *subject) { delete subject; }

/* Finds the first match, or all, and fills the result tables. Answers the number of matches, TOO_COMPLEX,
   MATCH_RESULT_MEMORY_ERROR, or another negative number. */
MODULE_EXPORT(ERegex_MatchAll) int ERegex_MatchAll(const regex *regex, const subject *subject, int all) {
  if (!matches_begin()) return MATCH_RESULT_MEMORY_ERROR;
  try {
    return find_matches(*regex, *subject, all != 0);
  } catch (...) {
    return note_failure("match failed: std::bad_alloc");
  }
}

/* Replaces by the rules of Perl's replacement texts. Answers the length of the result in bytes,
   TOO_COMPLEX, or another negative number. */
MODULE_EXPORT(ERegex_Replace)
int ERegex_Replace(const regex *regex, const subject *subject, const char *replacement, std::size_t length, int flags) {
  try {
    replace_matches(*regex, *subject, decode(replacement, length), flags);
    return static_cast<int>(replacement_result.size());
  } catch (...) {
    return note_failure("replacement failed: std::bad_alloc");
  }
}

/* The bytes of the last result, until the next one. */
MODULE_EXPORT(ERegex_GetReplacement) const char *ERegex_GetReplacement() { return replacement_result.data(); }
MODULE_EXPORT(ERegex_GetReplacementCount) int ERegex_GetReplacementCount() { return replacement_count; }
