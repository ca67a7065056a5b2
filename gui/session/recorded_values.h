// The values that the engine lists in a solution report, kept for charts.
#pragma once

#include <string>
#include <vector>

struct RecordedValue {
  std::string name;
  double value, dual;
};

// While it lives, on the thread that has the engine, it gets what is listed.
class ValueRecorder {
public:
  ValueRecorder();
  ~ValueRecorder();
  ValueRecorder(const ValueRecorder&) = delete;
  std::vector<RecordedValue> values;

private:
  ValueRecorder* before_;
};
