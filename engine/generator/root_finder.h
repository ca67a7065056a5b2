// A root finder for one variable that works by turns: it proposes a point, the caller evaluates the function
// there and calls again. Points without a value take part through a second measure that steers the search.
#pragma once

class ROOTFINDER {
public:
  struct POINT {
    double x = 0;
    double f = 0; // the function's value
    double g = 0; // how far from having one
    int sign = 0; // of f, 0 = none
  };

  // Takes the newest point and answers whether it is the root; if not, `newest.x` is the next one to
  // evaluate.
  bool step();

  POINT newest, reference, other; // while a root is bracketed, it lies between reference and other

private:
  enum STATE { START, UNSIGNED, EXTRAPOLATED, SEARCHING, BRACKETED };

  bool propose(double x);
  bool extrapolate(POINT from, POINT away);
  bool bracket();
  bool bracketStep();
  bool backOff(bool guarded);
  double secantOnMeasure();
  double secant(bool start);
  double safeguard(double x) const;

  STATE state = START;
  double searched = 0; // the point just evaluated, while the next is worked out
};
