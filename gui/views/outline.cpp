/*
 * Fills a tree beside a model's text with what the engine knows of the model, and turns the
 * selected entry into a report or grid. OutlineModel keeps the entries as the flat list the engine
 * gives and derives the tree from their levels. OutlineView marks itself due when it gets the
 * focus and refreshes once the engine is free: it takes the outline from the engine if that still
 * holds one, else has the model generated, and shows the messages when that yields no entries.
 * Reports refresh first, then read the current entry. The view can be closed while the engine
 * works, so isOpen() is asked after each such refresh.
 */
#include "gui/views/outline.h"

#include <QApplication>
#include <QContextMenuEvent>
#include <QFontDatabase>
#include <QHeaderView>
#include <QMenu>
#include <QPainter>
#include <QSplitter>

#include <map>
#include <sstream>

#include "engine/compiler/model_stages.h"
#include "engine/core/kept.h"
#include "engine/core/option_state.h"
#include "engine/reports/list_tables.h"
#include "engine/reports/object_view.h"
#include "engine/reports/solution_report.h"
#include "engine/solver/SOLVER.h"
#include "engine/solver/result_summary.h"
#include "gui/basics/desk.h"
#include "gui/editor/editor.h"
#include "gui/runs/model_run.h"
#include "gui/session/output.h"
#include "gui/session/session.h"
#include "gui/views/grid.h"

namespace {

// One line of the menu: code and grid go to report() as they stand, so the same code can appear
// twice, once as a grid and once as text. The & in the text marks the key that picks the line.
struct ReportItem {
  const char* text;
  int code;
  bool grid;
};
// What the menu of an entry offers besides opening and closing branches.
const std::map<int, std::vector<ReportItem>> REPORTS = {
    {VIEW_SET,
     {{"&Grid", REPORT_SET, true},
      {"Grid with &Attributes", REPORT_SETATTRIBUTES, true},
      {"List &Table", REPORT_SETTABLE, false},
      {"&List", REPORT_SET, false},
      {"List &with Attributes", REPORT_SETATTRIBUTES, false}}},
    {VIEW_ATTRIBUTE,
     {{"Grid &Primal", REPORT_ATTRIBUTE, true},
      {"&Grid All", REPORT_ATTRIBUTEALL, true},
      {"List &Table", REPORT_ATTRIBUTETABLE, false},
      {"L&ist Primal", REPORT_ATTRIBUTE, false},
      {"&List All", REPORT_ATTRIBUTEALL, false}}},
    {VIEW_ROW,
     {{"Grid &Slack", REPORT_ROW, true},
      {"&Grid All", REPORT_ROWALL, true},
      {"L&ist Slack", REPORT_ROW, false},
      {"&List All", REPORT_ROWALL, false}}},
    {VIEW_SCALAR,
     {{"Grid &Primal", REPORT_SCALAR, true},
      {"&Grid All", REPORT_SCALARALL, true},
      {"L&ist Primal", REPORT_SCALAR, false},
      {"&List All", REPORT_SCALARALL, false}}},
    {VIEW_SETS,
     {{"&Table", REPORT_SETTABLE, false},
      {"&List", REPORT_ALLSETS, false},
      {"List &with Attributes", REPORT_ALLSETATTRIBUTES, false}}},
    {VIEW_ROWS,
     {{"Grid &Slack", REPORT_ROWS, true},
      {"&Grid All", REPORT_ROWSALL, true},
      {"L&ist Slack", REPORT_ROWS, false},
      {"&List All", REPORT_ROWSALL, false}}},
    {VIEW_SCALARS,
     {{"Grid &Primal", REPORT_SCALARS, true},
      {"&Grid All", REPORT_SCALARSALL, true},
      {"L&ist Primal", REPORT_SCALARS, false},
      {"&List All", REPORT_SCALARSALL, false}}},
};

// Of the model that the engine has read. A run may have left it out.
std::vector<OBJVIEWENTRY> outlineOf(ENGINESTATE& state) {
  // Built at most once for a model: the entries stay in the state, and the caller gets a copy that
  // it can use after the engine has gone on.
  if (state.output.OBJVWENTRIES.empty()) BUILDOUTLINE(state);
  return state.output.OBJVWENTRIES;
}

// REPORTS has no such key, so the menu of these lines offers no reports; report() and the icons
// test for it themselves.
constexpr int MESSAGELINE = -1; // the kind of entries that tell why there are no others

// A small letter on a coloured ground.
QIcon iconOf(int kind, const QPalette& palette) {
  // Drawn once for each kind and ground. Darkness belongs to the key, so after a change of palette
  // the other set is drawn and the first one stays.
  static std::map<std::pair<int, bool>, QIcon> icons;
  const bool dark = palette.window().color().lightness() < 128;
  // An unknown key puts an empty icon into the map; the reference to it is filled by the
  // assignment in the return.
  QIcon& icon = icons[{kind, dark}];
  if (!icon.isNull()) return icon;
  struct Look {
    const char* letter;
    QRgb colour;
  };
  static const std::map<int, Look> LOOKS = {
      {VIEW_MODEL, {"M", 0x5A6068}},       {VIEW_SETS, {"S", 0x0060B8}},    {VIEW_SET, {"S", 0x0060B8}},
      {VIEW_ATTRIBUTE, {"A", 0x128A5E}},   {VIEW_ROWS, {"R", 0xD1600A}},    {VIEW_ROW, {"R", 0xD1600A}},
      {VIEW_UNNAMEDROWS, {"R", 0xA07050}}, {VIEW_SCALARS, {"V", 0x9A5FA0}}, {VIEW_SCALAR, {"V", 0x9A5FA0}}};
  constexpr int SIZE = 14, SCALE = 3;
  // 42 by 42 real pixels that count as 14 by 14, so that the letter stays sharp on dense screens.
  // All that is drawn below is measured in the 14.
  QPixmap picture(SIZE * SCALE, SIZE * SCALE);
  picture.setDevicePixelRatio(SCALE);
  picture.fill(Qt::transparent);
  QPainter painter(&picture);
  painter.setRenderHint(QPainter::Antialiasing);
  // A kind without a look of its own gets a plain grey square.
  const Look look = LOOKS.contains(kind) ? LOOKS.at(kind) : Look{"", 0x808080};
  painter.setPen(Qt::NoPen);
  painter.setBrush(dark ? QColor(look.colour).lighter(130) : QColor(look.colour));
  painter.drawRoundedRect(QRectF(0.5, 0.5, SIZE - 1, SIZE - 1), 3, 3);
  QFont font("sans-serif");
  font.setPixelSize(10);
  font.setBold(true);
  painter.setFont(font);
  painter.setPen(Qt::white);
  painter.drawText(QRectF(0, 0, SIZE, SIZE), Qt::AlignCenter, look.letter);
  // The painter has to let go of the picture before the icon takes a copy of it.
  painter.end();
  return icon = QIcon(picture);
}

} // namespace

// Replaces the entries and works out parents_, rows_ and children_ in one pass, which needs every
// entry to come after its parent. Levels 0, 1, 2, 1 give the parents -1, 0, 1, 0 and the rows 0,
// 0, 0, 1.
void OutlineModel::setEntries(std::vector<OBJVIEWENTRY> entries) {
  const bool same = std::equal(entries.begin(), entries.end(), entries_.begin(), entries_.end(),
                               [](const OBJVIEWENTRY& a, const OBJVIEWENTRY& b) {
                                 return a.kind == b.kind && a.level == b.level && a.name == b.name;
                               });
  if (same) return; // what the user has opened and selected stays
  beginResetModel();
  entries_ = std::move(entries);
  const int count = int(entries_.size());
  parents_.assign(count, -1);
  rows_.assign(count, 0);
  // One list more than there are entries: the one at count belongs to the root, which has no
  // entry.
  children_.assign(count + 1, {});
  std::vector<int> last; // the latest entry of each level
  for (int i = 0; i < count; ++i) {
    // A level that skips some is cut to one below the latest entry, so 0, 2 is taken as 0, 1 and
    // last[level - 1] always exists for a level above 0.
    const int level = std::min<int>(entries_[i].level, int(last.size()));
    parents_[i] = level > 0 ? last[level - 1] : -1;
    std::vector<int>& siblings = children_[parents_[i] < 0 ? count : parents_[i]];
    rows_[i] = int(siblings.size());
    siblings.push_back(i);
    // Forgets the deeper levels of the branch that ends here, so that later entries can't be hung
    // under it.
    last.resize(level);
    last.push_back(i);
  }
  endResetModel();
}

const OBJVIEWENTRY* OutlineModel::entry(const QModelIndex& index) const {
  return index.isValid() ? &entries_[place(index)] : nullptr;
}

QModelIndex OutlineModel::index(int row, int column, const QModelIndex& parent) const {
  if (row < 0 || row >= rowCount(parent) || column != 0) return {};
  const int at = place(parent);
  // The index carries the place in entries_, not the row; parent() and data() find their entry by
  // it without a search.
  return createIndex(row, 0, static_cast<quintptr>(children_[at < 0 ? entries_.size() : at][row]));
}

QModelIndex OutlineModel::parent(const QModelIndex& index) const {
  const int parent = index.isValid() ? parents_[place(index)] : -1;
  // Views compare indexes, so the parent's has to be the same that index() makes for it: its row
  // among its own siblings and its place as the id.
  return parent < 0 ? QModelIndex() : createIndex(rows_[parent], 0, static_cast<quintptr>(parent));
}

int OutlineModel::rowCount(const QModelIndex& parent) const {
  // Before the first setEntries there isn't even a list for the root.
  if (children_.empty()) return 0;
  const int at = place(parent);
  return int(children_[at < 0 ? entries_.size() : at].size());
}

QVariant OutlineModel::data(const QModelIndex& index, int role) const {
  const OBJVIEWENTRY& entry = entries_[place(index)];
  if (role == Qt::DisplayRole || role == Qt::ToolTipRole) return QString::fromStdString(entry.name);
  if (role == Qt::DecorationRole && entry.kind != MESSAGELINE) return iconOf(entry.kind, desk().palette());
  if (role == Qt::FontRole && entry.kind == MESSAGELINE)
    return QFontDatabase::systemFont(QFontDatabase::FixedFont); // it marks a place in a line
  return {};
}

// Begins with a single entry for the model, so that there is something to select until the first
// refresh brings the rest.
OutlineView::OutlineView(TextDocument& model) : model_(model), entries_(new OutlineModel) {
  // setModel doesn't take ownership; as a child the model goes with the view.
  entries_->setParent(this);
  entries_->setEntries({{VIEW_MODEL, 0, "MODEL:"}});
  setModel(entries_);
  setHeaderHidden(true);
  header()->setStretchLastSection(false); // what is longer can be scrolled to
  header()->setSectionResizeMode(QHeaderView::ResizeToContents);
  setUniformRowHeights(true);
  setAccessibleName("Outline of the model");
  connect(&model, &TextDocument::outlined, this, &OutlineView::fill);
  // Queued, so that the outline starts its own work only after whoever sent the signal has
  // returned.
  connect(&session(), &Session::freeChanged, this, &OutlineView::engineChanged, Qt::QueuedConnection);
}

// Later, as whoever has given it the focus doesn't expect to wait for the engine.
void OutlineView::focusInEvent(QFocusEvent* event) {
  QTreeView::focusInEvent(event);
  const bool isBack = event->reason() == Qt::ActiveWindowFocusReason && session().interrupted;
  // The focus that comes back from a closed menu is no visit, nor is the return to the window
  // after an interruption. While a refresh is at work, another would only repeat it.
  if (event->reason() == Qt::PopupFocusReason || isBack || refreshing_) return;
  isDue_ = true;
  QMetaObject::invokeMethod(this, &OutlineView::refreshIfDue, Qt::QueuedConnection);
}

// Who has interrupted the engine doesn't want it to begin anew by itself, only when he comes to the outline.
void OutlineView::engineChanged() {
  if (session().interrupted) isDue_ = false;
  refreshIfDue();
}

// While the engine works for somebody else, or a question stands that belongs to its work, the outline waits.
void OutlineView::refreshIfDue() {
  // isDue_ stays set when the outline has to wait, and the next change of the engine tries again.
  if (!isDue_ || !isVisible() || !session().isFree() || QApplication::activeModalWidget()) return;
  // Cleared before the work, so that a signal that arrives during it doesn't ask for a second
  // refresh.
  isDue_ = false;
  refresh();
}

// Keys that write belong to the text: whoever has opened the outline goes on writing there.
void OutlineView::keyPressEvent(QKeyEvent* event) {
  // Shift isn't among them, as capitals are writing too. Arrows and the like have no text and move
  // in the tree.
  const bool isCommand = event->modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
  if (event->text().isEmpty() || isCommand || event->key() == Qt::Key_Escape)
    return QTreeView::keyPressEvent(event);
  model_.editor().setFocus();
  QCoreApplication::sendEvent(&model_.editor(), event);
}

// The outline; else the lines that tell why the model can't be generated. None: the engine is busy.
std::vector<OBJVIEWENTRY> OutlineView::readEntries() {
  constexpr int SHORT = 64; // characters: there isn't much room beside the model
  std::vector<OBJVIEWENTRY> entries;
  std::string messages;
  const QTextCursor caret = model_.editor().textCursor();
  const bool done = runOn(model_, [&](ENGINESTATE& state) {
    // For this run only: the options belong to the engine's state, which the user's own runs
    // share.
    const KEPT terse(state.options.TERSEO, 2), status(state.options.STAWIN, 0),
        boxes(state.options.ERRDLG, 0), width(state.options.LINLEN, SHORT);
    output().beginCapture();
    // Only generates, without solving and without questions, as nobody has asked for this run.
    const bool generated = SOLVER(state, {.mode = RUN_GENERATEONLY, .asks = false});
    messages = output().endCapture();
    if (generated) entries = outlineOf(state);
  });
  // Three cases end here: the engine was busy, the outline is there, or there is nothing to tell.
  // Only the second returns entries.
  if (!done || !entries.empty() || messages.empty()) return entries;
  model_.editor().setTextCursor(caret); // messages go to their line, but somebody may write elsewhere
  entries.push_back({VIEW_MODEL, 0, "MODEL:"});
  std::istringstream text(messages);
  for (std::string line; std::getline(text, line);)
    if (line.find_first_not_of(' ') != line.npos) entries.push_back({MESSAGELINE, 1, line});
  return entries;
}

// Brings the tree up to date with the least work: nothing if it still stands, else the outline
// that the engine holds, else a generation. An empty result leaves the old tree as it is.
void OutlineView::refresh() {
  if (refreshing_ || model_.editor().document()->isEmpty() || !session().beFree()) return;
  // The engine may have had another model meanwhile.
  bool stands = false;
  std::vector<OBJVIEWENTRY> entries;
  // Taken before the engine works. If somebody edits the text meanwhile, the next refresh finds it
  // different from shown_ and reads again.
  const std::string text = model_.editor().toPlainText().toStdString();
  // Holds off further refreshes until this one returns, also those that events during the work
  // would begin.
  const KEPT atWork(refreshing_, true);
  const bool known = askOn(model_, [&](ENGINESTATE& state) {
    // The same text isn't enough: if the engine no longer holds a read model, reports on the
    // entries would have nothing to draw on.
    stands = shown_ == text && ISREADMODEL(state);
    if (!stands && HOLDSSOLUTION(state)) entries = outlineOf(state);
  });
  if (!known || stands) return;
  if (entries.empty()) entries = readEntries();
  if (!entries.empty()) fill(std::move(entries), text);
}

void OutlineView::fill(std::vector<OBJVIEWENTRY> entries, std::string text) {
  shown_ = std::move(text);
  entries_->setEntries(std::move(entries));
  // New entries reset the tree, which closes its branches; the model's own is opened again.
  expand(entries_->index(0, 0));
  if (!currentIndex().isValid()) setCurrentIndex(entries_->index(0, 0)); // for the keyboard
}

void OutlineView::report(int code, bool grid) {
  refresh(); // commands may have run since it got the focus
  if (!isOpen()) return;
  const OBJVIEWENTRY* entry = entries_->entry(currentIndex());
  if (!entry || entry->kind == MESSAGELINE) return;
  // A copy, as the entry lies in the model's list and would be gone if that were filled anew while
  // the engine works.
  const std::string label = entry->name;
  const bool allSets = entry->kind == VIEW_SETS;
  QString scenario; // whose values a stochastic model shows
  LISTTABLE table;
  std::vector<std::string> headings;
  std::string text;
  bool built = false;
  const bool done = runOn(model_, [&](ENGINESTATE& state) {
    output().beginReport();
    KEPT width(state.options.LINLEN, state.io.LINEWIDTH);
    // A grid fills table and headings, and built tells whether it succeeded; a list is written as
    // text, which endCapture hands over.
    if (grid)
      built = BUILDLISTTABLE(state, code, label, table, headings);
    else
      SETLISTREPORT(state, code, code == REPORT_SETTABLE && allSets ? "" : label);
    text = output().endCapture();
    if (state.solution.SOLVALID && state.stoch.SCENARIOLOADED > 0)
      scenario = QString("scenario %1 of %2").arg(state.stoch.SCENARIOLOADED).arg(state.stoch.NSCENARIOS);
  });
  if (!done) return;
  QString title = QString::fromStdString(label);
  if (title.endsWith(':')) title.chop(1);
  if (!scenario.isEmpty()) {
    title += ", " + scenario;
    // Only before a text that exists, so that the heading alone doesn't make a report.
    if (!text.empty()) text.insert(0, "\n  Values of " + scenario.toStdString() + "\n");
  }
  if (built) {
    auto* window = new GridWindow(model_.modelName, title, std::move(table), std::move(headings));
    window->source = &model_;
    desk().show(window);
  }
  showReport(WINDOW_REPORT, model_.modelName, text, &model_);
}

void OutlineView::showSolution() {
  refresh();
  if (!isOpen()) return;
  reportOn(model_, WINDOW_SOLUTION, [](ENGINESTATE& state) {
    RESULTSUMMARY(state); // says why there is none
    if (state.solution.SOLVALID) OUTSOL(state, true, "", "", OFSOLUTION);
  });
}

void OutlineView::contextMenuEvent(QContextMenuEvent* event) {
  const QModelIndex index = indexAt(event->pos());
  // report() works on the current entry, so the one under the mouse has to become it first.
  if (index.isValid()) setCurrentIndex(index);
  // Beside the entries the menu is that of the model.
  const int kind = index.isValid() ? entries_->entry(index)->kind : VIEW_MODEL;
  QMenu menu;
  if (auto found = REPORTS.find(kind); found != REPORTS.end()) {
    for (const ReportItem& item : found->second)
      menu.addAction(item.text, this, [this, item] { report(item.code, item.grid); });
    if (kind == VIEW_ATTRIBUTE || kind == VIEW_ROW) menu.addAction("Grap&h")->setEnabled(false);
    menu.addSeparator();
  }
  menu.addAction("&Expand All", this, &QTreeView::expandAll);
  menu.addAction("&Collapse All", this, &QTreeView::collapseAll);
  if (kind == VIEW_MODEL) {
    menu.addSeparator();
    menu.addAction("&Solve", this, [this] { runModel(model_, RUN_SOLVE); });
    menu.addAction("S&tatistics", this, [this] { runModel(model_, RUN_STATISTICS); });
    menu.addAction("S&olution", this, &OutlineView::showSolution);
  }
  menu.addSeparator();
  menu.addAction("Close &Browser", this, [this] { toggleOutline(model_); });
  menu.exec(event->globalPos());
}

void toggleOutline(TextDocument& model) {
  if (model.panes().count() > 1) {
    QWidget* outline = model.panes().widget(1);
    // Takes it out of the splitter at once: count() falls, and isOpen() is false for a refresh or
    // report that is still under way.
    outline->setParent(nullptr);
    outline->deleteLater(); // it may be at work
    model.editor().setFocus();
  } else {
    (void)session().beFree(); // else the outline comes once the engine is free
    auto* outline = new OutlineView(model);
    model.panes().addWidget(outline);
    model.panes().setSizes({3 * model.width() / 5, 2 * model.width() / 5});
    // The focus is what makes the first refresh due, so it comes after the outline has its place.
    outline->setFocus();
  }
  desk().updateCommands();
}
