// The memory that the program asks the system for, where the C library lets one say something about it; elsewhere these
// do nothing.
#pragma once

namespace engine {

// Before anything large is read. Pictures, models and sounds come and go while a map loads: alone in their own pages
// they go back to the system at once, instead of leaving holes between what is kept.
void keep_heap_small();

// What lies free between things that are kept goes back as well. Takes some milliseconds.
void return_free_memory();

// In MiB. What is held at the moment; the rest of what the system counts is code, and what the allocator keeps for
// later. 0 where nobody can tell.
double memory_held();

}  // namespace engine
