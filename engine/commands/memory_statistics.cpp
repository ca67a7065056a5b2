/*
 * Prints the memory manager's counters on the current diversion unit: generator memory in bytes,
 * handles, the work of moving blocks, and how scattered the free memory is. It only reads the
 * counters.
 */
#include "engine/commands/memory_statistics.h"

#include "engine/session/output.h"
#include "platform/numerics/formatted.h"

void PRINTMEMSTATS(ENGINESTATE& state) {
  const MEMORYSTATE& memory = state.memory;
  const int unit = state.io.DIVERTFILE;
  auto line = [&](std::string_view text, int64_t value, int width) {
    WRITELINE(state, unit, std::string(text) + FMTFIXED(value, width));
  };
  // The counters are in words of 4 bytes: 1000 words print as 4000.
  auto bytes = [](int64_t words) { return words * 4; };
  WRITEBLANKLINES(state, unit, 1);
  line("  Total generator memory      ", bytes(memory.MEMTOTAL), 16);
  // Usage at the peak is derived from the lowest number of free words seen. Label and width add up
  // to 46 characters on each line, which lines the figures up.
  line("  Peak generator memory usage ", bytes(memory.MEMTOTAL - memory.MEMLOWFREE), 16);
  line("  Current generator memory usage", bytes(memory.MEMTOTAL - memory.MEMFREE), 14);
  WRITEBLANKLINES(state, unit, 1);
  line("  Total handles       ", memory.NHANDLES, 24);
  line("  Peak handle usage   ", memory.NHANDLES - memory.LOWFREEHANDLES, 24);
  line("  Current handle usage", memory.NHANDLES - memory.NFREEHANDLES, 24);
  WRITEBLANKLINES(state, unit, 1);
  line("  Total bytes moved   ", bytes(memory.WORDSMOVED), 24);
  line("  Total blocks moved  ", memory.BLOCKSMOVED, 24);
  line("  Total heap compacts ", memory.NCOMPACTS, 24);
  WRITEBLANKLINES(state, unit, 1);

  // The part of the free words that does not stand in one piece behind the last block.
  double scattered = 0;
  // With no free words the ratio stays 0 and the division is avoided.
  if (memory.MEMFREE >= 1) {
    const int last = memory.table.previous[2];
    // Words count from 1: with MEMTOTAL 1000 and a last block of 200 words from 601, 1000 - 601 -
    // 200 + 1 = 200 stand behind it. If 250 are free, the ratio is 1 - 200 / 250 = 0.2.
    const double behind = memory.MEMTOTAL - memory.table.start[last] - memory.table.size[last] + 1.0;
    scattered = 1 - behind / memory.MEMFREE;
  }
  WRITELINE(state, unit, FORMATTED("  Fragmentation ratio           %14.3f", scattered));
  WRITEBLANKLINES(state, unit, 1);
}
