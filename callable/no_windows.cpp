// Host functions that have nothing to do where there are no windows.
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"

// There are no chart statements.
int QV() {
  return 1;
}

void EBOX(int) {}
void GOTOLF(int) {}
void SETFEINTFLAG(int) {}
// To the language this parameter is a plain pointer, and nothing is written through it: what the
// caller put into the seven numbers before the call is what it reads there afterwards. A caller
// must therefore fill them itself first.
void GETGENERATESTATUS(int[7]) {}
void CLRSTS(int) {}
void CLRSTAT(int) {}
void NULLNAME() {}
void STSMEM(int, int) {}
void SHOWSTATUSWINDOW(int) {}
void DISPLAYSTATUSBAR(int) {}
void SETINTBUTTON(int) {}
void SETTALMOSTABILITYFLAG(int) {}
void UPDATESOLVEBUTTONS(int) {}
void QSBUPDT(int) {}
void QSBREMV() {}
void SETPANE0UNLOCK(std::string_view) {}
void RECVAR(std::string_view, double, double) {}
void NEWOUTLINESREADY() {}
// Leaves the state as it is, so whichever solution was current before the call stays current.
void SELECTMULTIMIPSOLUTION(ENGINESTATE&) {}

// The chart function that gives a message, because it alone is handed the state that ERRMSH needs.
// The reference to the chart is not written, so the caller's pointer keeps the value it had and
// means nothing after false.
bool CHARTCREATE(ENGINESTATE& state, void*&) {
  ERRMSH(state, MSG_NOCHARTS);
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
bool CHARTDELETE(void*&) {
  return false;
}

// Has no state to report to, unlike CHARTCREATE, so false is all that the caller learns. The
// pointer stays unwritten here, too.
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
bool CHART2SHOW(void*) {
  return false;
}
// Doesn't set the pointer to null, as a caller might expect from the reference.
bool CHART2DELETE(void*&) {
  return false;
}
