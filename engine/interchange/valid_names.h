// Names of a generated model as names of the modelling language: X( 1, 2) becomes X_1_2.
#pragma once

#include <string>
#include <string_view>

std::string MAKEVALIDNAME(std::string_view name);
