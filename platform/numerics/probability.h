// The classic probability and queueing functions. Counts may have fractions: the value then runs straight
// between those at the whole numbers around them, which lets a solver vary them. All answer not-a-number
// outside their domain.
#pragma once

double PSNEVAL(double x);                                      // standard normal distribution
double PSLEVAL(double x);                                      // its linear loss
double PBNEVAL(double p, double n, double x);                  // binomial distribution
double PELEVAL(double load, double servers);                   // Erlang loss: an arrival is lost
double PEBEVAL(double load, double servers);                   // Erlang waiting: an arrival must wait
double PPSEVAL(double mean, double x);                         // Poisson distribution
double PPLEVAL(double mean, double x);                         // its linear loss
double PFSEVAL(double load, double servers, double customers); // finite source: customers at the servers
double LGMEVAL(double x);                                      // logarithm of the gamma function
double PHGEVAL(double population, double successes, double sample, double x); // hypergeometric distribution

double NORMSINVERSE(double p); // within 8 deviations
double NORMSDENSITY(double x);
double NORMINVERSE(double p, double mean, double deviation);
double TRIAINVERSE(double p, double low, double mode, double high);
double EXPOINVERSE(double p, double mean);
double UNIFINVERSE(double p, double low, double high);
