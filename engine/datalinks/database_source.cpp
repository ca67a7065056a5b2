/*
 * Tells whether a data source is open and has exactly the name given, changing nothing.
 */
#include "engine/datalinks/database_source.h"

bool SAMEDBSOURCE(WORKSPACE& work, const ENGINESTATE& state, std::string_view source) {
  const OUTPUTSTATE& link = state.output;
  if (!link.HDBSOURCE) return false;
  return source == std::string_view(chars(work, state, link.HDBSOURCE).begin(), link.DBSOURCELEN);
}
