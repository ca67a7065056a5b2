/*
 * Hands out the living Desk; desk() may be called only while hasDesk() holds.
 */
#include "gui/basics/desk.h"

namespace {
Desk* theDesk = nullptr;
}

Desk::Desk() {
  theDesk = this;
}

Desk::~Desk() {
  theDesk = nullptr;
}

Desk& desk() {
  return *theDesk;
}

bool hasDesk() {
  return theDesk != nullptr;
}
