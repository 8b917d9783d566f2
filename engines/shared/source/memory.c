/* How the heap of a module grows. The library's own `sbrk` asks for no more than 64 KB at a time, and as
   each step costs the host up to some milliseconds, a match that needs much memory would spend its time
   on them. */
#include <stddef.h>
#include <stdint.h>

#define PAGE 65536

/* Moves the end of the heap up; what lies between it and the end of the memory is kept for later. */
void *sbrk(intptr_t increment) {
  static uintptr_t heap_end;
  uintptr_t pages = __builtin_wasm_memory_size(0);
  if (heap_end == 0) heap_end = pages * PAGE;

  uintptr_t room = pages * PAGE - heap_end;
  if ((uintptr_t)increment > room) {
    uintptr_t needed = ((uintptr_t)increment - room + PAGE - 1) / PAGE;
    uintptr_t ahead = needed + pages / 4;
    if (__builtin_wasm_memory_grow(0, ahead) == SIZE_MAX && __builtin_wasm_memory_grow(0, needed) == SIZE_MAX) {
      return (void *)-1;
    }
  }
  void *old_end = (void *)heap_end;
  heap_end += increment;
  return old_end;
}
