/*
 * Keeps the numeric settings of a model, each known by a number. A constant table gives type,
 * standard value and range, while an object stores only the current values in the table's order,
 * so that one search by number finds both. Setting and getting check the number and return an
 * error code; the shorter ways in expect a number that is in the table.
 */
#include "platform/persa/model/parameters.h"

#include "platform/persa/persa9.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace persa {

namespace {

// least and greatest are themselves allowed. The type decides which kind of call may set or get
// the value; both kinds are stored as double.
struct PARAMETERROW {
  int number;
  char type; // i or d
  double standard, least, greatest;
};

// Infinite, so that the comparisons in set refuse nothing on that side.
constexpr double ANY = std::numeric_limits<double>::infinity();

// By number. Those without a name in persa9.h have no effect; callers set them and may read them back.
constexpr PARAMETERROW TABLE[] = {
    {PAR_DECOMPOSE, 'i', 1, -ANY, ANY},
    {PAR_SCALING, 'i', 1, 0, 1},
    {PAR_ITERLIMIT, 'i', -1, -1, ANY},
    {PAR_PRIMALPRICING, 'i', -1, -1, 1},
    {PAR_REFACTOR, 'i', 200, 0, ANY},
    {1034, 'i', 0, -ANY, ANY},
    {PAR_DUALPRICING, 'i', -1, -1, 3},
    {1039, 'i', 0, -ANY, ANY},
    {PAR_PRESOLVE, 'i', 126, 0, ANY},
    {PAR_THREADS, 'i', 1, -1, ANY},
    {1049, 'i', -1, -ANY, ANY},
    {PAR_CROSSOVER, 'i', 1, 0, 1},
    {PAR_TIMELIMIT, 'i', -1, -1, ANY},
    {PAR_FEASTOL, 'd', 1e-7, 0, ANY},
    {1256, 'i', 0, -ANY, ANY},
    {PAR_OPTTOL, 'd', 1e-7, 0, ANY},
    {1261, 'i', 0, -ANY, ANY},
    {PAR_IISMETHOD, 'i', 0, 0, 3},
    {PAR_IUSMETHOD, 'i', 0, 0, 3},
    {PAR_IISITERLIMIT, 'd', -1, -1, ANY},
    {PAR_IISTIMELIMIT, 'i', -1, -1, ANY},
    {PAR_USEGLOBAL, 'i', 0, 0, 1},
    {PAR_NLPSOLVER, 'i', 9, -ANY, ANY},
    {PAR_DERIVATIVES, 'i', 0, -ANY, ANY},
    {PAR_NLPFEASTOL, 'd', 1e-6, 0, ANY},
    {PAR_NLPOPTTOL, 'd', 1e-7, 0, ANY},
    {2508, 'i', 0, -ANY, ANY},
    {2509, 'i', 0, -ANY, ANY},
    {2510, 'i', 1, -ANY, ANY},
    {2511, 'i', 0, -ANY, ANY},
    {PAR_NLPITERLIMIT, 'i', -1, -1, ANY},
    {PAR_LINEARISE, 'i', 0, 0, 3},
    {PAR_QUADRATICS, 'i', 1, 0, 1},
    {PAR_DIFFERENCES, 'i', 2, -ANY, ANY},
    {PAR_STARTS, 'i', 1, 0, ANY},
    {2524, 'i', 0, -ANY, ANY},
    {2526, 'i', 0, -ANY, ANY},
    {2545, 'i', -1, -ANY, ANY},
    {2550, 'i', 1, -ANY, ANY},
    {3166, 'i', 2147483640, -ANY, ANY},
    {PAR_MIPTIMELIMIT, 'i', -1, -1, ANY},
    {PAR_RELGAPTIME, 'i', 100, 0, ANY},
    {PAR_PROBING, 'i', 1022, 0, ANY},
    {PAR_NODECHOICE, 'i', 4, 1, 6},
    {PAR_INTTOL, 'd', 1e-6, 0, ANY},
    {PAR_RELINTTOL, 'd', 8e-6, 0, ANY},
    {PAR_RELGAP, 'd', 1e-5, 0, ANY},
    {PAR_ROOTCUTPASSES, 'i', 100, -ANY, ANY},
    {PAR_TREECUTPASSES, 'i', 2, -ANY, ANY},
    {5311, 'd', 0.75, -ANY, ANY},
    {PAR_ROOTCUTS, 'i', CUT_ALL, 0, ANY},
    {PAR_TREECUTS, 'i', CUT_ALL - CUT_BASES, 0, ANY},
    {5317, 'i', 5, -ANY, ANY},
    {PAR_CUTNODES, 'i', 10, -ANY, ANY},
    {PAR_HEURISTICS, 'i', 3, 0, 100},
    {PAR_HURDLE, 'd', 0, -ANY, ANY},
    {PAR_USEHURDLE, 'i', 0, 0, 1},
    {PAR_STRONGBRANCH, 'i', 10, 0, ANY},
    {PAR_BRANCHING, 'i', 0, 0, 2},
    {PAR_COLDMETHOD, 'i', 0, 0, 3},
    {PAR_WARMMETHOD, 'i', 0, 0, 3},
    {5334, 'i', 0, -ANY, ANY},
    {PAR_BINARIESFIRST, 'i', 0, -ANY, ANY},
    {PAR_LINEARBIGM, 'd', 1e5, 0, ANY},
    {PAR_LINEARDELTA, 'd', 1e-6, 0, ANY},
    {PAR_MIPITERLIMIT, 'd', -1, -1, ANY},
    {PAR_ABSGAP, 'd', 0, 0, ANY},
    {PAR_BIGM, 'd', 1e8, 0, ANY},
    {5369, 'i', 0, -ANY, ANY},
    {5383, 'd', -1, -ANY, ANY},
    {5397, 'i', 0, -ANY, ANY},
    {5409, 'i', 0, -ANY, ANY},
    {PAR_GOPOPTTOL, 'd', 1e-5, 0, ANY},
    {PAR_GOPBOXTOL, 'd', 1e-7, 0, ANY},
    {PAR_BOXBOUND, 'd', 1e10, 0, ANY},
    {PAR_GOPTIMELIMIT, 'i', -1, -1, ANY},
    {PAR_BOXSPLITTING, 'i', 5, 0, 5},
    {PAR_BOXORDER, 'i', 1, 0, 1},
    {PAR_BOXTERMS, 'i', 18, 0, ANY},
    {PAR_BOXBOUNDUSE, 'i', 2, 0, 2},
    {PAR_SAMPLESIZE, 'i', 2, 1, ANY},
    {PAR_SAMPLESEED, 'i', 1031, -ANY, ANY},
    {PAR_STOCMETHOD, 'i', -1, -1, ANY},
    {6604, 'i', 0, -ANY, ANY},
    {PAR_STOCSOLVER, 'i', 0, 0, 7},
    {PAR_STOCITERLIMIT, 'i', -1, -1, ANY},
    {PAR_EXPECTEDVALUES, 'i', 1, 0, 1},
    {PAR_SAMPLECONTINUOUS, 'i', 1, 0, 1},
    {PAR_MAXSCENARIOS, 'i', 40000, -1, ANY},
    {PAR_STOCTIMELIMIT, 'd', -1, -1, ANY},
    {6619, 'i', 0, -ANY, ANY},
    {6632, 'i', 0, -ANY, ANY},
    {PAR_STOCBIGM, 'd', 1e8, 0, ANY},
    {6690, 'i', 0, -ANY, ANY},
    {PAR_BLOCKMETHOD, 'i', 1, 1, 5},
};
// The binary search needs ascending numbers, so a row in the wrong place stops the build. A number
// that stood twice would pass, and only its first row be found.
static_assert(std::ranges::is_sorted(TABLE, {}, &PARAMETERROW::number));

int position(int id) {
  // This is the first number not below id. For an unknown id that is a greater one or the end of
  // the table, hence both tests.
  auto row = std::ranges::lower_bound(TABLE, id, {}, &PARAMETERROW::number);
  return row != std::end(TABLE) && row->number == id ? int(row - TABLE) : -1;
}

} // namespace

PARAMETERS::PARAMETERS() {
  for (const PARAMETERROW& row : TABLE) values.push_back(row.standard);
}

// id must be in the table: the -1 of position isn't caught here.
double PARAMETERS::operator[](int id) const {
  return values[position(id)];
}

// An unknown number and the wrong kind of call give the same error. PAR_HEURISTICS goes from 0 to
// 100: 100 is taken, 101 gives ERR_VALUE and the old value stays.
int PARAMETERS::set(int id, double value, bool isDouble) {
  int i = position(id);
  if (i < 0 || (TABLE[i].type == 'd') != isDouble) return ERR_PARAMETER;
  // Not-a-number needs its own test, as neither comparison would catch it.
  if (std::isnan(value) || value < TABLE[i].least || value > TABLE[i].greatest) return ERR_VALUE;
  values[i] = value;
  // Setting a hurdle switches its use on, even with 0, the standard value. To have it off,
  // PAR_USEHURDLE must be set to 0 afterwards.
  if (id == PAR_HURDLE) values[position(PAR_USEHURDLE)] = 1;
  return 0;
}

// Skips the checks of set and its effect on PAR_USEHURDLE; id must be in the table.
void PARAMETERS::put(int id, double value) {
  values[position(id)] = value;
}

int PARAMETERS::get(int id, double& value, bool isDouble) const {
  int i = position(id);
  // On an error, value is left as it was.
  if (i < 0 || (TABLE[i].type == 'd') != isDouble) return ERR_PARAMETER;
  value = values[i];
  return 0;
}

const std::vector<int>& PARAMETERS::numbers() {
  // Built at the first call, by one thread only, and kept until the program ends, so the reference
  // stays valid.
  static const std::vector<int> all = [] {
    std::vector<int> result;
    for (const PARAMETERROW& row : TABLE) result.push_back(row.number);
    return result;
  }();
  return all;
}

bool PARAMETERS::isKnown(double id) {
  // The size is tested first, as converting a double too large for int is undefined; not-a-number
  // fails there too. 1034 is known, 1034.5 isn't.
  return std::abs(id) < 1e6 && id == std::floor(id) && position(int(id)) >= 0;
}

bool PARAMETERS::isDouble(int id) {
  // Only for numbers that isKnown accepts.
  return TABLE[position(id)].type == 'd';
}

} // namespace persa
