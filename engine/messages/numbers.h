// The numbers of the messages by name, such as MSG_NOMODEL; catalogue.inc has their texts.
#pragma once

enum MESSAGENUMBER : int {
#define MESSAGE(NAME, NUMBER, VIEW, TEXT) MSG_##NAME = NUMBER,
#include "engine/messages/catalogue.inc"
#undef MESSAGE
  MSG_UNEXPECTED = 142, // has the text of all numbers without one of their own
  MSG_REPORTED = -1,    // in place of the number where the message has been raised already
};
