/*
 * Guards the solver against slow ways to an answer. A table holds models with their expected
 * status and objective, and one test solves each in a fresh engine and measures the processor
 * time. Two more tests count steps instead: one limits the steps to a proof, the other stops the
 * search early and asks how good its plan is by then. Models with random data start from a seed of
 * their own and pass it on from one @RAND to the next, so the recorded objectives hold for the
 * same data in each run.
 */
#include <gtest/gtest.h>

#include "tests/support/patience.h"
#include "tests/support/solving_engine.h"

#include <ctime>

namespace {

// Each of these once took the solver 7 to 20 seconds, and takes other programs one at most.
constexpr struct {
  // Shown with a failure, to tell which model it was.
  const char* about;
  // QS_LOCALOPT stands where the solver is to end at a local optimum without a proof that no
  // better point exists.
  int status;
  // Must be positive unless the model is infeasible, because the tolerance is a fraction of it.
  // Infeasible models have 0 here, which is not looked at.
  double optimum;
  // Some of the results can be checked by hand. The mean of 1 to 16383 is 16384 / 2 = 8192. The
  // known amounts add up to more than 85 million against a limit of 5. With Y = 1.5, A = 0 and B =
  // 3 the model with FAR costs 2.25 - 4.5 + 0 + 5 = 2.75. In the network NET( 9000) takes up the
  // sum of the others, as the flows between nodes cancel and a remainder would leave no solution.
  const char* model;
} MODELS[] = {
    {"a plan with too few machines, a total without limits, and a name that it doesn't use", QS_INFEASIBLE, 0,
     R"(SETS: P/1..200/: C, H; T/1..50/; M/1..8/; PT(P,T): D, MAKE, STOCK, NOTE; PM(P,M): USE; ENDSETS
CALC:
R = 0.5;
@FOR( P: R = @RAND( R); C = 5 + @FLOOR( 45 * R); R = @RAND( R); H = 1 + @FLOOR( 5 * R));
@FOR( PT: R = @RAND( R); D = @FLOOR( 75 * R));
@FOR( PM: R = @RAND( R); USE = @SMAX( 0, @FLOOR( 27 * R) - 17));
ENDCALC
MIN = COST; COST = @SUM( PT( I, J): C( I) * MAKE( I, J) + H( I) * STOCK( I, J)); @FREE( COST);
@FOR( PT( I, J) | J #EQ# 1: MAKE( I, J) - STOCK( I, J) = D( I, J));
@FOR( PT( I, J) | J #GT# 1: STOCK( I, J - 1) + MAKE( I, J) - STOCK( I, J) = D( I, J));
@FOR( M( K): @FOR( T( J): @SUM( PM( I, K) | USE( I, K) #GT# 0: USE( I, K) * MAKE( I, J)) <= 4200));)"},
    {"blends with limits to their quality", QS_OPTIMAL, 1313190,
     R"(SETS: RAW/1..200/: PR, AV; BL/1..100/: SELL, DM; Q/1..6/; RQ(RAW,Q): QL; BQ(BL,Q): LO, HI; X(RAW,BL): U; ENDSETS
CALC:
R = 0.5;
@FOR( RAW: R = @RAND( R); PR = 20 + @FLOOR( 60 * R); R = @RAND( R); AV = 50 + @FLOOR( 350 * R));
@FOR( BL: R = @RAND( R); SELL = 60 + @FLOOR( 50 * R); R = @RAND( R); DM = 50 + @FLOOR( 550 * R));
@FOR( RQ: R = @RAND( R); QL = 10 + @FLOOR( 90 * R));
@FOR( BQ: R = @RAND( R); LO = 30 + @FLOOR( 15 * R); HI = LO + 30);
ENDCALC
MAX = @SUM( X( I, J): ( SELL( J) - PR( I)) * U( I, J));
@FOR( RAW( I): @SUM( BL( J): U( I, J)) <= AV( I));
@FOR( BL( J): @SUM( RAW( I): U( I, J)) <= DM( J));
@FOR( BQ( J, K): @SUM( RAW( I): ( QL( I, K) - HI( J, K)) * U( I, J)) <= 0);
@FOR( BQ( J, K): @SUM( RAW( I): ( QL( I, K) - LO( J, K)) * U( I, J)) >= 0);)"},
    {"a transport of which many costs are equal, by the dual simplex", QS_OPTIMAL, 29582,
     R"(SETS: P/1..120/: SUP; Q/1..1500/: DEM; B(P,Q): X, C; ENDSETS
CALC:
@SET( 'SOLVEL', 2); R = 0.3;
@FOR( B( I, J): R = @RAND( R); C( I, J) = @FLOOR( 1 + 3 * R));
@FOR( Q: R = @RAND( R); DEM = @FLOOR( 5 + 30 * R)); T = @SUM( Q: DEM); @FOR( P: SUP = @FLOOR( 1.15 * T / 120));
ENDCALC
MIN = @SUM( B: C * X);
@FOR( P( I): @SUM( B( I, J): X( I, J)) <= SUP( I)); @FOR( Q( J): @SUM( B( I, J): X( I, J)) >= DEM( J));)"},
    {"a network of which each arc counts in another unit", QS_OPTIMAL, 233599,
     R"(SETS: N/1..9000/: NET; K/1..4/: JUMP; A(N,K): C, U, CAP, X; ENDSETS
DATA: JUMP = 1 7 38 195; ENDDATA
CALC:
R = 0.5;
@FOR( A: R = @RAND( R); C = 1 + @FLOOR( 29 * R); R = @RAND( R); U = 10 ^ ( @FLOOR( 6 * R) - 3); R = @RAND( R); CAP = 10 + @FLOOR( 190 * R));
@FOR( N: R = @RAND( R); NET = @FLOOR( 10 * R) - 4.5); NET( 9000) = NET( 9000) - @SUM( N: NET);
ENDCALC
MIN = @SUM( A: C * U * X);
@FOR( A: U * X <= CAP);
@FOR( N( I): @SUM( K( L): U( I, L) * X( I, L) - U( @WRAP( I - JUMP( L), 9000), L) * X( @WRAP( I - JUMP( L), 9000), L)) = NET( I));)"},
    {"bookings of which two at a time exclude each other", QS_OPTIMAL, 3564,
     R"(SETS: B/1..300/: FROM, UNTIL, FEE; R/1..4/; BR(B,R): X; BB(B,B) | &1 #LT# &2; ENDSETS
CALC:
D = 0.5;
@FOR( B: D = @RAND( D); FROM = @FLOOR( 1000 * D); D = @RAND( D); UNTIL = FROM + 10 + @FLOOR( 90 * D); D = @RAND( D); FEE = 1 + @FLOOR( 50 * D));
ENDCALC
MAX = @SUM( BR( I, K): ( FEE( I) + K) * X( I, K));
@FOR( B( I): @SUM( R( K): X( I, K)) <= 1);
@FOR( BB( I, J) | FROM( I) #LT# UNTIL( J) #AND# FROM( J) #LT# UNTIL( I): @FOR( R( K): X( I, K) + X( J, K) <= 1));
@FOR( BR: @BIN( X));)"},
    {"known amounts that together are more than a limit", QS_INFEASIBLE, 0,
     R"(SETS: P/1..60000/: X; ENDSETS
MIN = COST; COST >= 1; @FOR( P( I): 3 * X( I) = 0.1 + I / 7); @SUM( P: X) <= 5;)"},
    {"the mean of many numbers", QS_OPTIMAL, 8192,
     R"(SETS: Z/1..16383/: E; ENDSETS
MIN = MEAN; @FOR( Z( I): MEAN + E( I) = I; @FREE( E( I))); @SUM( Z: E) = 0;)"},
    {"a curve through many data, for which further starts are dear", QS_LOCALOPT, 83.45395,
     R"(SETS: O/1..100000/: X, Y; ENDSETS
CALC: R = 0.5; @FOR( O( I): R = @RAND( R); X( I) = 10 * I / @SIZE( O); Y( I) = 3 * @EXP( -(0.4 * X( I))) + 1 + 0.1 * (R - 0.5)); ENDCALC
MIN = @SUM( O: (Y - A * @EXP( -(K * X)) - C) ^ 2); @FREE( A); @FREE( K); @FREE( C);
INIT: A = 1; K = 1; C = 0; ENDINIT)"},
    {"a fit of which the third column bends", QS_LOCALOPT, 0.4034353,
     R"(SETS: N/1..100/; V/1..3/: X; ENDSETS
MIN = 0.5 * @SUM( N( I): (@EXP( (-(@ABS( (25 + ((-50) * @LOG( I / 100)) ^ (2 / 3)) * 100 * I * X( 2)) ^ X( 3))) / X( 1)) - I / 100) ^ 2);
@FOR( V: @FREE( X)); INIT: X = 5 2.5 0.15; ENDINIT)"},
    {"a column that may be larger than any limit of the search", QS_OPTIMAL, 2.75,
     R"(MIN = Y * Y - 3 * Y + A * B + 5; A + B >= 3; FAR >= Y - 2; FAR >= 1 - Y; @FREE( FAR); @BND( 0, Y, 9);
@BND( 0, A, 5); @BND( 0, B, 5);)"},
    {"charges of which two begin closer than digits tell", QS_LOCALOPT, 243.8128,
     R"(SETS: Q/1..25/: X, Y, Z; QQ(Q,Q) | &1 #LT# &2; ENDSETS
MIN = @SUM( QQ( I, J): 1 / @SQRT( (X( I) - X( J)) ^ 2 + (Y( I) - Y( J)) ^ 2 + (Z( I) - Z( J)) ^ 2));
@FOR( Q: X ^ 2 + Y ^ 2 + Z ^ 2 = 1; @FREE( X); @FREE( Y); @FREE( Z));)"},
    {"charges on a sphere that all begin at one place", QS_LOCALOPT, 203.9302,
     R"(SETS: Q/1..23/: X, Y, Z; QQ(Q,Q) | &1 #LT# &2; ENDSETS
MIN = @SUM( QQ( I, J): 1 / @SQRT( (X( I) - X( J)) ^ 2 + (Y( I) - Y( J)) ^ 2 + (Z( I) - Z( J)) ^ 2));
@FOR( Q: X ^ 2 + Y ^ 2 + Z ^ 2 = 1; @FREE( X); @FREE( Y); @FREE( Z));)"},
    {"economies of scale beside a limit of a billion that means none", QS_OPTIMAL, 4774246.418,
     R"(MIN = 89000 * @ABS( X - 16.2) + 12000 * X ^ 2 + 500000 * A ^ 0.6 + 155 * B ^ 2 + 0.034 * C ^ 2 + 230000 * N;
10 * X + 10 * A + B + 0.01 * C >= 316.5; X <= 45; A <= 1E9; C <= 1E9; B <= 59.7 * N; @GIN( N);)"},
    {"a best point that costs no more than the least of all terms", QS_OPTIMAL, 100,
     R"(MIN = 100 + 0.0000086 * C ^ 2 + 3572 * A ^ 0.85 + 137 * @EXP( -B / 2.7) + 202 * @ABS( D - 2.7) + 40 * Y;
100 * A + B + D + 0.001 * C >= 3.6; A <= 0.0193; B <= 1E9; D <= 4.9; C <= 1E9; A <= 10000 * Y; @BIN( Y);)"},
    {"a product of many powers, half of them of whole numbers", QS_OPTIMAL, 93.8113877,
     R"(SETS: N/1..20/: X, P; ENDSETS
DATA: P = 0.32 0.19 0.405 0.265 0.175 0.44 0.275 0.47 0.31 0.295 0.105 0.15 0.235 0.115 0.42 0.095 0.115 0.085 0.115 0.22; ENDDATA
MIN = 20000 * @PROD( N: X ^ (-P)) + @SUM( N: X); @FOR( N: @BND( 1, X, 10)); @FOR( N( I) | I #LE# 10: @GIN( X));)"},
    {"a choice among goods of which only some have limits of their own", QS_OPTIMAL, 2985.92,
     R"(SETS: G/1..14/: P, X; L/1..5/: MOST; LG(L,G): W; ENDSETS
DATA:
P = 420.78 92.7 176.46 461.24 236.51 194.56 159.8 494.77 21.24 21.47 256.97 285.6 27.19 45.2;
MOST = 0.065507234 0.032 1.807916924 1.874893369 35.755;
W = 0.008 0.025 0.007 0.014 0.006 0.01 0.011 0.027 0.001 0.004 0.027 0.03 0.014 0.01
0 0 0 0.027 0 0.008 0.01 0.018 0.006 0 0.007 0.01 0.021 0.005
0.071 0.494 0.269 0.562 0 0 0.288 0.23 0 0.573 0.434 0.484 0.605 0.179
0.275 0.662 0.502 0 0.675 0.963 0.88 0.254 0.189 0.554 0.214 0.698 0 0.355
0.275 0.662 0.502 0.214 0.675 0.963 0.88 0.254 0.189 0.554 0.214 0.698 0.716 0.355;
ENDDATA
MAX = @SUM( G: P * X); @FOR( L( I): @SUM( G( J): W( I, J) * X( J)) <= MOST( I)); @FOR( G: @GIN( X));
X( 1) <= 20; X( 3) <= 3; X( 7) <= 20; X( 8) <= 20; X( 13) <= 3; X( 14) <= 3;
@BND( 0, X( 6), 20); @BND( 0, X( 10), 20); @BND( 0, X( 11), 3); @BND( 0, X( 12), 3);)"},
};

} // namespace

TEST(Solver, TakesNoDetours) {
  for (const auto& [about, status, optimum, model] : MODELS) {
    SCOPED_TRACE(about);
    // A new engine for each model, so that nothing carries over, such as the SOLVEL that the
    // transport sets in its CALC section.
    SolvingEngine engine(20'000'000);
    // This clock counts the processor time of the whole process, with all its threads, and not the
    // time that passes. Waiting for other programs doesn't count, but work spread over several
    // threads counts in full.
    const std::clock_t begin = std::clock();
    engine.solve(model);
    // The difference becomes a double before the division, which would otherwise cut off the parts
    // of a second.
    EXPECT_LT(double(std::clock() - begin) / CLOCKS_PER_SEC, 4 * PATIENCE);
    EXPECT_EQ(engine.state.solution.SOLSTATUS, status);
    // An infeasible model has no objective to compare.
    if (status != QS_INFEASIBLE) {
      // Relative, as the objectives range from 0.4 to several million: 1313190 may be off by about
      // 1.3, and 0.4034353 by 0.0000004.
      EXPECT_NEAR(engine.state.solution.OBJVALUE, optimum, 1e-6 * optimum);
    }
  }
}

// At most 8 of 60 shares. Where boxes know only the form as a whole, the proof takes 1,000 steps or has no
// end.
TEST(Solver, ProvesAPortfolioOfFewSharesSoon) {
  SolvingEngine engine(20'000'000);
  // V is the product of the loads L with themselves, plus S on the diagonal, so the form is
  // convex. The choice makes it hard: a share is either out, with X = Y = 0, or takes at least
  // 0.05, and at most 8 may be in.
  engine.solve(R"(SETS: A/1..60/: G, S, X, Y; F/1..5/; AF(A,F): L; P(A,A): V; ENDSETS
CALC:
R = 0.5;
@FOR( A: R = @RAND( R); G = 1 + 14 * R; R = @RAND( R); S = 0.02 + 0.1 * R);
@FOR( AF: R = @RAND( R); L = R - 0.4);
@FOR( P( I, J): V( I, J) = @SUM( F( K): L( I, K) * L( J, K)) / 10);
@FOR( P( I, J) | I #EQ# J: V( I, J) = V( I, J) + S( I));
ENDCALC
MIN = @SUM( P( I, J): V( I, J) * X( I) * X( J));
@SUM( A: X) = 1; @SUM( A: G * X) >= 11; @SUM( A: Y) <= 8; @FOR( A: X <= Y; X >= 0.05 * Y; @BIN( Y));)");
  EXPECT_EQ(engine.state.solution.SOLSTATUS, QS_OPTIMAL);
  // An absolute tolerance, about two millionths of this small optimum.
  EXPECT_NEAR(engine.state.solution.OBJVALUE, 0.00519616, 1e-8);
  // Steps don't depend on the speed of the machine, so this limit can be much closer than one in
  // seconds.
  EXPECT_LT(engine.state.progress.EXTSTEPS, 200);
}

// Lots for 60 products, of which no proof is near. Within this many steps a search that begins to improve
// plans only after the root's cuts comes to 278,000.
TEST(Solver, HasAGoodPlanOfLotsSoon) {
  SolvingEngine engine(20'000'000);
  // Ends the search long before a proof, so what is tested is the plan found by then.
  engine.state.options.ITRLIM = 200'000;
  // MOST is the demand from a period to the end: demands of 10, 20 and 30 in the last three give
  // 60, 50 and 30. It ties MAKE to SET as closely as possible without losing a good plan, since
  // more than that would only stay in stock. There are 720 such choices. The products are dealt to
  // three machines by their number, and OVER lets a machine exceed 1150 at 20 a unit, so a plan
  // exists for any demand.
  engine.solve(
      R"(SETS: P/1..60/: H, C; T/1..12/; PT(P,T): D, MAKE, STOCK, SET, MOST; M/1..3/; MT(M,T): OVER; ENDSETS
CALC:
R = 0.5;
@FOR( P: R = @RAND( R); H = 1 + @FLOOR( 4 * R); R = @RAND( R); C = 100 + @FLOOR( 900 * R));
@FOR( PT: R = @RAND( R); D = @FLOOR( 100 * R));
@FOR( PT( I, J): MOST( I, J) = @SUM( T( K) | K #GE# J: D( I, K)));
ENDCALC
MIN = @SUM( PT( I, J): H( I) * STOCK( I, J) + C( I) * SET( I, J)) + 20 * @SUM( MT: OVER);
@FOR( PT( I, J) | J #EQ# 1: MAKE( I, J) = D( I, J) + STOCK( I, J));
@FOR( PT( I, J) | J #GT# 1: STOCK( I, J - 1) + MAKE( I, J) = D( I, J) + STOCK( I, J));
@FOR( PT: MAKE <= MOST * SET; @BIN( SET));
@FOR( MT( K, J): @SUM( P( I) | @MOD( I, 3) + 1 #EQ# K: MAKE( I, J) + 15 * SET( I, J)) <= 1150 + OVER( K, J));)");
  // Feasible and not optimal: the limit on iterations has stopped the search with a plan in hand.
  EXPECT_EQ(engine.state.solution.SOLSTATUS, QS_FEASIBLE);
  // Lies below the 278,000 of a search that improves its plans late, so falling back to that fails
  // here.
  EXPECT_LT(engine.state.solution.OBJVALUE, 268'000);
}
