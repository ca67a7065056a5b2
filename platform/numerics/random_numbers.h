// Random numbers and stratified samples: the same seed gives the same numbers everywhere.
#pragma once
#include <span>

// Advances the seed (1 to 2^31 - 2) and returns a number between 0 and 1. A seed of 0 stays 0.
double UNIFRAND(int& seed);

// The number between 0 and 1 that belongs to a seed, of which only the fraction counts (@RAND). To draw a
// sequence, pass each result as the next seed.
double RANDNEXT(double seed);

// Fills sample with a stratified sample of the unit cube: points rows of dimensions numbers each.
void STRATIFIEDSAMPLE(int points, int dimensions, std::span<double> sample, int& seed);
