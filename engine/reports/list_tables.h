// Tables of sets, attributes, rows and scalar variables: for a grid in a window, or as text.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/datalinks/list_rows.h"

enum LISTREPORT {
  REPORT_SETTABLE = 0, // members crossed, an attribute after another; text only
  REPORT_SET = 1,
  REPORT_SETATTRIBUTES,
  REPORT_ATTRIBUTE, // values; the next one also bounds, reduced costs, types
  REPORT_ATTRIBUTEALL,
  REPORT_ROW,
  REPORT_ROWALL,
  REPORT_SCALAR,
  REPORT_SCALARALL,
  REPORT_ALLSETS = 10, // text only, as the next one
  REPORT_ALLSETATTRIBUTES,
  REPORT_ROWS = 14,
  REPORT_ROWSALL,
  REPORT_SCALARS,
  REPORT_SCALARSALL,
  REPORT_ATTRIBUTETABLE // text only
};

// `label` names the object as the model's outline does: "LINK( A, B)" is set LINK, "3" the third row. False:
// the error is printed.
[[nodiscard]] bool BUILDLISTTABLE(ENGINESTATE& state, int report, std::string_view label, LISTTABLE& table,
                                  std::vector<std::string>& headings);
void SETLISTREPORT(ENGINESTATE& state, int report, std::string_view label); // any, as text
