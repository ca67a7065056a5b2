// Host functions for charts. Each refuses: there are no chart windows yet.
#include "engine/hostcalls/hostcalls.h"

// Returns false without writing to the reference, so the caller's pointer keeps the value it had
// before the call.
bool CHARTCREATE(ENGINESTATE&, void*&) {
  return false;
}
bool CHARTTEMPLATESTRING(void*, std::string_view) {
  return false;
}
bool CHARTTYPE(void*, std::string_view) {
  return false;
}
bool CHARTHEADER(void*, std::string_view) {
  return false;
}
bool CHARTLEGEND(void*, int, std::string_view) {
  return false;
}
bool CHARTAXISLABELS(void*, int, std::string_view) {
  return false;
}
bool CHARTHISTOBINS(void*, int) {
  return false;
}
bool CHARTDISPLAY(void*) {
  return false;
}
// The handle comes in by reference but is neither read nor cleared: after the false return it is
// still what the caller passed.
bool CHARTDELETE(void*&) {
  return false;
}

bool CHART2CREATE(void*&) {
  return false;
}
bool CHART2TYPE(void*, std::string_view) {
  return false;
}
bool CHART2TITLE(void*, std::string_view) {
  return false;
}
bool CHART2XAXISTITLE(void*, std::string_view) {
  return false;
}
bool CHART2YAXISTITLE(void*, std::string_view) {
  return false;
}
bool CHART2ZAXISTITLE(void*, std::string_view) {
  return false;
}
bool CHART2LEGENDS(void*, const std::vector<std::string>&) {
  return false;
}
bool CHART2LABELS(void*, const std::vector<std::string>&) {
  return false;
}
// The values are dropped here and never reach loadValues() or a ChartData, and the same goes for
// the objects and groups of the next two functions. A caller learns this from the false result
// alone.
bool CHART2LOADDATA(void*, const std::vector<double>&) {
  return false;
}
bool CHART2LOADOBJECTDATA(void*, int, const std::vector<int>&) {
  return false;
}
bool CHART2LOADGROUPDATA(void*, const std::vector<int>&) {
  return false;
}
bool CHART2HISTOBINS(void*, int) {
  return false;
}
bool CHART2DELETE(void*&) {
  return false;
}
