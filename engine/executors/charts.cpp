/*
 * Turns the arguments of a chart statement into a CHARTORDER and then has the host draw it.
 * BUILDCHART finds the opcode's row in FORMS, a BUILDER walks the arguments with the single cursor
 * next_, and SHOWCHART passes the finished order on. The form decides how many titles come first,
 * how many attributes follow each legend and whether more series may follow. A wrong argument is
 * thrown as WRONGARGUMENT from any depth and becomes a status in BUILDCHART, so the host hears
 * nothing of an order that could not be read to its end.
 */
#include "engine/executors/charts.h"

#include <algorithm>
#include <cmath>

#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/executors/chart_order.h"
#include "engine/executors/model_queries.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/set_members.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"

namespace {

// Where the labels of a series come from. EACHNODE also loosens the check in readSeries: of its
// four attributes the first two share a set and the last two share a set, but the two sets may
// differ.
enum LABELS { NOLABELS, EACHVALUE, EACHNODE, EACHARC };

struct CHARTFORM {
  int opcode;
  const char* word;
  int titles;     // texts before the first legend
  int attributes; // behind each legend; 0: one or three
  bool repeats;   // more legends may follow
  LABELS labels;
};
// A form with four titles must have attributes 0: readTitles has default axis names for two axes
// only, and looks them up only when attributes is above 0.
constexpr CHARTFORM FORMS[] = {
    {OP_CHARTBAR, "BAR", 3, 1, true, EACHVALUE},         {OP_CHARTBUBBLE, "BUBBLE", 3, 3, true, NOLABELS},
    {OP_CHARTCONTOUR, "CONTOUR", 3, 0, false, NOLABELS}, {OP_CHARTCURVE, "CURVE", 3, 2, true, NOLABELS},
    {OP_CHARTHIST, "HISTO", 3, 1, false, NOLABELS},      {OP_CHARTLINE, "LINE", 3, 1, true, EACHVALUE},
    {OP_CHARTNETARC, "NETARC", 3, 4, true, EACHARC},     {OP_CHARTNETNODE, "NETNODE", 3, 4, true, EACHNODE},
    {OP_CHARTPIE, "PIE", 1, 1, false, EACHVALUE},        {OP_CHARTRADAR, "RADAR", 1, 1, true, EACHVALUE},
    {OP_CHARTSCATTER, "SCATTER", 3, 2, true, NOLABELS},  {OP_CHARTSURFACE, "SURFACE", 4, 0, false, NOLABELS},
};

const CHARTFORM* findForm(int opcode) {
  auto form = std::find_if(std::begin(FORMS), std::end(FORMS),
                           [&](const CHARTFORM& f) { return f.opcode == opcode; });
  return form == std::end(FORMS) ? nullptr : form;
}

struct WRONGARGUMENT {};

class BUILDER {
public:
  BUILDER(ENGINESTATE& state, const CHARTFORM& form, const std::vector<CHARTARGUMENT>& arguments)
      : state_(state), form_(form), arguments_(arguments) {
    order_.word = form.word;
  }

  // Good for one call, since the order is moved out at the end. The first argument decides the
  // layout: if it is an attribute, the statement has no titles, legends or bin count at all, and
  // the arguments are attributes throughout.
  CHARTORDER run() {
    if (arguments_.empty()) throw WRONGARGUMENT{};
    const bool texts = arguments_[0].tag != TAG_ATTR;
    if (texts)
      readTitles();
    else
      order_.title = "";
    // Runs at least once, so a statement with titles but no series fails in take. A last series
    // that is cut short fails there, too.
    do {
      readSeries(texts);
    } while (form_.repeats && next_ < arguments_.size());
    if (next_ < arguments_.size()) throw WRONGARGUMENT{};
    return std::move(order_);
  }

private:
  const CHARTARGUMENT& take() {
    if (next_ >= arguments_.size()) throw WRONGARGUMENT{};
    return arguments_[next_++];
  }

  // An omitted text differs from an empty one: an omitted title makes SHOWCHART skip the title
  // call, and an omitted legend is replaced by the attribute names.
  std::optional<std::string> takeText() {
    const CHARTARGUMENT& argument = take();
    if (argument.tag == TAG_OMITTED) return {};
    if (argument.tag != TAG_TEXT) throw WRONGARGUMENT{};
    return argument.text;
  }

  void readTitles() {
    order_.title = takeText();
    std::string* places[] = {&order_.xtitle, &order_.ytitle, &order_.ztitle};
    const char* defaults[] = {"X", "Y"};
    // With three titles this reads the texts for x and y; with one it reads none and the axis
    // titles stay empty. What was omitted is remembered, because nameAxes can fill it in only when
    // the attributes are known.
    for (int i = 0; i < form_.titles - 1; ++i) {
      const std::optional<std::string> text = takeText();
      omitted_[i] = !text;
      *places[i] = text ? *text : form_.attributes > 0 ? defaults[i] : "";
    }
  }

  int setOf(int attribute) const { return ints(state_, state_.sets.ATTRSET)[attribute]; }

  int takeAttribute() {
    const CHARTARGUMENT& argument = take();
    if (argument.tag != TAG_ATTR) throw WRONGARGUMENT{};
    return argument.number;
  }

  // Takes the arguments in the order of the statement: legend, bin count of a histogram,
  // attributes. A form with attributes 0 takes all that is left and then checks the number.
  void readSeries(bool texts) {
    std::optional<std::string> legend;
    if (texts) legend = takeText();
    if (form_.opcode == OP_CHARTHIST) readBins(texts);
    std::vector<int> attributes;
    if (form_.attributes > 0)
      for (int i = 0; i < form_.attributes; ++i) attributes.push_back(takeAttribute());
    else
      while (next_ < arguments_.size()) attributes.push_back(takeAttribute());
    if (form_.attributes == 0 && attributes.size() != 1 && attributes.size() != 3) throw WRONGARGUMENT{};

    // The attributes of a legend lie over the same set; those of arcs may lie over another than the nodes'.
    for (std::size_t i = 1; i < attributes.size(); ++i)
      if (setOf(attributes[i]) != setOf(attributes[i - 1]) && !(form_.labels == EACHNODE && i == 2))
        throw WRONGARGUMENT{};

    std::string names;
    // Each attribute becomes one object. Attributes with 3 and 2 values give five values in a row,
    // with the object numbers 1 1 1 2 2.
    for (int attribute : attributes) {
      const std::vector<double> values = ATTRIBUTEVALUES(state_, attribute);
      order_.values.reserve(order_.values.size() + values.size());
      objects_ = order_.add(values);
      if (!names.empty()) names += ",";
      names += GETNAME(state_, state_.sets.ATTRNAMES, attribute);
    }
    // Counts objects, not values: two legends of a curve, with two attributes each, give 0, 2, 4.
    order_.boundaries.push_back(order_.boundaries.back() + int(attributes.size()));
    order_.legends.push_back(legend ? *legend : names);
    if (form_.attributes == 0 && attributes.size() == 3) nameAxes(attributes);
    addLabels(setOf(attributes[0]));
  }

  // NUMBIN holds when the count is omitted or the statement has no texts. A given count is clamped
  // before the conversion, as a double beyond the range of int must not be converted; 7.9 gives 7.
  void readBins(bool texts) {
    order_.bins = state_.options.NUMBIN;
    if (!texts) return;
    const CHARTARGUMENT& bins = take();
    if (bins.tag != TAG_OMITTED && bins.tag != TAG_NUMBER && bins.tag != TAG_VAR) throw WRONGARGUMENT{};
    if (bins.tag != TAG_OMITTED) order_.bins = int(std::clamp<double>(bins.value, 0, HUGECOUNT));
  }

  void nameAxes(const std::vector<int>& attributes) {
    std::string* places[] = {&order_.xtitle, &order_.ytitle, &order_.ztitle};
    for (int i = 0; i < 3; ++i)
      if (omitted_[i] && (i < 2 || form_.titles == 4))
        *places[i] = GETNAME(state_, state_.sets.ATTRNAMES, attributes[i]);
  }

  // Runs once for each series, so two series over a set of three members leave six labels.
  void addLabels(int set) {
    if (form_.labels == NOLABELS) return;
    const std::vector<std::string> names =
        form_.labels == EACHARC ? GETNODELABELS(state_, set) : MEMBERNAMES(state_, set);
    order_.labels.insert(order_.labels.end(), names.begin(), names.end());
  }

  ENGINESTATE& state_;
  const CHARTFORM& form_;
  const std::vector<CHARTARGUMENT>& arguments_;
  CHARTORDER order_;
  std::size_t next_ = 0;
  int objects_ = 0;
  bool omitted_[3] = {};
};

} // namespace

// The chain stops at the first call that the host refuses. Bins below 0 and empty labels mean that
// the chart has none, and their calls are left out without counting as a refusal.
bool SHOWCHART(const CHARTORDER& order) {
  void* chart = nullptr;
  if (!CHART2CREATE(chart)) return false;
  const bool shown = (!order.title || CHART2TITLE(chart, *order.title)) &&
                     CHART2XAXISTITLE(chart, order.xtitle) && CHART2YAXISTITLE(chart, order.ytitle) &&
                     CHART2ZAXISTITLE(chart, order.ztitle) && CHART2TYPE(chart, order.word) &&
                     (order.bins < 0 || CHART2HISTOBINS(chart, order.bins)) &&
                     CHART2LOADDATA(chart, order.values) &&
                     CHART2LOADOBJECTDATA(chart, order.boundaries.back(), order.objects) &&
                     CHART2LOADGROUPDATA(chart, order.boundaries) && CHART2LEGENDS(chart, order.legends) &&
                     (order.labels.empty() || CHART2LABELS(chart, order.labels)) && CHART2SHOW(chart);
  if (!shown) CHART2DELETE(chart);
  return shown;
}

bool ISCHART(int opcode) {
  return findForm(opcode) || ISPLOT(opcode);
}

FAILURE BUILDCHART(ENGINESTATE& state, int opcode, const std::vector<CHARTARGUMENT>& arguments) {
  const CHARTFORM* form = findForm(opcode);
  if (!form) return MSG_CHARTARGUMENT;
  try {
    return SHOWCHART(BUILDER(state, *form, arguments).run()) ? 0 : int{MSG_CHARTFAILED};
  } catch (const WRONGARGUMENT&) {
    return MSG_CHARTARGUMENT;
  } catch (const std::bad_alloc&) {
    // The message is raised here, so the caller gets MSG_REPORTED and must not raise another.
    ERRMSH(state, MSG_NOMEMORY);
    return MSG_REPORTED;
  }
}
