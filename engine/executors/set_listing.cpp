/*
 * Writes the set tables to DIVERTFILE: the counts, the hash statistics, a line for each set, the
 * members of derived sets, and last the lists of parents and attribute owners. SETPARSTART links
 * these parts, since it says which stretch of PRIMPARENTS belongs to a set. Without sets nothing
 * is written.
 */
#include "engine/executors/set_listing.h"

#include <algorithm>

#include "engine/core/name_tables.h"
#include "engine/executors/set_members.h"
#include "engine/session/output.h"

void DUMPDERIVEDSETS(ENGINESTATE& state) {
  const SETSTATE& sets = state.sets;
  if (sets.NSETS < 1) return;
  auto line = [&](const std::string& text) { WRITELINE(state, state.io.DIVERTFILE, text); };
  auto blank = [&] { WRITEBLANKLINES(state, state.io.DIVERTFILE, 1); };
  // Fills up with blanks but never cuts: a name longer than its column pushes the rest of the line
  // to the right.
  auto padded = [](std::string text, std::size_t width) {
    text.resize(std::max(width, text.size()), ' ');
    return text;
  };
  auto setname = [&](int set) { return GETNAME(state, sets.SETNAMES, set); };

  blank();
  line("    SETS=" + FMTFIXED(sets.NSETS, 10) + " ATTRIBUTES=" + FMTFIXED(sets.NATTRS, 10) +
       " VARS =" + FMTFIXED(state.vars.NUMVAR, 10));
  blank();
  line("    SET COLLISIONS=" + FMTFIXED(sets.SETHASHSTATS[1], 10) + " LOOKUPS=" +
       FMTFIXED(sets.SETHASHSTATS[2], 12) + " SET REHASHES=" + FMTFIXED(sets.SETHASHSTATS[3], 6));
  blank();
  line("                     PTR TO      PTR TO      NO. OF   START OF  START OF");
  line("    INDEX  SET NAME  INDEX STUB  ATTR STUB   ENTRIES  INDX ENT  ATTR ENT");
  line("           (KSNAME)  (LXSTUB)    (LASTUB)    (IHSMNMEMS) (INXNTR) (INANTR) (ITSDNS)");
  auto parents = ints(state, sets.SETPARSTART), attributes = ints(state, sets.SETATTRSTART);
  auto members = ints(state, sets.SETMEMBERCOUNT), first = ints(state, sets.SETFIRSTMEMBER);
  auto variables = ints(state, sets.SETVARSTART), kind = ints(state, sets.SETKIND);
  for (int set = 1; set <= sets.NSETS; ++set)
    line(FMTFIXED(set, 9) + "  " + padded(setname(set), 8) + FMTFIXED(parents[set], 11) +
         FMTFIXED(attributes[set], 11) + FMTFIXED(members[set], 12) + FMTFIXED(first[set], 10) +
         FMTFIXED(variables[set], 10) + FMTFIXED(kind[set], 9));

  auto primitive = ints(state, sets.PRIMPARENTS);
  blank();
  line("    DERIVED SET ELEMENTS (IHSMLIST)");
  line("    -------------------------------");
  line("    SET        PRIM SET ELEMENTS");
  for (int set = 1; set <= sets.NSETS; ++set) {
    // The next set's start ends this one's parents, so the last set needs an entry at NSETS + 1.
    // Starts 1, 1, 3 mean that set 1 is primitive and set 2 has two parents.
    int dimension = parents[set + 1] - parents[set];
    if (dimension == 0) continue;
    if (kind[set] != SET_STORED || members[set] == 0) { // every combination of the parents, or none
      line("    " + padded(setname(set), 11) + "---");
      continue;
    }
    auto tuples = ints(state, handles(state, sets.SETMEMBERS)[set]);
    for (int i = 0; i < dimension; ++i) {
      int parent = primitive[parents[set] + i];
      std::string text = "    " + padded(setname(set), 11) + padded(setname(parent), 9);
      for (int member = 0; member < members[set]; ++member) {
        // Tuples stand member after member, counted from 1: with two parents, the second index of
        // the third member (member 2, i 1) is entry 2 * 2 + 1 + 1 = 6. The 64-bit product can't
        // overflow as an int would.
        text += " " + GETMEMBERNAME(state, parent, tuples[member * int64_t{dimension} + i + 1]);
        // A line goes out once it has 70 characters or the last member is on it. The 24 blanks
        // that begin the next are the 4 + 11 + 9 of the label columns, so the members stay
        // aligned.
        if (text.size() < 70 && member + 1 < members[set]) continue;
        line(text);
        text = std::string(24, ' ');
      }
    }
  }

  blank();
  line("    INDEX STUB LIST:");
  line("    INDEX     ID OF SET");
  for (int i = 1; i < parents[sets.NSETS + 1]; ++i) line(FMTFIXED(i, 9) + FMTFIXED(primitive[i], 14));
  blank();
  line("    ATTRIBUTE STUB LIST:");
  line("    INDEX   NAME     ID OF OWNER");
  auto owner = ints(state, sets.ATTRSET);
  for (int i = 1; i <= sets.NATTRS; ++i)
    line(FMTFIXED(i, 9) + "   " + padded(GETNAME(state, sets.ATTRNAMES, i), 8) + FMTFIXED(owner[i], 12));
}
