/*
 * Searches for a root by secant steps until two points have values of opposite sign, then narrows
 * the bracket between them. The caller first fills `reference` and `newest` with two evaluated
 * points, then alternates between step and evaluating `newest`. `state` remembers the phase
 * between calls, and BRACKETED is not left again. Where points have no value, their measure g
 * directs the next proposal.
 */
#include "engine/generator/root_finder.h"

#include <cmath>

namespace {

// The suffix rounds these to float before they widen to double, so they differ slightly from the
// decimals as written.
constexpr double TINY = 1e-17f, WIDTH = 1e-14f, NUDGE = 1e-7f;
constexpr double BEYOND = 1.0 / 128; // part of a distance by which an extrapolation goes on

} // namespace

bool ROOTFINDER::propose(double x) {
  newest.x = x;
  return false;
}

// Goes a little beyond the point with a sign, away from the one without.
bool ROOTFINDER::extrapolate(POINT from, POINT away) {
  // From 2, away from 1, the next point is 2 + 1/128.
  reference = from;
  other = away;
  other.sign = 0;
  state = EXTRAPOLATED;
  return propose((1 + BEYOND) * from.x - BEYOND * away.x);
}

// Puts the left end in `reference` and the right one in `other`, an order that bracketStep relies
// on. Between 1 with value -1 and 3 with value 3, the line crosses 0 at 1.5.
bool ROOTFINDER::bracket() {
  state = BRACKETED;
  if (newest.x < reference.x) {
    other = reference;
    reference = newest;
  } else {
    other = newest;
  }
  reference.sign = 0; // from here on the sign of the previous point
  return propose((other.x * reference.f - reference.x * other.f) / (reference.f - other.f));
}

bool ROOTFINDER::backOff(bool guarded) {
  state = SEARCHING;
  other.x = newest.x;
  other.g = newest.g;
  // Goes three quarters of the way back to the point with a value: from 6 with the reference 2 to
  // 3.
  double x = 0.25 * newest.x + 0.75 * reference.x;
  return propose(guarded ? safeguard(x) : x);
}

double ROOTFINDER::secantOnMeasure() {
  if (newest.g == 0 && reference.g != 0)
    newest.g = std::copysign(NUDGE, reference.g);
  else if (reference.g == 0 && newest.g != 0)
    reference.g = std::copysign(NUDGE, newest.g);
  // Equal measures give no direction, so the search widens and changes sides: 0, 16, -64.
  if (std::fabs(newest.g - reference.g) <= TINY) return newest.x == 0 ? 16 : -4 * newest.x;
  double x = (reference.x * newest.g - reference.g * newest.x) / (newest.g - reference.g);
  if (std::fabs(newest.g) < std::fabs(reference.g)) {
    // The better point becomes the reference but the old sign stays, since step compares it with
    // later points.
    int sign = reference.sign;
    reference = newest;
    reference.sign = sign;
  }
  return x;
}

double ROOTFINDER::secant(bool start) {
  bool closer = std::fabs(newest.f) < std::fabs(reference.f);
  double base = 0;
  if (!start) {
    base = closer ? newest.x : reference.x;
    // Once the search is under way, the reference's value is averaged with the newest one, so it
    // is no longer the function's value there.
    if (closer) reference.f = (newest.f + reference.f) / 2;
  }
  if (std::fabs(newest.f - reference.f) <= TINY) return secantOnMeasure();
  // With 4 at 1 and 2 at 2 this gives 3. The nudge then goes slightly further the same way, to get
  // past the root and find the other sign. It is 0 on the first call.
  double x = (newest.f * reference.x - reference.f * newest.x) / (newest.f - reference.f);
  double nudge = std::fabs(base) * NUDGE;
  bool right = reference.x <= newest.x;
  if (std::fabs(newest.f) >= std::fabs(reference.f)) return right ? x - nudge : x + nudge;
  int sign = reference.sign;
  reference = newest;
  reference.sign = sign;
  return right ? x + nudge : x - nudge;
}

// Keeps a search from one side behind the point that it must not cross.
double ROOTFINDER::safeguard(double x) const {
  bool crossed = other.x >= searched ? x > other.x : x < reference.x;
  return crossed ? (reference.x + other.x) / 2 : x;
}

bool ROOTFINDER::bracketStep() {
  const double low = reference.x, high = other.x;
  bool accepted = true;
  double x = 0;
  if (newest.sign == reference.sign) {
    // Two points in a row on the same side would leave the far end standing, so the interval
    // between the newest point and that end is halved.
    x = ((newest.sign == other.sign ? reference.x : other.x) + newest.x) / 2;
  } else {
    const POINT& end = std::fabs(other.f) < std::fabs(reference.f) ? other : reference;
    accepted = end.f != newest.f;
    if (accepted) x = (end.f * newest.x - end.x * newest.f) / (end.f - newest.f);
    // Interpolation can leave the bracket. Then the line through its two updated ends is used
    // instead.
    accepted = accepted && low < x && x < high;
  }
  // The newest point replaces the end that has its sign, which keeps the root between the two.
  // `other.sign` stays valid because each end keeps its side.
  POINT& end = newest.sign == other.sign ? other : reference;
  end.x = newest.x;
  end.f = newest.f;
  if (!accepted) x = (other.x * reference.f - reference.x * other.f) / (reference.f - other.f);
  newest.x = x;
  if (std::fabs(x) < TINY) return std::fabs(x - other.x) <= TINY;
  reference.sign = newest.sign;
  // The width is judged relative to x: near 100 the ends must be within about 1e-12.
  return std::fabs(reference.x - other.x) <= WIDTH * std::fabs(x);
}

bool ROOTFINDER::step() {
  searched = newest.x;
  if (newest.sign != 0 && std::fabs(newest.f) <= (std::fabs(newest.x) + 1) * TINY && newest.f <= WIDTH)
    return true;
  // Negative means a bracket, positive the same side, and 0 that one of the two points has no
  // value.
  int signs = newest.sign * reference.sign;
  switch (state) {
  case START:
    other = reference;
    // The caller's reference may itself be the root. It is copied, because the answer is read from
    // `newest`.
    if (reference.sign != 0 && std::fabs(reference.f) <= TINY) {
      newest.x = reference.x;
      return true;
    }
    if (signs < 0) return bracket();
    if (signs > 0) {
      state = SEARCHING;
      return propose(secant(true));
    }
    if (reference.sign != 0) return extrapolate(reference, newest);
    if (newest.sign != 0) return extrapolate(newest, reference);
    state = UNSIGNED;
    return propose(secantOnMeasure());
  case UNSIGNED: return newest.sign != 0 ? extrapolate(newest, reference) : propose(secantOnMeasure());
  case EXTRAPOLATED:
    if (signs < 0) return bracket();
    if (signs == 0) return backOff(false);
    state = SEARCHING;
    return propose(secant(false));
  case SEARCHING:
    if (signs < 0) return bracket();
    if (signs > 0) return propose(safeguard(secant(false)));
    // The point has no value but is nearer to having one than the last such point, so the search
    // follows the line through their measures. Otherwise it backs off towards the reference.
    if (std::fabs(newest.g) + TINY < std::fabs(other.g)) {
      double x = (other.x * newest.g - other.g * newest.x) / (newest.g - other.g);
      other.x = newest.x;
      other.g = newest.g;
      return propose(x);
    }
    return backOff(true);
  case BRACKETED: return bracketStep();
  }
  return false;
}
