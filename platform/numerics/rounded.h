// A number that knows how much of it may be rounding. What cancels out to no more than that is 0, as 0.1 +
// 0.2 - 0.3, which binary numbers make 5.6E-17.
#pragma once

#include <cmath>

class ROUNDED {
public:
  ROUNDED(double value = 0) : value_(value), error_(roundingOf(value)) {}
  operator double() const { return value_; }

  ROUNDED& operator+=(const ROUNDED& other) {
    const double sum = value_ + other.value_, part = sum - value_;
    error_ += other.error_ + std::fabs((value_ - (sum - part)) + (other.value_ - part)); // lost in this sum
    value_ = std::fabs(sum) <= error_ ? 0 : sum;
    return *this;
  }
  ROUNDED& operator*=(double factor) {
    value_ *= factor;
    error_ = error_ * std::fabs(factor) + roundingOf(value_);
    return *this;
  }
  ROUNDED& operator/=(double divisor) {
    value_ /= divisor;
    error_ = error_ / std::fabs(divisor) + roundingOf(value_);
    return *this;
  }

private:
  // Whole numbers are what they seem to be. Of others, as they are read or computed from a few of these,
  // fifteen digits are known.
  static double roundingOf(double value) {
    constexpr double LASTDIGIT = 5e-15;
    return value == std::trunc(value) ? 0 : LASTDIGIT * std::fabs(value);
  }

  double value_, error_;
};
