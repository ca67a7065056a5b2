// Visits every field of a plain record: what is done to a whole group of the state cannot miss a field that
// somebody adds. The record has at most 63 fields, no plain arrays (std::array instead) and no base with
// fields.
#pragma once

#include <cstddef>
#include <utility>

namespace fields {

// Stands in for a field's initializer of whatever type. The conversion needs no body, because it
// is only named inside a requires expression, which is never evaluated.
struct ANYVALUE {
  template <class T>
  operator T&() const;
};

// Asks whether RECORD can be brace-initialized with as many values as there are indices. A plain
// array would take one value for each element and spoil the count.
template <class RECORD, std::size_t... I>
constexpr bool takes(std::index_sequence<I...>) {
  return requires {
    RECORD{(static_cast<void>(I), ANYVALUE{})...};
  };
}

// Searches downwards, because an aggregate also accepts fewer values than it has fields: the first
// number that fits is the count.
template <class RECORD, std::size_t N = 63>
constexpr std::size_t count() {
  if constexpr (takes<RECORD>(std::make_index_sequence<N>{}))
    return N;
  else
    return count<RECORD, N - 1>();
}

} // namespace fields

// Calls visit(field) for each field, in order.
template <class RECORD, class VISIT>
void EACHFIELD(RECORD& record, VISIT visit) {
  constexpr std::size_t n = fields::count<RECORD>();
  // The fold over the comma runs from left to right, which keeps the order of declaration. Fields
  // arrive as references, so visit may change them.
  auto each = [&](auto&... field) { (visit(field), ...); };
#define EIGHT(p) p##0, p##1, p##2, p##3, p##4, p##5, p##6, p##7
// A structured binding needs exactly as many names as there are fields, so only the branch with
// the right number may be compiled.
#define BIND(number, ...)                                                                                    \
  if constexpr (n == number) {                                                                               \
    auto& [__VA_ARGS__] = record;                                                                            \
    each(__VA_ARGS__);                                                                                       \
  }
// The names passed in fill the complete eights, and z0 onwards the rest: 11 fields are bound as a0
// to a7, z0, z1, z2. The empty last argument of the calls supplies the comma before z0.
#define BINDEIGHT(before, ...)                                                                               \
  BIND(before + 1, __VA_ARGS__ z0)                                                                           \
  BIND(before + 2, __VA_ARGS__ z0, z1)                                                                       \
  BIND(before + 3, __VA_ARGS__ z0, z1, z2)                                                                   \
  BIND(before + 4, __VA_ARGS__ z0, z1, z2, z3)                                                               \
  BIND(before + 5, __VA_ARGS__ z0, z1, z2, z3, z4)                                                           \
  BIND(before + 6, __VA_ARGS__ z0, z1, z2, z3, z4, z5)                                                       \
  BIND(before + 7, __VA_ARGS__ z0, z1, z2, z3, z4, z5, z6)                                                   \
  BIND(before + 8, __VA_ARGS__ EIGHT(z))
  BINDEIGHT(0)
  BINDEIGHT(8, EIGHT(a), )
  BINDEIGHT(16, EIGHT(a), EIGHT(b), )
  BINDEIGHT(24, EIGHT(a), EIGHT(b), EIGHT(c), )
  BINDEIGHT(32, EIGHT(a), EIGHT(b), EIGHT(c), EIGHT(d), )
  BINDEIGHT(40, EIGHT(a), EIGHT(b), EIGHT(c), EIGHT(d), EIGHT(e), )
  BINDEIGHT(48, EIGHT(a), EIGHT(b), EIGHT(c), EIGHT(d), EIGHT(e), EIGHT(f), )
#undef BINDEIGHT
#undef BIND
#undef EIGHT
}
