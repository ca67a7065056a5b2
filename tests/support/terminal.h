// Somebody who types at a terminal and reads what a program shows there.
#pragma once

#include <gtest/gtest.h>
#include <poll.h>
#include <termios.h>
#include <unistd.h>

#include <cstring>
#include <string>

class TERMINAL {
public:
  explicit TERMINAL(int file) : file_(file) {}
  void type(const char* keys) { EXPECT_GT(write(file_, keys, strlen(keys)), 0); }
  void wait(const std::string& text) {
    pollfd ready{file_, POLLIN, 0};
    size_t place;
    while ((place = shown_.find(text)) == shown_.npos && poll(&ready, 1, 30000) == 1) {
      char part[1000];
      const ssize_t got = read(file_, part, sizeof part);
      if (got <= 0) break;
      shown_.append(part, got);
    }
    EXPECT_NE(place, shown_.npos) << text << " is missing in " << shown_;
    shown_.erase(0, place == shown_.npos ? place : place + text.size());
  }

  // Until the editor reads keys one by one; before that, the terminal itself acts on some.
  void waitForEditor() {
    wait(": ");
    termios now;
    for (int i = 0; i < 30000 && tcgetattr(file_, &now) == 0 && (now.c_lflag & ICANON); ++i) usleep(1000);
  }

private:
  int file_;
  std::string shown_;
};
