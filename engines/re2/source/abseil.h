/* What RE2 uses of the Abseil library, for one thread and without its debugging texts. The recipe makes
   every header of that library include this one. */
#pragma once

#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#define ABSL_FALLTHROUGH_INTENDED [[fallthrough]]
#define ABSL_ARRAYSIZE(array) (sizeof(array) / sizeof(*(array)))
#define ABSL_NO_THREAD_SAFETY_ANALYSIS

namespace absl {

using std::optional;
using std::string_view;

template <class Key, class Value> using flat_hash_map = std::unordered_map<Key, Value>;
template <class Value, class Hash, class Equal> using flat_hash_set = std::unordered_set<Value, Hash, Equal>;
template <class Value, std::size_t> using FixedArray = std::vector<Value>;
template <class Value, std::size_t> using InlinedVector = std::vector<Value>;

template <class Value> struct Span {
  Value *items;
  std::size_t length;
  Span(Value *items, std::size_t length) : items(items), length(length) {}
  bool operator==(const Span &other) const {
    return length == other.length && std::equal(items, items + length, other.items);
  }
};

/* Collects the parts that a type names as its identity in `AbslHashValue`. */
struct HashState {
  std::uint64_t value = 0;

  void add(std::uint64_t part) {
    value = (value ^ part) * 0x9e3779b97f4a7c15u;
    value ^= value >> 32;
  }
  void add(const Span<const int> &parts) {
    for (std::size_t i = 0; i < parts.length; i++) add(static_cast<std::uint64_t>(parts.items[i]));
  }
  template <class... Parts> static HashState combine(HashState state, const Parts &...parts) {
    (state.add(parts), ...);
    return state;
  }
};
template <class Value> struct Hash {
  std::size_t operator()(const Value &value) const {
    return static_cast<std::size_t>(AbslHashValue(HashState(), value).value);
  }
};

inline bool ascii_isdigit(unsigned char c) { return c >= '0' && c <= '9'; }
inline bool ascii_isalnum(unsigned char c) { return ascii_isdigit(c) || ((c | 32) >= 'a' && (c | 32) <= 'z'); }
inline bool ascii_isspace(unsigned char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

struct Mutex {
  void ReaderLock() {}
  void ReaderUnlock() {}
  void WriterLock() {}
  void WriterUnlock() {}
};
struct MutexLock {
  explicit MutexLock(Mutex *) {}
};

struct once_flag {
  bool is_done = false;
};
template <class Function, class... Arguments>
void call_once(once_flag &flag, Function &&function, Arguments &&...arguments) {
  if (flag.is_done) return;
  flag.is_done = true;
  std::invoke(std::forward<Function>(function), std::forward<Arguments>(arguments)...);
}

/* Only descriptions of programs and states for the library's developers are put together so. */
template <class... Arguments> std::string StrFormat(Arguments &&...) { return {}; }
template <class... Arguments> void FPrintF(Arguments &&...) {}

struct NoLog {
  template <class Value> const NoLog &operator<<(const Value &) const { return *this; }
};
/* Ends the program when the message is complete. */
struct Abort : NoLog {
  ~Abort() { std::abort(); }
};
struct Nothing {
  void operator&(const NoLog &) const {}
};

} // namespace absl

#define ABSL_LOG(severity) absl::NoLog()
#define ABSL_CHECK(condition) (condition) ? (void)0 : absl::Nothing() & absl::Abort()
#define ABSL_CHECK_EQ(a, b) ABSL_CHECK((a) == (b))
#define ABSL_DCHECK(condition) true ? (void)0 : absl::Nothing() & absl::NoLog()
#define ABSL_DCHECK_EQ(a, b) ABSL_DCHECK((a) == (b))
#define ABSL_DCHECK_NE(a, b) ABSL_DCHECK((a) != (b))
#define ABSL_DCHECK_LE(a, b) ABSL_DCHECK((a) <= (b))
#define ABSL_DCHECK_GE(a, b) ABSL_DCHECK((a) >= (b))
