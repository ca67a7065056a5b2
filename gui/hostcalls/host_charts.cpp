// Host functions for charts. The engine fills a record first, and only a whole one comes into a window: the
// windows go on painting while it works.
#include <QFileInfo>

#include <cstdint>
#include <map>

#include "engine/hostcalls/hostcalls.h"
#include "gui/basics/desk.h"
#include "gui/charts/chart_window.h"
#include "gui/charts/solution_chart.h"
#include "gui/documents/text_document.h"
#include "gui/runs/model_run.h"
#include "gui/session/session.h"

namespace {

// Records by their numbers, which the engine holds in place of addresses.
template <class RECORD>
class Table {
public:
  // Numbers begin at 1 and are not used again. So a null pointer finds nothing, and the number of
  // a dropped record can't lead to a later one.
  void* add(RECORD record) {
    records_[++last_] = std::move(record);
    return reinterpret_cast<void*>(last_);
  }
  // The pointer holds until this record is dropped; adding others to the map doesn't move it.
  RECORD* find(void* number) {
    auto found = records_.find(reinterpret_cast<std::uintptr_t>(number));
    return found == records_.end() ? nullptr : &found->second;
  }
  // Clears the variable it is given as well. A number that isn't in the table does no harm, so
  // dropping twice is allowed.
  void drop(void*& number) {
    records_.erase(reinterpret_cast<std::uintptr_t>(number));
    number = nullptr;
  }

private:
  std::map<std::uintptr_t, RECORD> records_;
  std::uintptr_t last_ = 0;
};

// Each table counts for itself, so the same number can stand for a record in both. The CHART2
// functions look only in the first, the CHART functions only in the second.
Table<ChartData> charts;
Table<SolutionRequest> requests;

// The file of the model that draws; "" when a command or a script has given it.
QString currentFile() {
  QString file;
  // The model belongs to the windows, so its path is read on their thread. A model not yet saved
  // gives its name instead.
  Session::onWindows([&] {
    if (const TextDocument* model = runningModel())
      file = model->path.isEmpty() ? model->modelName : model->path;
  });
  return file;
}

bool show(ChartData data) {
  bool shown = false;
  Session::onWindows([&] {
    // Remembered before the new window comes up, so that it can be put back in front when
    // worksElsewhere() says so.
    Document* front = desk().top();
    auto* window = new ChartWindow(std::move(data));
    window->source = runningModel();
    shown = desk().show(window) != nullptr;
    if (worksElsewhere(front, runningModel())) desk().bringToFront(front);
  });
  return shown;
}

template <class CHANGE>
bool change(void* chart, CHANGE&& change) {
  // An unknown number gives false and the change isn't called, so the functions below need no
  // check of their own.
  ChartData* data = charts.find(chart);
  if (data) change(*data);
  return data != nullptr;
}

bool setMode(int mode, std::string_view names, int& modeField, QString& namesField) {
  // A mode outside 0 to 3 leaves both fields as they were. NONE also empties the names, so none
  // from an earlier call remain.
  if (mode < 0 || mode > 3) return false;
  modeField = mode;
  namesField = mode == SolutionRequest::NONE ? QString() : QString::fromUtf8(names.data(), names.size());
  return true;
}

} // namespace

bool CHART2CREATE(void*& chart) {
  ChartData data;
  // Only the last suffix goes: "plan.v2.txt" gives "plan.v2". Without a file both stay empty until
  // CHART2TITLE sets the title.
  data.source = data.title = QFileInfo(currentFile()).completeBaseName().toStdString();
  chart = charts.add(std::move(data));
  return true;
}
bool CHART2TYPE(void* chart, std::string_view type) {
  const int number = chartTypeOf(std::string(type));
  // An unknown type is refused before the cast, and the chart keeps the type it had.
  return number >= 0 && change(chart, [&](ChartData& data) { data.type = static_cast<ChartType>(number); });
}
bool CHART2TITLE(void* chart, std::string_view text) {
  return change(chart, [&](ChartData& data) { data.title = text; });
}
bool CHART2XAXISTITLE(void* chart, std::string_view text) {
  return change(chart, [&](ChartData& data) { data.xtitle = text; });
}
bool CHART2YAXISTITLE(void* chart, std::string_view text) {
  return change(chart, [&](ChartData& data) { data.ytitle = text; });
}
bool CHART2ZAXISTITLE(void* chart, std::string_view text) {
  return change(chart, [&](ChartData& data) { data.ztitle = text; });
}
bool CHART2LEGENDS(void* chart, const std::vector<std::string>& texts) {
  return change(chart, [&](ChartData& data) { data.legends = texts; });
}
bool CHART2LABELS(void* chart, const std::vector<std::string>& texts) {
  return change(chart, [&](ChartData& data) { setlabels(data, texts, true); });
}
bool CHART2LOADDATA(void* chart, const std::vector<double>& values) {
  return change(chart, [&](ChartData& data) { loadValues(data, values); });
}
bool CHART2LOADOBJECTDATA(void* chart, int, const std::vector<int>& seriesofvalue) {
  // Not done through change(), which would lose the verdict of setObjects(): false here can mean
  // an unknown chart or numbers that were refused.
  ChartData* data = charts.find(chart);
  return data && setObjects(*data, seriesofvalue);
}
bool CHART2LOADGROUPDATA(void* chart, const std::vector<int>& boundaries) {
  ChartData* data = charts.find(chart);
  return data && setSeries(*data, boundaries);
}
bool CHART2HISTOBINS(void* chart, int bins) {
  // A negative count becomes 0, as in CHARTHISTOBINS.
  return change(chart, [&](ChartData& data) { data.bins = std::max(bins, 0); });
}
bool CHART2SHOW(void* chart) {
  ChartData* data = charts.find(chart);
  if (!data || !show(std::move(*data))) return false;
  // The window has the data now, so the record goes. Only this function's copy of the number is
  // cleared; the caller's stays but finds nothing, and CHART2DELETE may still be called with it.
  charts.drop(chart);
  return true;
}
bool CHART2DELETE(void*& chart) {
  charts.drop(chart);
  return true;
}

bool CHARTCREATE(ENGINESTATE&, void*& chart) {
  // Unlike the CHART2 functions, these gather no values. They fill a request, and the values are
  // collected from the engine's state only in CHARTDISPLAY.
  SolutionRequest request;
  request.output = SolutionRequest::CHART;
  request.names = "*";
  chart = requests.add(std::move(request));
  return true;
}
bool CHARTTEMPLATESTRING(void* chart, std::string_view names) {
  SolutionRequest* request = requests.find(chart);
  if (request) request->names = QString::fromUtf8(names.data(), names.size());
  return request != nullptr;
}
bool CHARTTYPE(void* chart, std::string_view type) {
  SolutionRequest* request = requests.find(chart);
  const int number = chartTypeOf(std::string(type));
  // Both must hold before anything is written, so an unknown type leaves the request as it was.
  if (request && number >= 0) request->chart = number;
  return request && number >= 0;
}
bool CHARTHEADER(void* chart, std::string_view text) {
  SolutionRequest* request = requests.find(chart);
  if (request) request->header = QString::fromUtf8(text.data(), text.size());
  return request != nullptr;
}
bool CHARTLEGEND(void* chart, int mode, std::string_view names) {
  SolutionRequest* request = requests.find(chart);
  return request && setMode(mode, names, request->legendMode, request->legendNames);
}
bool CHARTAXISLABELS(void* chart, int mode, std::string_view names) {
  SolutionRequest* request = requests.find(chart);
  return request && setMode(mode, names, request->axisMode, request->axisNames);
}
bool CHARTHISTOBINS(void* chart, int bins) {
  SolutionRequest* request = requests.find(chart);
  if (request) request->bins = std::max(bins, 0);
  return request != nullptr;
}
bool CHARTDISPLAY(void* chart) {
  SolutionRequest* request = requests.find(chart);
  if (!request) return false;
  ENGINESTATE& state = session().state();
  bool shown = true;
  // One request can give several charts. show() stands before `&& shown`, so one that fails
  // doesn't keep the rest from being shown, though the result is then false. With no charts at all
  // it is true. The request stays in the table until CHARTDELETE and can be displayed again.
  for (ChartData& data : collect(state, *request, {}, currentFile())) shown = show(std::move(data)) && shown;
  return shown;
}
bool CHARTDELETE(void*& chart) {
  requests.drop(chart);
  return true;
}
