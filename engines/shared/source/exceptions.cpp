/* C++ exceptions. The compiler can throw and unwind by WebAssembly's own means, but its library lacks
   the functions that it calls for this. These suffice for code that catches by `catch (...)` alone: they
   never ask for the type of what was thrown, so no other clause may stand anywhere in the module. */
#include "exceptions.h"

#include <cstddef>
#include <cstdlib>
#include <new>
#include <typeinfo>

/* The tag under which WebAssembly throws; it carries the address of the object. */
__asm__(".globl __cpp_exception\n"
        ".tagtype __cpp_exception i32\n"
        "__cpp_exception:\n");

/* Stands before each thrown object. */
struct alignas(std::max_align_t) thrown_header {
  void *(*destroy)(void *);
  thrown_header *next; /* the one whose handler was running when this one was caught */
  bool is_rethrown;
};

static thrown_header *caught;

static thrown_header *header_of(void *object) { return static_cast<thrown_header *>(object) - 1; }

/* All that these modules throw begins with its std::exception. */
const std::exception &caught_exception() { return *reinterpret_cast<std::exception *>(caught + 1); }

/* Room for the exception that says that there is no memory. */
alignas(std::max_align_t) static char reserve[sizeof(thrown_header) + 64];

static void free_exception(thrown_header *header) {
  if (static_cast<void *>(header) != reserve) std::free(header);
}

/* The library's own would end the program where memory runs out. */
void *operator new(std::size_t size) {
  if (void *block = std::malloc(size)) return block;
  throw std::bad_alloc();
}
void operator delete(void *block) noexcept { std::free(block); }
void operator delete(void *block, std::size_t) noexcept { std::free(block); }

extern "C" {

void *__cxa_allocate_exception(std::size_t size) noexcept {
  size += sizeof(thrown_header);
  void *block = std::malloc(size);
  if (block == nullptr && size <= sizeof(reserve)) block = reserve;
  if (block == nullptr) std::abort();
  return static_cast<thrown_header *>(block) + 1;
}

void __cxa_free_exception(void *object) noexcept { free_exception(header_of(object)); }

[[noreturn]] void __cxa_throw(void *object, std::type_info *, void *(*destroy)(void *)) {
  *header_of(object) = {destroy, nullptr, false};
  __builtin_wasm_throw(0, object);
}

[[noreturn]] void __cxa_throw_bad_array_new_length() { throw std::bad_array_new_length(); }

void *__cxa_begin_catch(void *object) noexcept {
  thrown_header *header = header_of(object);
  header->next = caught;
  header->is_rethrown = false;
  caught = header;
  return object;
}

void __cxa_end_catch() {
  thrown_header *header = caught;
  caught = header->next;
  if (header->is_rethrown) return;
  if (header->destroy) header->destroy(header + 1);
  free_exception(header);
}

[[noreturn]] void __cxa_rethrow() {
  caught->is_rethrown = true;
  __builtin_wasm_throw(0, caught + 1);
}

/* Where the compiled code expects the answer to "which clause takes this exception?". */
struct {
  std::size_t landing_pad;
  void *clauses;
  std::size_t chosen_clause;
} __wasm_lpad_context;

int _Unwind_CallPersonality(void *) {
  __wasm_lpad_context.chosen_clause = 1;
  return 0;
}
}
