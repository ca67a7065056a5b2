// Whole parts and decimal rounding that forgive the last digits of a binary number.
#pragma once

// The whole part of x, towards zero; a value less than about 14 digits short of the next whole number counts
// as it.
double TOLINT(double x);
// The greatest whole number not above x, with the same tolerance.
double TOLFLOOR(double x);

// What x means where it counts something. A search holds its variables within a tolerance only: 9.9999999 is
// 10, as is 10.0000001. Other values stay as they are.
double COUNTED(double x);

// x to a number of decimal places, -14 to 14: halves away from zero, always away from zero, towards zero.
double ROUNDDIGITS(double x, double digits);
double ROUNDUPDIGITS(double x, double digits);
double ROUNDDOWNDIGITS(double x, double digits);
