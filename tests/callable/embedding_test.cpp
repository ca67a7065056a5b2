/*
 * Uses the engine as a C program would, passing numbers by pointer: it sets up state and
 * workspace, solves a small model, asks for results, diverts the output and reads a model file in
 * another format. The steps share one state and build on each other, so their order matters.
 */
#include <gtest/gtest.h>

#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <vector>

#include "callable/talmo.h"

namespace {

TEST(Embedding, SolvesAModelThroughTheInterfaceForC) {
  auto* state = static_cast<ENGINESTATE*>(std::malloc(SIZEOFTMQTYPE()));
  INIT(state);
  alignas(8) char room[24]; // a WORKSPACE, as a program in C declares it
  auto* work = reinterpret_cast<WORKSPACE*>(room);
  const long long words = 4'000'000;
  ASSERT_TRUE(CREATEWORKSPACE(work, &words));
  INTMEM(work, state);

  double value, redcost, slack, dual;
  int number = 1;
  GETVARBOUNDS(work, state, &number, &value, &redcost); // there is no model yet
  GETVARVALUE(work, state, &number, &slack, &dual);
  // Neither variable was set before, so the calls must store zeros even without a model.
  EXPECT_EQ(value + dual, 0);

  const int terse = 2, solve = 0;
  const double none = 0;
  EXPECT_EQ(SETOPTIONBYNAME(state, "TERSEO", &terse, &none), 0);
  const std::string model = "MAX = 20 * X + 30 * Y;\nX <= 50;\n[LABOUR] X + 2 * Y <= 120;\n";
  const int length = int(model.size());
  LOADMODEL(work, state, model.c_str(), &length);
  EXPECT_TRUE(SOLVER(work, state, &solve));

  double objective;
  EXPECT_EQ(SOLUTIONSTATUS(state, &objective), 1);
  // X = 50 takes 50 of the 120 units of labour, and the other 70 allow Y = 35: 20 * 50 + 30 * 35 =
  // 2050.
  EXPECT_DOUBLE_EQ(objective, 2050);
  int namelength = 1;
  EXPECT_EQ(FINDNAMEINDEX(work, state, "Y", &namelength, &number), 5);
  GETVARBOUNDS(work, state, &number, &value, &redcost);
  EXPECT_DOUBLE_EQ(value, 35);
  // The objective is row 1 and X <= 50 is row 2, so LABOUR is row 3.
  number = 3;
  char name[4];
  namelength = sizeof name;
  ROWNAME(work, state, &number, name, &namelength);
  // The name is cut to the four bytes of room, with no terminating zero; only namelength tells its
  // end.
  EXPECT_EQ(std::string(name, namelength), "LABO");
  GETVARVALUE(work, state, &number, &slack, &dual);
  // One more unit of labour allows half a Y more, worth 30 / 2.
  EXPECT_DOUBLE_EQ(dual, 15);

  // All output, errors too, goes to the program's file until it is ended.
  std::string file = testing::TempDir() + "talmo_diverted_" + std::to_string(getpid());
  const int filelength = int(file.size()), display = 1;
  EXPECT_EQ(DVRTOUT(state, file.c_str(), &filelength), 0);
  // A second diversion is refused while the first is in force.
  EXPECT_EQ(DVRTOUT(state, file.c_str(), &filelength), 1);
  SOLVER(work, state, &display);
  RVRTOUT(state);
  std::stringstream text;
  text << std::ifstream(file).rdbuf();
  EXPECT_NE(text.str().find("[LABOUR] X + 2 * Y <= 120"), std::string::npos) << text.str();

  // Files of other programs, and the model text that they become.
  std::ofstream(file) << "min\n x + y\nst\n r: x + 2 y >= 4\nend\n";
  const int lpformat = 3;
  EXPECT_EQ(LOADMPFILE(work, state, file.c_str(), &filelength, &lpformat), 0);
  // GETMODELSIZE has to count the terminating zero too, as the comparison below reads the lines as
  // a C string.
  std::vector<char> lines(GETMODELSIZE(work, state));
  GETMODEL(work, state, lines.data());
  EXPECT_STREQ(lines.data(), " MODEL:\r\n MIN= X + Y;\r\n [R] X + 2 * Y >= 4;\r\n END\r\n");
  std::remove(file.c_str());

  ENDSTATE(state);
  ENDSTATE(state); // as programs do that close twice
  DELETEWORKSPACE(work);
  std::free(state);
}

} // namespace
