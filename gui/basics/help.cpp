/*
 * Shows the manual in a single window, with a list of sections beside the page. Picking a row,
 * asking for a topic or pressing First Page ends in `open`, which sets the address of the page.
 * The browser then reports the new source, upon which `Page::arrange` dresses the page and scrolls
 * to the heading, and `mark` selects the fitting row. The way back from `mark` to `open` is cut by
 * blocking the signals of the list. Sections are passed around as indexes into `manual_`, which
 * stays unchanged while the window lives.
 */
#include "gui/basics/help.h"

#include <QAbstractButton>
#include <QAbstractTextDocumentLayout>
#include <QApplication>
#include <QFileInfo>
#include <QLineEdit>
#include <QListWidget>
#include <QMainWindow>
#include <QMessageBox>
#include <QPointer>
#include <QScreen>
#include <QScrollBar>
#include <QShortcut>
#include <QSplitter>
#include <QTextBlock>
#include <QTextBrowser>
#include <QTextTable>
#include <QToolBar>

#include <algorithm>

#include "gui/basics/desk.h"
#include "gui/basics/manual.h"
#include "gui/basics/manual_search.h"
#include "gui/basics/placing.h"

namespace {

// The first folder that the search path "manual" names.
QString folder() {
  return QFileInfo("manual:README.md").absolutePath();
}

// Headings are large throughout, also where they hold code, examples stand out from the text and from what
// they print, and tables have thin lines. Code in tables has its bars as they are typed.
void dress(QTextDocument& page, const QPalette& palette) {
  const double gap = QFontMetricsF(page.defaultFont()).height() / 2;
  QTextCursor all(&page);
  // Joins all changes into one, so that the page isn't laid out anew after each.
  all.beginEditBlock();
  QString language;
  for (QTextBlock block = page.begin(); block.isValid(); block = block.next()) {
    QTextCursor line(block);
    line.movePosition(QTextCursor::EndOfBlock, QTextCursor::KeepAnchor);
    QTextBlockFormat format = block.blockFormat();
    // Each line of an example is a block of its own. Only one whose language differs from that of
    // the block before gets a gap above, so the lines of an example stay together; text between
    // two examples resets the language.
    const QString before = std::exchange(language, format.stringProperty(QTextFormat::BlockCodeLanguage));
    if (int level = format.headingLevel()) {
      QTextCharFormat heading;
      // Levels 1, 2 and 3 become 3, 2 and 1 steps larger, deeper ones stay at the size of the
      // text.
      heading.setProperty(QTextFormat::FontSizeAdjustment, std::max(0, 4 - level));
      heading.setFontWeight(QFont::Bold);
      line.mergeCharFormat(heading);
      format.setTopMargin(2 * gap);
      format.setBottomMargin(gap);
    } else if (format.hasProperty(QTextFormat::BlockCodeFence)) {
      format.setBackground(palette.alternateBase());
      if (language != before) format.setTopMargin(gap);
    }
    line.setBlockFormat(format);
  }
  // The search leaves the backslash and the bar selected, so inserting replaces both.
  for (QTextCursor bar = page.find("\\|"); !bar.isNull(); bar = page.find("\\|", bar)) bar.insertText("|");
  for (QTextFrame* frame : page.rootFrame()->childFrames())
    if (auto* table = qobject_cast<QTextTable*>(frame)) {
      QTextTableFormat format = table->format();
      format.setBorderCollapse(true);
      format.setBorderStyle(QTextFrameFormat::BorderStyle_Solid);
      format.setBorder(1);
      format.setBorderBrush(palette.mid());
      format.setCellPadding(gap / 2);
      format.setTopMargin(gap);
      format.setBottomMargin(gap);
      table->setFormat(format);
    }
  all.endEditBlock();
}

// Shows a page at the heading that stands behind the "#" of its address.
class Page : public QTextBrowser {
public:
  Page() { connect(this, &QTextBrowser::sourceChanged, this, &Page::arrange); } // Back loads a page anew, too

private:
  void arrange(const QUrl& address) {
    // Fonts and margins change the height of the page, so they must be set before the place of the
    // heading is measured.
    dress(*document(), palette());
    document()->setDocumentMargin(fontMetrics().height());
    for (QTextBlock block = document()->begin(); block.isValid(); block = block.next())
      if (block.blockFormat().headingLevel() > 0 && anchorOf(block.text()) == address.fragment()) {
        QRectF place = document()->documentLayout()->blockBoundingRect(block);
        verticalScrollBar()->setValue(int(place.top()));
        return;
      }
  }
};

class HelpWindow : public QMainWindow {
public:
  HelpWindow()
      : manual_(readManual(folder())), answers_(manual_), search_(new QLineEdit), contents_(new QListWidget),
        page_(new Page) {
    setAttribute(Qt::WA_DeleteOnClose);
    setWindowTitle("TALMO Manual");
    const QSize wanted(fontMetrics().averageCharWidth() * 130, fontMetrics().height() * 40);
    resize(wanted.boundedTo(screen()->availableSize() * 9 / 10));

    auto* bar = addToolBar("Manual");
    bar->setMovable(false);
    QAction* back = bar->addAction("&Back", page_, &QTextBrowser::backward);
    back->setShortcut(QKeySequence::Back);
    back->setEnabled(false);
    connect(page_, &QTextBrowser::backwardAvailable, back, &QAction::setEnabled);
    connect(page_, &QTextBrowser::sourceChanged, this, &HelpWindow::mark);
    bar->addAction("&First Page", this, [this] { open(0); });
    search_->setPlaceholderText("Search");
    search_->setClearButtonEnabled(true);
    bar->addWidget(search_);
    auto* find = new QAction(this);
    find->setShortcut(QKeySequence::Find);
    connect(find, &QAction::triggered, search_, qOverload<>(&QWidget::setFocus));
    addAction(find);

    contents_->setAccessibleName("Contents");
    contents_->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff); // long names end with dots
    page_->setOpenExternalLinks(true);
    auto* panes = new QSplitter;
    panes->addWidget(contents_);
    panes->addWidget(page_);
    panes->setStretchFactor(1, 1);
    setCentralWidget(panes);
    connect(search_, &QLineEdit::textChanged, this, &HelpWindow::list);
    // Selecting the row is enough, as the change of the current item opens its section.
    connect(search_, &QLineEdit::returnPressed, this, [this] { contents_->setCurrentRow(0); });
    connect(contents_, &QListWidget::currentItemChanged, this, [this](const QListWidgetItem* item) {
      // The row "Nothing found" has no flags and leads nowhere.
      if (item && item->flags()) open(item->data(Qt::UserRole).toInt());
    });
    list();
    // As wide as the longest entry, but at most a third of the window: 400 of 1200 pixels.
    const int names =
        std::min(contents_->sizeHintForColumn(0) + 2 * fontMetrics().height(), // and a scroll bar
                 width() / 3);
    panes->setSizes({names, width() - names});
  }

  // A negative index, for a topic that isn't found, becomes the first section.
  void openTopic(const QString& topic) { open(std::max(0, findTopic(manual_, topic))); }

protected:
  void keyPressEvent(QKeyEvent* event) override {
    if (event->matches(QKeySequence::Cancel)) close();
  }

private:
  void open(int section) {
    QUrl address = QUrl::fromLocalFile(folder() + '/' + manual_[section].page);
    address.setFragment(anchorOf(manual_[section].heading));
    page_->setSource(address, QTextDocument::MarkdownResource);
  }

  // The entry of the section that is shown, or of the one in which it stands.
  void mark(const QUrl& address) {
    auto isShown = [&](const ManualSection& section) {
      return section.page == address.fileName() && anchorOf(section.heading) == address.fragment();
    };
    const auto place = std::find_if(manual_.begin(), manual_.end(), isShown) - manual_.begin();
    int nearest = -1;
    QListWidgetItem* shown = nullptr;
    // Takes the last listed section of this page that doesn't come after the shown one. If section
    // 5 is shown but only 4 and 7 are listed, 4 is marked. Comparing with `nearest` makes the
    // order of the rows irrelevant, and with no fitting row the selection is cleared.
    for (int row = 0; row < contents_->count(); ++row) {
      QListWidgetItem* item = contents_->item(row);
      const int section = item->data(Qt::UserRole).toInt();
      if (!item->flags() || section > place || section <= nearest ||
          manual_[section].page != address.fileName())
        continue;
      nearest = section;
      shown = item;
    }
    // Otherwise the selection would call `open`, and the page would jump from a subsection to the
    // listed section above it.
    const QSignalBlocker quiet(contents_);
    contents_->setCurrentItem(shown);
  }

  // The pages with their main headings, or what the search has found.
  void list() {
    // Clearing and filling the list may change its current item, which would open a page at each
    // letter typed.
    const QSignalBlocker quiet(contents_);
    contents_->clear();
    auto add = [&](int section, const QString& text) {
      auto* item = new QListWidgetItem(text, contents_);
      item->setData(Qt::UserRole, section);
    };
    if (search_->text().trimmed().isEmpty()) {
      for (int i = 0; i < manual_.size(); ++i)
        if (manual_[i].level <= 2) add(i, QString(4 * (manual_[i].level - 1), ' ') + manual_[i].heading);
    } else {
      for (int i : answers_.find(search_->text())) add(i, manual_[i].heading);
      if (contents_->count() == 0) (new QListWidgetItem("Nothing found", contents_))->setFlags({});
    }
    mark(page_->source());
  }

  // Must stand before `answers_`, which is constructed from it: members are initialised in this
  // order.
  QList<ManualSection> manual_;
  ManualSearch answers_;
  QLineEdit* search_;
  QListWidget* contents_;
  Page* page_;
};

} // namespace

void showHelp(const QString& topic) {
  // Closing deletes the window and sets this pointer to null, so the next call builds a new one.
  static QPointer<HelpWindow> window;
  if (!window) {
    // Asked before the window is built, as `open` takes a section from the list without checking
    // that there is one.
    if (readManual(folder()).isEmpty()) {
      auto* box = new QMessageBox(QMessageBox::Information, "TALMO", "The manual is not installed.",
                                  QMessageBox::Ok, &desk());
      box->setAttribute(Qt::WA_DeleteOnClose);
      return box->open();
    }
    window = new HelpWindow;
    // The window has no parent that would delete it, so it goes when the desk does. If it is
    // closed earlier, the connection ends with it.
    QObject::connect(&desk(), &QObject::destroyed, window, [help = window.data()] { delete help; });
  }
  window->show(); // first, as only a page of known width can be scrolled to a heading
  if (QWidget* asking = QApplication::activeModalWidget()) { // which wants to be read beside it
    uncover(*window, asking->frameGeometry());
    // Reads the frame of the manual only now, after the call before may have moved it.
    uncover(*asking, window->frameGeometry());
  }
  window->openTopic(topic);
  window->raise();
  window->activateWindow();
}

void pressWithF1(QAbstractButton* button) {
  // Works wherever the focus is in the button's window, and is deleted with the button.
  new QShortcut(QKeySequence::HelpContents, button, button, &QAbstractButton::click);
}
