// The same as embedding.c, in C++.
#include <talmo.h>

#include <cstdio>
#include <cstring>
#include <memory>
#include <new>
#include <string>
#include <thread>
#include <vector>

// All that belongs to one plan. SETCONTEXT gives its address to the engine, which hands it to the
// callbacks below, so a Site must stay in place until its thread has ended. Each thread has its
// own, so they share no results and need no lock.
struct Site {
  std::string name;
  int labour;
  std::vector<double> profits, hours, make = {}, worth = {}; // @POINTER( 1) to @POINTER( 4)
  double profit = 0;
  bool found = false;
  int status = 0, error = 0;
};

static Site& siteOf(void* context) {
  return *static_cast<Site*>(context);
}

// The question arrives in `line`, and the answer is written over it.
int GETCALLINPUT(void* context, char* line, int capacity) {
  if (std::string(line) != "LABOUR ?") return -1;
  return std::snprintf(line, capacity, "%d", siteOf(context).labour);
}
int GETPTRVALS(void* context, int pointer, int count, double* values) {
  const std::vector<double>& data = pointer == 1 ? siteOf(context).profits : siteOf(context).hours;
  // The count must match, as memcpy would otherwise read behind the end of the vector.
  if (pointer > 2 || count != int(data.size())) return 1;
  std::memcpy(values, data.data(), count * sizeof *values);
  return 0;
}
int PUTPTRVALS(void* context, int pointer, int count, const double* values) {
  (pointer == 3 ? siteOf(context).make : siteOf(context).worth).assign(values, values + count);
  return 0;
}
void NWATSUPC(void* context, int progress[16], double values[16]) {
  // A call with NOW_ENDED set clears `found` again, which USERINTERRUPT passes on as the wish to
  // stop.
  siteOf(context).found = !progress[NOW_ENDED] && values[NOW_BEST] < 1E30;
}
void USERINTERRUPT(void* context, int* flag) {
  *flag = siteOf(context).found;
}
void SIGERROR(void* context, int error, const char*, int) {
  siteOf(context).error = error;
}

// Owns the state and the workspace of one thread; the models solved in it use them one after
// another.
class Session {
public:
  explicit Session(Site& site) : memory_(new char[SIZEOFTMQTYPE()]) {
    const long long words = 8'000'000;
    const int length = 9;
    INIT(state());
    SETCONTEXT(state(), &site);
    if (!CREATEWORKSPACE(&work_, &words)) throw std::bad_alloc();
    INTMEM(&work_, state());
    DVRTOUT(state(), "/dev/null", &length); // no reports on the standard output
  }
  ~Session() {
    ENDSTATE(state()); // closes the file, too
    DELETEWORKSPACE(&work_);
  }
  // A copy would hand the same workspace to DELETEWORKSPACE twice.
  Session(const Session&) = delete;

  int solve(const std::string& model, double& objective) {
    const int length = int(model.size()), mode = RUN_SOLVE;
    // A model that fails to load isn't solved, but the status is asked for all the same.
    if (LOADMODEL(&work_, state(), model.data(), &length)) SOLVER(&work_, state(), &mode);
    return SOLUTIONSTATUS(state(), &objective);
  }

private:
  ENGINESTATE* state() { return reinterpret_cast<ENGINESTATE*>(memory_.get()); }
  std::unique_ptr<char[]> memory_;
  WORKSPACE work_;
};

static void plan(Site& site) {
  Session session(site);
  double objective;
  if (session.solve(R"(SETS: PRODUCT/ CHAIR TABLE/: PROFIT, HOURS, MAKE; ENDSETS
      DATA: PROFIT = @POINTER( 1); HOURS = @POINTER( 2); LABOUR = ?; ENDDATA
      MAX = @SUM( PRODUCT: PROFIT * MAKE);
      [WORK] @SUM( PRODUCT: HOURS * MAKE) <= LABOUR;
      @FOR( PRODUCT: MAKE <= 50);
      DATA: @POINTER( 3) = MAKE; @POINTER( 4) = @DUAL( WORK); ENDDATA)",
                    objective) == QS_OPTIMAL)
    site.profit = objective;
  // The coefficients are whole numbers, for example 5 ^ 3 = 125 gives 24, and each counts by plus
  // or minus one half. So a sum is a multiple of 0.5 and misses 0.25 by at least 0.25, which LESS
  // and MORE take up.
  site.status = session.solve(R"(SETS: ITEM/ 1..50/: TAKE; PART/ 1..7/: LESS, MORE; ENDSETS
      MIN = @SUM( PART: LESS + MORE);
      @FOR( PART( I): @SUM( ITEM( J): @MOD( J ^ ( I + 1), 101) * ( TAKE( J) - 0.5))
        + LESS( I) - MORE( I) = 0.25);
      @FOR( ITEM: @BIN( TAKE));)",
                              objective);
  session.solve("MAX = 3 * * X;", objective);
}

int main() {
  // In Berlin an hour brings 20 with chairs and 15 with tables, so 50 chairs come first; the other
  // 70 hours make 35 tables. That is a profit of 2050, and 15 for another hour.
  Site sites[] = {{"Berlin", 120, {20, 30}, {1, 2}}, {"Ulm", 80, {25, 30}, {1, 2}}};
  std::thread first(plan, std::ref(sites[0])), second(plan, std::ref(sites[1]));
  first.join();
  second.join();
  for (const Site& site : sites)
    std::printf("%s: %g with %g chairs and %g tables, %g more for another hour; search: status %d; "
                "mistake: error %d\n",
                site.name.c_str(), site.profit, site.make[0], site.make[1], site.worth[0], site.status,
                site.error);
}
