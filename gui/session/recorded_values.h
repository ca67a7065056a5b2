// The values that the engine lists in a solution report, kept for charts.
#pragma once

#include <string>
#include <utility>
#include <vector>

struct RecordedValue {
  std::string name;
  double value, dual;
};

// While it lives, on the thread that has the engine, it gets what is listed.
class ValueRecorder {
public:
  ValueRecorder() : before_(std::exchange(current, this)) {}
  ~ValueRecorder() { current = before_; }
  ValueRecorder(const ValueRecorder&) = delete;
  std::vector<RecordedValue> values;
  inline static ValueRecorder* current = nullptr;

private:
  ValueRecorder* before_;
};
