// What a program that embeds the engine supplies: these two functions and, of engine/hostcalls/hostcalls.h,
// GETPTRNAMES, GETPTRVALS, PUTPTRVALS, PUTPTRSET, SIGBOXF, STATUPD, NWATSUPC, USERINTERRUPT and WINDOZ.
#pragma once

#include <string>
#include <string_view>

#include "engine/hostcalls/hostcalls.h"

// The next input line; false when there is none any more.
bool GETCALLINPUT(void* context, std::string& line);
// An error's number and message, as it was written.
void SIGERROR(void* context, int error, std::string_view text);
