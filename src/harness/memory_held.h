// How much memory the game holds, for those who look whether it grows.
#pragma once

namespace velkor {

// In MiB. What it holds at the moment; the rest of what the system counts is code, and what the allocator keeps for
// later. 0 where nobody can tell.
double memory_held();

}  // namespace velkor
