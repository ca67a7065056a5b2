// A program that calls the engine as talmo.h says, and is asked.
#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cfenv>
#include <clocale>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <regex>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "callable/talmo.h"

// Things of the program's own, whose names the engine, or a package that it uses, has for others.
extern "C" {
// Plays the host program: it links its own callbacks to the engine, makes sessions and compares
// what the calls return with optima worked out by hand. A SESSION owns the state and the work area
// and hands its own address to the engine as context; the callbacks get it back and find there the
// answers to give, the wish to stop or the moment to throw. They also leave their records in it,
// which the tests read after the solve. Thus several sessions can live side by side, even in
// parallel threads.
int ROWTABLE[10] = {1};
// Must not be called: if the engine reached this function in place of its own of that name, the
// running test would fail.
int user_exit() {
  ADD_FAILURE();
  return 1;
}
}

namespace {

// The order of the calls matters: the state is initialized before it gets its context, and the
// work area exists before INTMEM divides it. With prepares false, that last step is left to the
// engine. The end goes the other way, state first, then work area. Option TERSEO is 2 at first;
// tests that need reports set it to 0.
struct SESSION {
  explicit SESSION(long long words = 4'000'000, bool prepares = true) : memory(new char[SIZEOFTMQTYPE()]) {
    INIT(state());
    SETCONTEXT(state(), this);
    EXPECT_TRUE(CREATEWORKSPACE(&work, &words));
    if (prepares) INTMEM(&work, state());
    option("TERSEO", 2);
  }
  ~SESSION() {
    ENDSTATE(state());
    DELETEWORKSPACE(&work);
  }
  ENGINESTATE* state() { return reinterpret_cast<ENGINESTATE*>(memory.get()); }

  int load(const std::string& model) {
    const int length = int(model.size());
    return LOADMODEL(&work, state(), model.data(), &length);
  }
  int run(int mode = RUN_SOLVE) { return SOLVER(&work, state(), &mode); }
  // The results of load and run are passed over on purpose, so that tests can see what the
  // objective and the status say after a model that failed.
  double solved(const std::string& model) {
    load(model);
    run();
    return objective();
  }
  double objective() {
    double value;
    SOLUTIONSTATUS(state(), &value);
    return value;
  }
  int status() {
    double value;
    return SOLUTIONSTATUS(state(), &value);
  }
  int kindOf(const std::string& name) {
    const int length = int(name.size());
    int number;
    return FINDNAMEINDEX(&work, state(), name.data(), &length, &number);
  }
  void option(const char* name, int value) {
    const double none = 0;
    EXPECT_EQ(SETOPTIONBYNAME(state(), name, &value, &none), 0);
  }
  // Direction 1 sets an option and 0 reads it. The value comes back as the result, the error code
  // stays in linked.
  int link(int direction, int code, int value = 0) {
    linked = LINKTOTALM(&work, state(), &direction, &code, nullptr, &value);
    return value;
  }

  WORKSPACE work;
  std::unique_ptr<char[]> memory;
  std::vector<std::string> questions, answers; // the last one first
  int linked = 0;
  bool stops = false, stopsWhenFound = false, meddles = false;
  // Counts down to the call that throws; 0 means that none does.
  int untilthrow = 0; // calls of USERINTERRUPT
  struct FIGURES {
    int ended;
    double objective, bound, best;
  };
  std::vector<FIGURES> progress;
};

// A bound or objective this large stands for one that isn't known yet.
constexpr double UNKNOWN = 1e30;

// To halve seven sums at once takes hours.
const char* const SEARCH =
    "SETS: ITEM/ 1..50/: TAKE; PART/ 1..7/: LESS, MORE; ENDSETS MIN = @SUM( PART: LESS + MORE);"
    "@FOR( PART( I): @SUM( ITEM( J): @MOD( J ^ ( I + 1), 101) * ( TAKE( J) - 0.5)) + LESS( I) - MORE( I) "
    "= 0.25); @FOR( ITEM: @BIN( TAKE));";

// To 1, with a matrix that has to be semidefinite.
const char* const MATRIX =
    "SETS: I/ 1..2/; M( I, I): X; ENDSETS MAX = X( 1, 2); @FOR( M( A, B) | A #EQ# B: X( A, B) = 1);"
    "X( 2, 1) = X( 1, 2); @POSD( X);";

// A folder that the test works in.
struct FOLDER {
  FOLDER() : before(std::filesystem::current_path()) {
    // The process number keeps test programs that run at the same time out of each other's folder.
    path = std::filesystem::path(testing::TempDir()) / ("talmo_host_" + std::to_string(getpid()));
    std::filesystem::create_directories(path);
    std::filesystem::current_path(path);
  }
  ~FOLDER() {
    // The folder has to be left before it is removed.
    std::filesystem::current_path(before);
    std::filesystem::remove_all(path);
  }
  std::filesystem::path before, path;
};

std::string textOf(const char* file) {
  std::stringstream text;
  // A file that can't be opened gives an empty text, which the comparisons then show as missing
  // contents.
  text << std::ifstream(file).rdbuf();
  return text.str();
}

} // namespace

int GETCALLINPUT(void* context, char* line, int capacity) {
  auto* session = static_cast<SESSION*>(context);
  // A negative length tells the engine that there is no input, for want of a session or of further
  // answers.
  if (!session || session->answers.empty()) return -1;
  const std::string& answer = session->answers.back();
  const int length = int(answer.size());
  // The length that would be needed is returned and the answer stays in the list, so the engine
  // can ask again with more room.
  if (length > capacity) return length;
  // The buffer brings the question and takes the answer, so the question has to be saved before it
  // is overwritten.
  session->questions.push_back(line);
  std::memcpy(line, answer.data(), length);
  session->answers.pop_back();
  return length;
}
void USERINTERRUPT(void* context, int* flag) {
  auto* session = static_cast<SESSION*>(context);
  *flag = session && session->stops;
  // Throws at the call where the count reaches 0 and never again until a test sets a new count.
  if (session && session->untilthrow > 0 && --session->untilthrow == 0)
    throw std::runtime_error("the program's own");
}
void NWATSUPC(void* context, int progress[16], double values[16]) {
  auto* session = static_cast<SESSION*>(context);
  if (!session) return;
  // Calls the engine again for the very session that is being solved, and even tries to end it.
  if (session->meddles) {
    session->solved("MAX = Z; Z <= 9;");
    ENDSTATE(session->state());
    DELETEWORKSPACE(&session->work);
  }
  session->progress.push_back(
      {progress[NOW_ENDED], values[NOW_OBJECTIVE], values[NOW_BOUND], values[NOW_BEST]});
  // Only sets the wish; the engine learns of it at its next call of USERINTERRUPT. It is never
  // taken back here, so it also holds for later solves of the session.
  session->stops |= session->stopsWhenFound && values[NOW_BEST] < UNKNOWN;
}

namespace {

TEST(Calls, AskTheProgram) {
  SESSION first, second;
  // Taken from the back: 4 answers the question for D, the empty line the pause.
  first.answers = {"", "4"};
  second.answers = {"7"};
  const std::string model =
      "DATA: D = ?; ENDDATA CALC: @PAUSE( 'Go on?'); ENDCALC MAX = Y; Y <= D; Y <= 50000;";
  EXPECT_EQ(first.solved(model), 4);
  EXPECT_EQ(first.questions, (std::vector<std::string>{"D ?", "Go on?"}));
  EXPECT_EQ(second.solved("DATA: D = ?; ENDDATA MAX = Y; Y <= D;"), 7);

  // Makes a line of more than 6000 characters, to see that long input isn't cut: a lost term would
  // lower the 3000.
  std::string terms;
  for (int i = 0; i < 3000; ++i) terms += "+1";
  first.answers = {"QUIT", "GO", "END", "MAX = X; X <= " + terms + ";", "MODEL:"};
  COMMND(&first.work, first.state(), &first);
  EXPECT_EQ(first.objective(), 3000);
}

TEST(Calls, AskAgainButNotForEver) {
  const struct {
    std::vector<std::string> answers; // the last one first
    // A word and a number with a comma are refused and asked for again. After the second refusal
    // in a row the engine gives up, so the 4 left in the third case isn't used.
    double objective;
  } CASES[] = {{{"4", "four"}, 4}, {{"-4", "1,5"}, -4}, {{"4", "four", "four"}, 0}, {{}, 0}};
  for (const auto& [answers, objective] : CASES) {
    SESSION session;
    session.answers = answers;
    EXPECT_EQ(session.solved("DATA: D = ?; ENDDATA MAX = Y; Y <= D; @FREE( Y);"), objective);
  }
  // What the user's own function is worth, too, in constants, in CALC and in what the solver computes.
  for (const char* model :
       {"MAX = X; X <= 5 + @USER( 1);", "CALC: B = @USER( 1); ENDCALC MAX = X; X <= 5 + B;",
        "MIN = @USER( X) - X; X <= 5;"}) {
    SESSION session;
    // There is no answer to give at first, and the model must then have no result at all, rather
    // than one computed with a made-up value.
    session.solved(model);
    EXPECT_EQ(session.status(), QS_NONE) << model;
    session.answers = {"2"};
    session.solved(model);
    EXPECT_NE(session.status(), QS_NONE) << model;
  }
}

TEST(Calls, TellHowASolveGoes) {
  SESSION session;
  for (const char* model : {"MAX = 3*X + 2*Y; X + Y <= 4.5; X <= 2.5; @GIN( X); @GIN( Y);",
                            "MAX = X; X <= 3;", "MIN = X ^ 2 - 3 * X; X <= 9;"}) {
    session.progress.clear();
    const double objective = session.solved(model);
    ASSERT_GE(session.progress.size(), 2u) << model;
    const auto &first = session.progress.front(), &last = session.progress.back();
    // The first report comes before anything is found, so even the smallest of the three figures
    // has to count as unknown.
    EXPECT_GE(std::min({first.objective, first.bound, first.best}), UNKNOWN) << model;
    EXPECT_EQ(last.best, objective) << model;
    // Compared by address: the mark of the end has to be set in the last report and in no other.
    for (const auto& now : session.progress) EXPECT_EQ(now.ended, &now == &last) << model;
  }
  session.stopsWhenFound = true;
  const double found = session.solved(SEARCH);
  EXPECT_EQ(session.status(), QS_FEASIBLE);
  EXPECT_EQ(session.progress.back().best, found);
  // The model is a MIN, so a bound below the answer shows that better ones weren't ruled out;
  // hence feasible, not optimal.
  EXPECT_LT(session.progress.back().bound, found);
  // A program stopped between two of its solves may have wanted more.
  session.solved("SETS: P/1..100000/: T; ENDSETS SUBMODEL S: MAX = X; X <= B; ENDSUBMODEL "
                 "CALC: @FOR( P( I): B = I; @SOLVE( S); T( I) = X); ENDCALC");
  // The wish to stop is still set from the search before, so this solve is interrupted as well.
  EXPECT_NE(session.status(), QS_OPTIMAL);
}

TEST(Calls, GiveTheObjectiveThatReportsShow) {
  SESSION session;
  EXPECT_EQ(session.solved("CALC: X = 3; ENDCALC"), 0); // none
  EXPECT_EQ(session.status(), QS_FEASIBLE);
  // The mean of 3 and 5, not that of the first scenario.
  EXPECT_EQ(session.solved("SETS: CASE/ LOW HIGH/: SIZE, ODDS; ONE/ 1/: LIMIT; ENDSETS DATA: SIZE = 3 5; "
                           "ODDS = 0.5 0.5; ENDDATA MAX = X; X <= LIMIT( 1); @SPSTGVAR( 1, X); "
                           "@SPSTGRNDV( 1, LIMIT( 1)); @SPDISTTABLE( SIZE, LIMIT, ODDS);"),
            4);
}

TEST(Calls, NeverPassOffAnOldAnswer) {
  SESSION session;
  EXPECT_EQ(session.solved("MAX = X; X <= 3;"), 3);
  EXPECT_EQ(session.kindOf("x"), NAME_SCALAR);
  // Another model, an empty one and one with a mistake: merely loading each has to wipe out the
  // answer, the status and the names of the model before.
  for (const char* next : {"MIN = Y; Y >= 7;", "", "MAX = 3 * * X;"}) {
    session.solved("MAX = X; X <= 3;");
    session.load(next);
    EXPECT_EQ(session.status(), QS_NONE) << next;
    EXPECT_EQ(session.objective(), 0) << next;
    EXPECT_EQ(session.kindOf("X"), NAME_NONE) << next;
  }
  EXPECT_EQ(session.solved("MAX = X; X <= 3; X >= 4;"), 0);
  EXPECT_EQ(session.status(), QS_INFEASIBLE);
}

TEST(Calls, ReadEveryModelInItsOwnLanguage) {
  SESSION session;
  EXPECT_EQ(session.solved("MAX 2X\nST\nX<3\nEND\n"), 6);
  EXPECT_EQ(session.solved("MAX = X; X <= 8;"), 8);
  session.link(1, LINK_TEXTBOOKFORM, 1);
  // In this form the comment goes to the end of the line. If it ended at the semicolon, the words
  // after it would be read as part of the model.
  EXPECT_EQ(session.solved("MAXIMIZE 2X ! doubled; at least\nST\nX<4\nEND\n"), 8);
  EXPECT_EQ(session.solved("\xEF\xBB\xBFMAX = X; X <= 9;"), 9); // as some editors save it
  // Still the 2 from the constructor: changing between the languages leaves the options alone.
  EXPECT_EQ(session.link(0, LINK_TERSEO), 2);
}

TEST(Calls, KeepOptionsAndSmallValues) {
  SESSION session;
  session.link(1, LINK_TIMLIM, 20);
  session.option("LINLEN", 90);
  EXPECT_EQ(session.link(0, LINK_TIMLIM), 20);
  // A value out of range, a figure that can't be set and a code without a meaning: each is refused
  // with 1, and the limit of 20 has to survive them.
  for (auto [code, value] : std::map<int, int>{{LINK_TIMLIM, -1}, {LINK_VARIABLES, 5}, {9, 1}}) {
    session.link(1, code, value);
    EXPECT_EQ(session.linked, 1) << code;
  }
  EXPECT_EQ(session.link(0, LINK_TIMLIM), 20);

  session.solved("SETS: S/1..3/: P, X; ENDSETS DATA: P = 0.0000000001 0.5 2; ENDDATA MAX = @SUM( S: P*X); "
                 "@FOR( S: X <= 1);");
  int number, count;
  const int length = 1, all = 0, nonzero = 1;
  double values[3];
  EXPECT_EQ(GETATTRLENGTH(&session.work, session.state(), "p", &length, &number), 3);
  GETATTRVALUES(&session.work, session.state(), &number, &all, &count, values);
  // Compared exactly, because a tiny number must not be rounded to 0 on its way out.
  EXPECT_EQ(values[0], 1e-10);
  GETATTRVALUES(&session.work, session.state(), &number, &nonzero, &count, values);
  // Asked for nonzeros only, the engine leaves out 1e-10 and counts 0.5 and 2.
  EXPECT_EQ(count, 2);
}

TEST(Calls, GiveTheNextBestAnswers) {
  SESSION session;
  session.option("KBESTS", 3);
  EXPECT_EQ(session.solved("MAX = 5*A + 4*B + 3*C; A + B + C <= 2; @BIN( A); @BIN( B); @BIN( C);"), 9);
  double objectives[3];
  const int capacity = 3, second = 2, beyond = 4;
  ASSERT_EQ(GETMULTIMIPOBJVALS(session.state(), &capacity, objectives), 3);
  // Two of the three may be taken: A and B give 9, A and C 8, B and C 7.
  EXPECT_EQ(objectives[1], 8);
  EXPECT_EQ(RESTOREMULTISOL(&session.work, session.state(), &second), 0);
  EXPECT_EQ(session.objective(), 8);
  // There are only three answers, so the fourth is refused.
  EXPECT_EQ(RESTOREMULTISOL(&session.work, session.state(), &beyond), 2);
}

TEST(Calls, WorkInAProgramWithHabitsOfItsOwn) {
  // From here a division by zero, an invalid operation or an overflow ends the program, unless the
  // engine turns these traps off for its own work.
  feenableexcept(FE_DIVBYZERO | FE_INVALID | FE_OVERFLOW);
  SESSION session(4'000'000, false);
  EXPECT_NEAR(session.solved("MAX = 20 * X + 30 * Y; X <= 50; X + 2 * Y <= 120;"), 2050, 1e-6);
  EXPECT_NEAR(session.solved("MAX = @LOG( X) + Y; X + Y * Y <= 1;"), 0.2259872, 1e-6);
  // The engine has to leave the traps of its caller as it found them.
  EXPECT_EQ(fegetexcept(), FE_DIVBYZERO | FE_INVALID | FE_OVERFLOW);
  fedisableexcept(FE_ALL_EXCEPT);
  EXPECT_NEAR(session.solved(MATRIX), 1, 1e-6);
}

TEST(Calls, LetNoFaultOut) {
  SESSION session;
  // The range goes beyond the valid modes at both ends. Each round begins with a good answer, so
  // that a refused mode which kept it would be noticed.
  for (int mode = -2; mode < 40; ++mode) {
    session.solved("MAX = X; X <= 3;");
    if (!session.run(mode)) {
      EXPECT_EQ(session.status(), QS_NONE) << mode;
    }
    EXPECT_EQ(session.solved("MAX = X; X <= 5;"), 5) << mode;
  }
  // A work area of 100 words is far too small, but the model has to be solved nevertheless. The
  // calls from within the callback must not disturb it: the answer is 3, not the 9 of the inner
  // model.
  SESSION small(100);
  small.meddles = true;
  EXPECT_EQ(small.solved("MAX = X; X <= 3;"), 3);
  const int beyond = 99;
  char name[10];
  int length = sizeof name;
  // The length goes in as the room in the buffer and comes back as 0 for a variable that doesn't
  // exist.
  VARNAME(&small.work, small.state(), &beyond, name, &length);
  EXPECT_EQ(length, 0);
}

TEST(Calls, SurviveWhatCallbacksThrow) {
  SESSION session;
  for (int moment = 1; moment <= 8; ++moment) { // the search is at something else in each
    session.untilthrow = moment;
    session.solved(SEARCH);
    // The exception must not come out of the solver; it ends the solve without an answer. The next
    // one succeeds, as the count is then at 0.
    EXPECT_EQ(session.status(), QS_NONE) << moment;
    EXPECT_EQ(session.solved("MAX = X; X <= 5;"), 5);
  }
}

TEST(Calls, GiveBackFilesWithTheSession) {
  const FOLDER folder;
  auto descriptors = [] {
    // The entry for this look itself is counted too, but equally before and after.
    const std::filesystem::directory_iterator all("/proc/self/fd");
    return std::distance(begin(all), end(all));
  };
  // A first solve opens what the engine may keep for the whole process, so that this isn't taken
  // for a leak below.
  SESSION().solved("MAX = X; X <= 5;");
  const auto before = descriptors();
  {
    SESSION session;
    const int length = 10;
    // Output is diverted twice, here and by the command, and never turned back. The end of the
    // session has to close both files.
    DVRTOUT(session.state(), "report.txt", &length);
    session.option("TERSEO", 0);
    session.answers = {"QUIT", "GO", "DIVERT inner.txt"};
    session.load("MAX = X; X <= 5;");
    COMMND(&session.work, session.state(), &session);
  }
  EXPECT_EQ(descriptors(), before);
  EXPECT_NE(textOf("inner.txt").find("Objective value:"), std::string::npos);
}

TEST(Calls, GoOnInAForkedProcess) {
  SESSION session(20'000'000);
  const std::string model = "SETS: P/1..200/: X; Q( P, P): Y; ENDSETS MAX = @SUM( Q: Y);"
                            "@FOR( P( I): @SUM( Q( I, J): Y( I, J)) <= 9);";
  for (const char* option : {"NTHRDS", "LCORES"}) {
    session.option(option, 2);
    // The parent solves first, so that the child is forked from a process that has already used
    // threads. Each of the 200 sums is limited to 9, which makes 1800.
    EXPECT_EQ(session.solved(model), 1800);
    const pid_t child = fork();
    if (child == 0) {
      // A child that waits for threads which a fork doesn't copy would hang; the alarm kills it,
      // and its status is then not 0.
      alarm(60);
      SESSION own(20'000'000); // builds that look for stale pointers share the work area of the parent
      own.option(option, 2);
      // Leaves at once, without the exit handlers and the test framework that the child inherited.
      _exit(own.solved(model) == 1800 ? 0 : 1);
    }
    int status;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0) << option;
  }
}

// What commands write that print and save numbers, but for the seconds.
std::string numbersWritten() {
  {
    // The block ends the session before its files are read, so that everything has been written to
    // them. The commands are again listed from the last to the first.
    SESSION session;
    session.option("TERSEO", 0);
    session.answers = {"QUIT",
                       "MEM",
                       "STATS",
                       "GEN",
                       "HELP SET",
                       "RANGE",
                       "GO",
                       "END",
                       "X <= 3.5;",
                       "MAX = 2.5 * X;",
                       "ENDCALC",
                       "@WRITE( @FORMAT( 1.5, '8.3f'));",
                       "CALC:",
                       "MODEL:",
                       "FREEZE",
                       "SET DUALCO 2",
                       "SET IPTOLR 0.25",
                       "DIVERT all.txt"};
    COMMND(&session.work, session.state(), &session);
  }
  return std::regex_replace(textOf("all.txt") + textOf("TALMO.CNF"), std::regex("seconds:.*"), "");
}

TEST(Calls, WriteADecimalPointInEveryLocale) {
  const FOLDER folder;
  // Lets setlocale find the locale that the next line builds in this folder, so none has to be
  // installed.
  setenv("LOCPATH", folder.path.c_str(), 1);
  const bool made = std::system("localedef -i de_DE -f UTF-8 ./de_DE.UTF-8 >/dev/null 2>&1") == 0;
  const bool chosen = made && std::setlocale(LC_ALL, "de_DE.UTF-8");
  unsetenv("LOCPATH");
  if (!chosen) GTEST_SKIP() << "this machine has no locale with a comma";
  const std::string here = numbersWritten();
  // Back to the plain locale, for the second run to compare with and for the tests that follow.
  std::setlocale(LC_ALL, "C");
  EXPECT_EQ(here, numbersWritten());
  EXPECT_NE(here.find("IPTOLR=            0.25"), std::string::npos) << here;
}

TEST(Calls, ComeFromParallelLoops) {
  constexpr int SESSIONS = 4;
  double objectives[SESSIONS];
  int stopped[SESSIONS];
#pragma omp parallel for num_threads(SESSIONS)
  for (int i = 0; i < SESSIONS; ++i) {
    // Each round has its own session, so the threads share nothing but the engine's code and
    // whatever it keeps globally.
    SESSION session;
    objectives[i] =
        session.solved("SETS: S/1..20000/: X; ENDSETS MAX = @SUM( S: X); @FOR( S( I): X <= @MOD( I, 2));");
    // The loop below never ends by itself; only the wish to stop gets out of it, and no answer may
    // remain, not even that of the model solved before.
    session.stops = true;
    session.solved("CALC: I = 1; @WHILE( I #GT# 0: I = I + 1); ENDCALC MAX = X; X <= 3;");
    stopped[i] = session.status();
  }
  for (int i = 0; i < SESSIONS; ++i) {
    // @MOD( I, 2) is 1 for the odd half of the 20000 and 0 for the others.
    EXPECT_EQ(objectives[i], 10000);
    EXPECT_EQ(stopped[i], QS_NONE);
  }
}

} // namespace
