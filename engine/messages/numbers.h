// The numbers of the messages by name, such as MSG_NOMODEL; catalogue.inc has their texts.
#pragma once

enum MESSAGENUMBER : int {
#define MESSAGE(NAME, NUMBER, VIEW, TEXT) MSG_##NAME = NUMBER,
#define OLDMESSAGE(NUMBER, VIEW, TEXT)
#include "engine/messages/catalogue.inc"
#undef MESSAGE
#undef OLDMESSAGE
  MSG_UNEXPECTED = 142,  // has the text of all numbers without one of their own
  MSG_REPORTED = -1,     // in place of the number where the message has been raised already
  MSG_OUTOFMEMORY = 9999 // MSG_NOMEMORY in a FAILURE, where its number would mean that nothing has failed
};

// The functions that MSG_REFERENCEEXPECTED names, each group in the order of its opcodes.
enum REFERENCEFUNCTION {
  REFERENCE_DUAL = 1,
  REFERENCE_RANGEU,
  REFERENCE_RANGED,
  REFERENCE_NAME,
  REFERENCE_SPMEAN,   // and 3 more
  REFERENCE_NONZ = 9, // and 2 more
  REFERENCE_CLASS = 11
};

// What a function answers that may fail in several ways: 0, or the number of the message that tells why. The
// compiler finds whoever drops it.
struct [[nodiscard]] FAILURE {
  constexpr FAILURE(int message = 0) : message(message) {}
  constexpr FAILURE(MESSAGENUMBER number) : message(number == MSG_NOMEMORY ? MSG_OUTOFMEMORY : number) {}
  constexpr operator int() const { return message; }
  int message;
};
