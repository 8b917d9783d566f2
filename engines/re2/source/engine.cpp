/* The Go engine: RE2, with the functions that the pages' worker calls. Texts come and go as UTF-8.
   A function that fails leaves the reason for RE2_GetLastError. The library throws nothing but
   std::bad_alloc, where memory runs out. */
#include <memory>
#include <vector>

#include "match-tables.h"
#include "re2/re2.h"

namespace {

constexpr int FAILED = -1;

/* Go has no limit on the size of a program, as long as each count stays below 1001. */
constexpr int64_t MOST_MEMORY = 64 << 20;

std::string last_message;
const char *last_error = "";

/* A text, which stays the worker's, and where its bytes lie in the same text as UTF-16. */
class subject {
public:
  const std::string_view text;

  explicit subject(std::string_view text) : text(text) {
    int32_t units = 0;
    units_at_marks.reserve(text.size() / MARK_STEP + 1);
    for (std::size_t at = 0; at < text.size(); at++) {
      if (at % MARK_STEP == 0) units_at_marks.push_back(units);
      units += units_begun(text[at]);
    }
    if (text.size() % MARK_STEP == 0) units_at_marks.push_back(units);
  }

  /* The number of UTF-16 code units before a byte. */
  int32_t utf16_position(int32_t byte) const {
    int32_t at = byte / MARK_STEP * MARK_STEP;
    int32_t units = units_at_marks[byte / MARK_STEP];
    while (at < byte) units += units_begun(text[at++]);
    return units;
  }

  /* The start of the character after the one that starts at a byte. */
  std::size_t next_character(std::size_t at) const {
    do at++;
    while (is_inside_character(at));
    return at;
  }

  bool is_inside_character(std::size_t at) const { return at < text.size() && units_begun(text[at]) == 0; }

private:
  static constexpr int MARK_STEP = 8;
  std::vector<int32_t> units_at_marks;

  /* The first byte of a character stands for all its code units, the others for none. */
  static int units_begun(char byte) {
    auto value = static_cast<unsigned char>(byte);
    return value >= 0xf0 ? 2 : (value & 0xc0) != 0x80;
  }
};

/* Goes from match to match as Go does: an empty match right behind another one is none. */
int find_matches(const re2::RE2 &regex, const subject &subject, bool all) {
  const std::string_view text = subject.text;
  std::vector<std::string_view> groups(regex.NumberOfCapturingGroups() + 1);
  const char *previous_end = nullptr;
  int count = 0;
  std::size_t at = 0;
  while (at <= text.size() &&
         regex.Match(text, at, text.size(), re2::RE2::UNANCHORED, groups.data(), static_cast<int>(groups.size()))) {
    const char *end = groups[0].data() + groups[0].size();
    std::size_t end_position = end - text.data();
    /* Unlike Go, the library takes each byte of a character for a place where \B can match. */
    bool is_match = !groups[0].empty() || (end != previous_end && !subject.is_inside_character(end_position));
    at = end_position > at ? end_position : subject.next_character(at);
    previous_end = end;
    if (!is_match) continue;

    int32_t *offsets = matches_add(static_cast<uint32_t>(groups.size()), nullptr);
    if (offsets == nullptr) return MATCH_RESULT_MEMORY_ERROR;
    for (std::string_view group : groups) {
      bool took_part = group.data() != nullptr;
      *offsets++ = took_part ? static_cast<int32_t>(group.data() - text.data()) : NO_POSITION;
      *offsets++ = took_part ? static_cast<int32_t>(group.data() + group.size() - text.data()) : NO_POSITION;
    }
    count++;
    if (!all) break;
  }

  int32_t *utf16_offsets = matches_add_utf16();
  if (utf16_offsets == nullptr) return MATCH_RESULT_MEMORY_ERROR;
  for (std::size_t i = 0; i < match_offsets.length; i++) {
    int32_t offset = match_offsets.items[i];
    utf16_offsets[i] = offset == NO_POSITION ? NO_POSITION : subject.utf16_position(offset);
  }
  return count;
}

} // namespace

/* The address of the text that says why the last function failed. */
MODULE_EXPORT(RE2_GetLastError) const char *RE2_GetLastError() { return last_error; }

/* Answers the regex, or null. */
MODULE_EXPORT(RE2_CreateRegex) re2::RE2 *RE2_CreateRegex(const char *pattern, std::size_t length) {
  try {
    re2::RE2::Options options;
    options.set_log_errors(false);
    options.set_max_mem(MOST_MEMORY);
    auto regex = std::make_unique<re2::RE2>(std::string_view(pattern, length), options);
    if (regex->ok()) return regex.release();
    last_message = regex->error();
    last_error = last_message.c_str();
  } catch (...) {
    last_error = "compile failed: std::bad_alloc";
  }
  return nullptr;
}

MODULE_EXPORT(RE2_DeleteRegex) void RE2_DeleteRegex(re2::RE2 *regex) { delete regex; }

MODULE_EXPORT(RE2_GetCaptureGroupCount) int RE2_GetCaptureGroupCount(const re2::RE2 *regex) {
  return regex->NumberOfCapturingGroups();
}

/* The address of a group's name, or null. */
MODULE_EXPORT(RE2_GetNamedGroupName) const char *RE2_GetNamedGroupName(const re2::RE2 *regex, int group) {
  auto &names = regex->CapturingGroupNames();
  auto found = names.find(group);
  return found == names.end() ? nullptr : found->second.c_str();
}

/* Answers a subject that reads the text where it is, or null. */
MODULE_EXPORT(RE2_CreateSubject) subject *RE2_CreateSubject(const char *text, std::size_t length) {
  try {
    return new subject(std::string_view(text, length));
  } catch (...) {
    last_error = "subject creation failed: std::bad_alloc";
    return nullptr;
  }
}

MODULE_EXPORT(RE2_DeleteSubject) void RE2_DeleteSubject(subject *subject) { delete subject; }

/* Finds the first match, or all, and fills the result tables. Answers the number of matches,
   MATCH_RESULT_MEMORY_ERROR, or another negative number. */
MODULE_EXPORT(RE2_MatchAll) int RE2_MatchAll(const re2::RE2 *regex, const subject *subject, int all) {
  if (!matches_begin()) return MATCH_RESULT_MEMORY_ERROR;
  try {
    return find_matches(*regex, *subject, all != 0);
  } catch (...) {
    last_error = "match failed: std::bad_alloc";
    return FAILED;
  }
}
