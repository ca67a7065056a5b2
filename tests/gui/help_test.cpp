// The manual behind Help buttons, F1 and Explain.
#include <QLineEdit>
#include <QListWidget>
#include <QMainWindow>
#include <QTextBlock>
#include <QTextBrowser>

#include "gui/basics/help.h"
#include "gui/basics/manual.h"
#include "gui/basics/manual_search.h"
#include "tests/gui/gui_test.h"

// Works with two manuals: a small one written here, whose sections and traps are known exactly,
// and the real one in docs/manual, which must keep answering what people ask.
class HelpTest : public GuiTest {
  Q_OBJECT

  void writeManual() {
    // Relative to the test's own folder, which is the current one.
    QDir().mkdir("manual");
    write("manual/README.md",
          "# TALMO\n\nBegin with [sets](language.md#what-is-a-set).\n\n## Messages\n\nSee there.\n");
    // Holds the awkward cases: emphasis and code in headings, a "#" line inside a code block,
    // functions named only in a table, and an escaped "|" in a cell.
    write("manual/language.md",
          "# The language\n\nWords.\n\n## What is a *set*?\n\n```\n# no "
          "heading\n```\n\nMembers and attributes.\n\n"
          "## `@SUM( set: expression)`\n\nAdds over a set.\n\n"
          "## Angles\n\n| function | result |\n|---|---|\n| `@SIN( X)`, `@COS( X)` | Sine. |\n"
          "| `@FOR( S \\| X: Y)` | Loop. |\n");
    // Sections 1 to 99, long enough that reaching number 73 takes scrolling.
    QByteArray messages = "# Messages by number\n\n";
    for (int number = 1; number < 100; ++number)
      messages += "## " + QByteArray::number(number) + ". Message\n\nWhat to do about it.\n\n";
    write("manual/messages.md", messages);
    // Names that begin with "manual:" now lead to this folder.
    QDir::setSearchPaths("manual", {"manual"});
  }

  // Looks through hidden windows too, so null means that the window is gone or was never opened,
  // not just out of sight.
  QMainWindow* helpWindow() {
    for (QWidget* widget : QApplication::topLevelWidgets())
      if (widget->windowTitle() == "TALMO Manual") return qobject_cast<QMainWindow*>(widget);
    return nullptr;
  }

private Q_SLOTS:
  void findsTopics() {
    writeManual();
    QList<ManualSection> manual = readManual("manual");
    auto heading = [&](const QString& topic) {
      int place = findTopic(manual, topic);
      return place < 0 ? "none" : manual[place].heading;
    };
    // README.md is read first, though language.md precedes it in the alphabet.
    QCOMPARE(manual[0].heading, "TALMO");
    QCOMPARE(heading("73"), "73. Message");
    // The beginning of a heading is enough here, while @COS in the next line stands in no heading
    // and is found through the table under Angles.
    QCOMPARE(heading("@SUM"), "@SUM( set: expression)");
    QCOMPARE(heading("@COS"), "Angles");
    // Case matters: the same words in capitals lead to Messages in the next line.
    QCOMPARE(heading("talmo error message"), "none");
    QCOMPARE(heading("TALMO Error Message"), "Messages");
    // This line stands in a code block and must not start a section.
    QCOMPARE(heading("no heading"), "none");
    // The same anchor as in the link of README.md: small letters, hyphens for spaces, no question
    // mark.
    QCOMPARE(anchorOf("What is a set?"), "what-is-a-set");
    const ManualSearch search(manual);
    // One word is in the heading and the other in the text below it, and the section still comes
    // first.
    QCOMPARE(manual[search.find("set members")[0]].heading, "What is a set?");
    QCOMPARE(search.find("attributes").size(), 1);
  }

  // One of the first three sections that a search finds explains the matter.
  void findsWhatPeopleType() {
    const QList<ManualSection> manual = readManual(QFINDTESTDATA("../../docs/manual"));
    // Sections 0 and 1 belong to README.md, so 2 is the first of the page after it.
    QCOMPARE(manual[2].page, "first-steps.md"); // behind both sections of README.md
    QCOMPARE(manual.last().page, "messages.md");
    const struct {
      const char *words, *heading;
    } searches[] = {{"integer", "Kinds of variables: whole numbers (integer), binary, free"},
                    {"absolute", "Goals and curves"},
                    {"shadow price", "Reading the report"},
                    {"csv", "Text files (CSV)"},
                    {"unbounded", "Unbounded"},
                    {"How do I avoid subtours?", "Round trips: the travelling salesman"},
                    {"quantity discounts", "Amounts and costs"},
                    {"my model is infeasible, what now?", "Infeasible: no feasible solution"},
                    {"write results back to excel", "Workbooks: spreadsheets such as Excel"},
                    {"excel", "Workbooks: spreadsheets such as Excel"},
                    {"accept some gap", "Too slow"},
                    {"what if", "Submodels"},
                    {"solution differs from excel solver", "Another program finds a different solution"},
                    {"truck capacity 24 tons", "Amounts and costs"}, // no message 24
                    {"forall", "Words of other languages"},
                    {"unbonded", "Unbounded"},
                    {"lorries", "Amounts and costs"},
                    {"can i use 4 processors", "General Solver"}, // 4 stands everywhere
                    {"solvr takes forever", "Too slow"},
                    {"string concatenation", "Writing results"},
                    {"minimise the maximum", "Goals and curves"},
                    {"wrong number of indices", "26. Wrong number of indices"},
                    {"error code 63", "63. The model is ill defined"},
                    {"63", "63. The model is ill defined"}};
    const ManualSearch search(manual);
    for (const auto& [words, heading] : searches) {
      QStringList found;
      // `mid` also copes with fewer than three results.
      for (int section : search.find(words).mid(0, 3)) found << manual[section].heading;
      // The parentheses make a `QString` first; two plain C strings can't be added. A failure then
      // lists what was found instead.
      QVERIFY2(found.contains(heading), qPrintable(words + (": " + found.join("; "))));
    }
  }

  // A heading that gets another name takes its paragraph along.
  void findsTheSectionsOfAllQuestions() {
    const QString folder = QFINDTESTDATA("../../docs/manual");
    QSet<QString> links;
    for (const ManualSection& section : readManual(folder))
      links << section.page + '#' + anchorOf(section.heading);
    QFile file(folder + "/questions.txt");
    QVERIFY(file.open(QFile::ReadOnly));
    // Blank lines part the paragraphs, and the first one is skipped because it holds no link.
    for (const QString& paragraph : QString::fromUtf8(file.readAll()).split("\n\n").mid(1)) {
      // The link is all before the first ": ", as in "language.md#what-is-a-set: ...". A paragraph
      // without it is taken whole and fails the check.
      const QString link = paragraph.section(": ", 0, 0);
      QVERIFY2(links.contains(link), qPrintable(link));
    }
  }

  void explainsTheMessagesOfTheWindows() {
    const QList<ManualSection> manual = readManual(QFINDTESTDATA("../../docs/manual"));
    for (int code : {ERROR_NOPARENTHESIS, ERROR_BUSY, ERROR_LOGWRITING, ERROR_LOGOPENING, ERROR_OPENING,
                     ERROR_NOMEMORY, ERROR_GRAPHICS, ERROR_SAVING}) {
      const int place = findTopic(manual, QString::number(code));
      // `place` is checked first because a missing topic gives a negative index. The heading shows
      // that the code leads to a section for a group of messages, not to a numbered one of its
      // own.
      QVERIFY2(place >= 0 && manual[place].heading.startsWith("Messages of"),
               qPrintable(QString::number(code)));
    }
  }

  void opensAtTheTopic() {
    start();
    // Queued for the first `showHelp`, which finds no manual in "nowhere". If the dialog didn't
    // come, `cleanup` would report the answer left over.
    answer("TALMO", [](QDialog& box) { box.accept(); }); // not installed
    QDir::setSearchPaths("manual", {"nowhere"});
    showHelp("73");
    // Also points the search path to the new manual, so the second call opens the window.
    writeManual();
    showHelp("73");
    QMainWindow* help = helpWindow();
    auto* page = help->findChild<QTextBrowser*>();
    // The paragraph at the top left of the visible part. It tells whether the page has scrolled to
    // the topic, which the text of the whole page wouldn't.
    auto firstLine = [&] { return page->cursorForPosition({5, 5}).block().text(); };
    QTRY_COMPARE(firstLine(), "73. Message");

    auto* search = help->findChild<QLineEdit*>();
    QTest::keyClicks(search, "xyzzy");
    QTest::keyClick(search, Qt::Key_Return);
    // A search without results says so in the list and leaves the page where it was.
    QCOMPARE(help->findChild<QListWidget*>()->item(0)->text(), "Nothing found");
    QCOMPARE(firstLine(), "73. Message");
    search->clear();
    QTest::keyClicks(search, "attributes");
    QTest::keyClick(search, Qt::Key_Return);
    // Return opens the first section found, here on another page than the messages.
    QTRY_VERIFY(page->toPlainText().contains("Members and attributes."));
    // The backslash before "|" belongs to the table's notation and must not be shown.
    QVERIFY(page->toPlainText().contains("@FOR( S | X: Y)"));
    picture(*help, "help");
    // Going back must restore the place within the page, not only the page.
    page->backward();
    QTRY_COMPARE(firstLine(), "73. Message");
    search->clear();
    // With the search cleared, the list shows the contents again and marks the section being read.
    QCOMPARE(help->findChild<QListWidget*>()->currentItem()->text().trimmed(), "73. Message");
    QTest::keyClick(help, Qt::Key_Escape);
    // The window must be gone before F1 is tried, or the check in the dialog below would find this
    // old one.
    QTRY_VERIFY(!helpWindow());
    type("MAX = X;");
    answer("Go To Line", [&](QDialog& dialog) {
      // Key presses reach the dialog reliably only once it is active.
      QVERIFY(QTest::qWaitForWindowActive(&dialog));
      QTest::keyClick(&dialog, Qt::Key_F1);
      QVERIFY(helpWindow());
      // Closes the dialog, so that `pick` below can return.
      dialog.reject();
    });
    pick("Edit|Go To Line");
  }
};

GUI_TEST(HelpTest)
#include "help_test.moc"
