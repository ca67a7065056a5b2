// What solving does only to be quicker or more exact: it rewrites a problem, leaves parts of it out of
// account, or searches where a better point is likely. What is said of a model must not depend on it. So a
// test leaves one shortcut out after the other, and compares.
#pragma once

#include <bitset>

namespace persa {

enum class SHORTCUT {
  DOMAINS,       // where a function ends, its column has a bound
  DEFINITIONS,   // columns that name a part of the objective go into it
  UNITS,         // from the objective alone
  POINTUNITS,    // from a point that was found: solves again
  KINKS,         // ABS, MAX and MIN become rows
  HOPEFULKINKS,  // also where these say less
  CONDITIONS,    // IF, logic and whole parts become integer columns
  IMPLIEDBOUNDS, // of columns, by linear rows
  CONVEXITY,     // a convex problem needs one search, and no boxes
  LATEPROOF,     // of what a search has found
  BOXUNITS,      // of the columns in boxes
  QUALITIES,     // ranges of what leaves a pool
  POOLROWS,      // products of rows
  SWITCHES,      // smaller coefficients of 0/1 columns, and closer lines beside them
  WHOLELINES,    // that hold at whole numbers only
  SQUARES,       // have terms of their own, apart from the form that they stand in
  NARROWING,     // of boxes by rows and terms, more than once
  COSTS,         // narrow boxes, too
  SHRINKING,     // of the first box, column by column
  BOXSEARCHES,   // from the points of relaxations
  ALTERNATION,   // between whole numbers and the other columns
  REFINING,      // of a search's last digits
  CHARGES,       // looks for better points without some columns
  JUMPS,         // looks for better points beside steps
  POLISH,        // last digits by Newton's method
  NEIGHBOURS,    // of the best whole numbers
  BRANCHING,     // over local searches, where all but the whole numbers is convex
  LINEARLY,      // as linear problems with whole numbers, where all else is convex
  ALIKE,         // terms are computed at once
  ORIGINS,       // large data count from their middle
  DATASTARTS,    // searches begin next to the model's numbers
  LOGARITHMS,    // of products become sums
  CHOICES,       // of the smaller or greater value become MIN and MAX
  COUNT
};

inline constexpr const char* SHORTCUTNAMES[] = {
    "domains",     "definitions",    "units",       "point units", "kinks",     "hopeful kinks",
    "conditions",  "implied bounds", "convexity",   "late proof",  "box units", "qualities",
    "pool rows",   "switches",       "whole lines", "squares",     "narrowing", "costs",
    "shrinking",   "box searches",   "alternation", "refining",    "charges",   "jumps",
    "polish",      "neighbours",     "branching",   "linearly",    "alike",     "origins",
    "data starts", "logarithms",     "choices"};
static_assert(sizeof SHORTCUTNAMES / sizeof *SHORTCUTNAMES == int(SHORTCUT::COUNT));

// Only a test leaves any out.
inline std::bitset<int(SHORTCUT::COUNT)> leftOut;

inline bool isTaken(SHORTCUT shortcut) {
  return !leftOut[int(shortcut)];
}

} // namespace persa
