#include "platform/persa/model/squares.h"

#include "platform/persa/model/memory_reserve.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>

extern "C" void dgemm_(const char* turnFirst, const char* turnSecond, const int* lines, const int* columns,
                       const int* inner, const double* factor, const double* first, const int* firstStride,
                       const double* second, const int* secondStride, const double* keep, double* result,
                       const int* stride);
extern "C" void dgeqrf_(const int* lines, const int* columns, double* matrix, const int* stride,
                        double* reflector, double* room, const int* roomSize, int* failed);

namespace persa {

void SQUARES::close(double squareFactor, double squareConstant) {
  factor.push_back(squareFactor);
  constant.push_back(squareConstant);
  terms.closeLine();
}

void SQUARES::erase(int first, int end) {
  if (first == end) return;
  const int from = terms.begin[first], to = terms.begin[end];
  terms.index.erase(terms.index.begin() + from, terms.index.begin() + to);
  terms.value.erase(terms.value.begin() + from, terms.value.begin() + to);
  terms.begin.erase(terms.begin.begin() + first, terms.begin.begin() + end);
  for (size_t i = first; i < terms.begin.size(); ++i) terms.begin[i] -= to - from;
  factor.erase(factor.begin() + first, factor.begin() + end);
  constant.erase(constant.begin() + first, constant.begin() + end);
}

bool SQUARES::bendUpward(int sense) const {
  return std::ranges::all_of(factor, [&](double each) { return sense * each >= 0; });
}

long double SQUARES::squared(int square, const double* x) const {
  long double sum = constant[square];
  for (auto [column, value] : terms.line(square)) sum += static_cast<long double>(value) * x[column];
  return sum;
}

ROWVALUE SQUARES::measured(const double* x) const {
  ROWVALUE sum{rest, std::abs(rest)};
  for (auto [column, value] : linear) sum.add(value * x[column]);
  for (int i = 0; i < count(); ++i) {
    const long double value = squared(i, x);
    sum.add(double(factor[i] * value * value));
  }
  return sum;
}

void SQUARES::addSlopes(const double* x, double* slope) const {
  for (auto [column, value] : linear) slope[column] += value;
  for (int i = 0; i < count(); ++i) {
    const double outer = double(2 * factor[i] * squared(i, x));
    for (auto [column, value] : terms.line(i)) slope[column] += outer * value;
  }
}

SQUARECOLUMNS::SQUARECOLUMNS(const SQUARES& squares, int columns) : place(columns, -1) {
  for (int j : squares.terms.index) place[j] = 0;
  for (int j = 0; j < columns; ++j)
    if (place[j] == 0) {
      place[j] = count();
      column.push_back(j);
    }
}

std::vector<double> multipliedOut(const SQUARES& squares, const SQUARECOLUMNS& columns) {
  constexpr int ATONCE = 256;
  const int size = columns.count() + 1;
  std::vector<double> result(size_t(size) * size), plain(size_t(size) * ATONCE), scaled(plain.size());
  if (!beginAlgebra()) throw std::bad_alloc();
  for (int first = 0; first < squares.count(); first += ATONCE) {
    const int lines = std::min(ATONCE, squares.count() - first);
    std::ranges::fill(plain, 0);
    std::ranges::fill(scaled, 0);
    for (int i = 0; i < lines; ++i) {
      double *line = &plain[size_t(size) * i], *twin = &scaled[size_t(size) * i];
      for (auto [column, value] : squares.terms.line(first + i)) line[columns.place[column]] = value;
      line[size - 1] = squares.constant[first + i];
      for (int k = 0; k < size; ++k) twin[k] = squares.factor[first + i] * line[k];
    }
    const double one = 1;
    dgemm_("N", "T", &size, &size, &lines, &one, plain.data(), &size, scaled.data(), &size, &one,
           result.data(), &size);
  }
  return result;
}

double TRIANGLE::length(int column) const {
  double sum = 0;
  for (int line = 0; line <= std::min(column, size()); ++line) sum = std::hypot(sum, at(line, column));
  return sum;
}

std::optional<TRIANGLE> triangleOf(MODEL& model, const SQUARES& squares, int columns) {
  constexpr int FEW = 100, MANY = 3000; // columns
  constexpr double SPARSE = 0.1;
  SQUARECOLUMNS used(squares, columns);
  const int size = used.count() + 1, atOnce = std::max(2 * size, 100), stride = size + atOnce;
  const bool isSparse = squares.terms.nonzeros() < SPARSE * squares.count() * used.count();
  if (used.count() > (isSparse ? FEW : MANY)) return {};
  if (!beginAlgebra()) throw std::bad_alloc();
  // The triangle of all squares so far, and the next ones under it.
  std::vector<double> matrix(size_t(stride) * size), reflector(size), room(size_t(size) * 64);
  const int roomSize = int(room.size());
  for (int first = 0; first < squares.count(); first += atOnce) {
    if (mustStop(model, 0)) return {};
    for (int k = 0; k < size; ++k)
      std::fill_n(matrix.begin() + size_t(stride) * k + (first ? k + 1 : 0), stride - (first ? k + 1 : 0),
                  0.0);
    for (int i = 0; i < std::min(atOnce, squares.count() - first); ++i) {
      const double root = std::sqrt(std::abs(squares.factor[first + i]));
      for (auto [column, value] : squares.terms.line(first + i))
        matrix[size_t(stride) * used.place[column] + size + i] = root * value;
      matrix[size_t(stride) * (size - 1) + size + i] = root * squares.constant[first + i];
    }
    int failed = 0;
    dgeqrf_(&stride, &size, matrix.data(), &stride, reflector.data(), room.data(), &roomSize, &failed);
    if (failed) return {};
  }
  TRIANGLE triangle{std::move(used.column), std::vector<double>(size_t(size) * size)};
  for (int k = 0; k < size; ++k)
    std::copy_n(matrix.begin() + size_t(stride) * k, k + 1, triangle.values.begin() + size_t(size) * k);
  return triangle;
}

MATRIX levelDirections(MODEL& model, const SQUARES& squares, int columns) {
  constexpr double NOTHING = 1e-13; // of a column
  const std::optional<TRIANGLE> triangle = triangleOf(model, squares, columns);
  MATRIX none; // but 0 itself
  for (int k = 0; triangle && k < triangle->size(); ++k) {
    if (!(std::abs(triangle->at(k, k)) > NOTHING * triangle->length(k))) return squares.terms;
    none.add(triangle->columns[k], 1);
    none.closeLine();
  }
  return triangle ? none : squares.terms;
}

} // namespace persa
