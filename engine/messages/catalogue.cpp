/*
 * Builds the message table from catalogue.inc, whose order of entries is the order that lookups
 * rely on.
 */
#include "engine/messages/catalogue.h"

const MESSAGE MESSAGES[] = {
#define MESSAGE(NAME, NUMBER, VIEW, TEXT) {NUMBER, VIEW, TEXT},
#define OLDMESSAGE(NUMBER, VIEW, TEXT) {NUMBER, VIEW, TEXT},
#include "engine/messages/catalogue.inc"
#undef MESSAGE
#undef OLDMESSAGE
};

const int NMESSAGES = sizeof MESSAGES / sizeof MESSAGES[0];
