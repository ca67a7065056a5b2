#include "engine/messages/catalogue.h"

const MESSAGE MESSAGES[] = {
#define MESSAGE(NAME, NUMBER, VIEW, TEXT) {NUMBER, VIEW, TEXT},
#include "engine/messages/catalogue.inc"
#undef MESSAGE
};

const int NMESSAGES = sizeof MESSAGES / sizeof MESSAGES[0];
