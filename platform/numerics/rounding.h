// Whole parts and decimal rounding that forgive the last digits of a binary number.
#pragma once

// The whole part of x, towards zero; a value less than about 14 digits short of the next whole number counts
// as it.
double TOLINT(double x);
// The greatest whole number not above x, with the same tolerance.
double TOLFLOOR(double x);

// x to a number of decimal places, -14 to 14: halves away from zero, always away from zero, towards zero.
double ROUNDDIGITS(double x, double digits);
double ROUNDUPDIGITS(double x, double digits);
double ROUNDDOWNDIGITS(double x, double digits);
