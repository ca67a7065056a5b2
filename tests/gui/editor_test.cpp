// Writing: colours, pairs of parentheses, searching, and the lines of the command window.
#include <QCheckBox>
#include <QClipboard>
#include <QLineEdit>
#include <QMimeData>
#include <QSpinBox>
#include <QTextBlock>
#include <QTextLayout>

#include "engine/core/option_state.h"
#include "gui/editor/colouring.h"
#include "tests/gui/gui_test.h"

// Works on editors by typed text, keys and menu commands, and compares the text, the caret and the
// colours afterwards. colours() turns the colouring of one line into a string of letters, so that
// expected results can be written below the text they belong to. The Find and Replace windows are
// reached through tool(), and typeCommand() feeds the command window, where it first waits until
// the session takes a line.
class EditorTest : public GuiTest {
  Q_OBJECT

  // "k" keyword, "c" comment, "q" quoted, "." none: one letter a character.
  static QString colours(const Editor& editor, int line) {
    const SyntaxColours& all = syntaxColours(editor.palette());
    // Lines count from 1 as users see them, blocks from 0.
    const QTextBlock block = editor.document()->findBlockByNumber(line - 1);
    // The length of a block includes its separator, hence the - 1.
    QString shown(block.length() - 1, '.');
    // These formats lie over the text in the layout and aren't part of the document, so colours
    // that a user has chosen don't show up here.
    for (const QTextLayout::FormatRange& range : block.layout()->formats()) {
      const QColor colour = range.format.foreground().color();
      // A colour that is none of the three gives '?', which no expected string contains.
      const char letter = colour == all.keyword   ? 'k'
                          : colour == all.comment ? 'c'
                          : colour == all.quoted  ? 'q'
                                                  : '?';
      shown.replace(range.start, range.length, QString(range.length, letter));
    }
    return shown;
  }

  static QDialog* tool(const QString& title) {
    for (QDialog* each : mainWindow().tools())
      if (each->windowTitle() == title) return each;
    return nullptr;
  }

  void typeCommand(const char* text) {
    QTRY_VERIFY(session().takesLine());
    QCoreApplication::processEvents(); // the prompt comes
    QTest::keyClicks(&openCommandWindow()->editor(), text);
    QTest::keyClick(&openCommandWindow()->editor(), Qt::Key_Return);
  }

private Q_SLOTS:
  void knowsKeywords() {
    for (const char* word : {"@ABS", "title", "@Log10", "EndData", "MAX", "@max", "@SPCORRSPEARMAN", "@set"})
      QVERIFY2(isKeyword(QString(word)), word);
    // Near misses: "@LOG1" and "ENDDAT" are beginnings of keywords, "SETSX" has a letter too many,
    // and "SET" lacks its @.
    for (const char* word : {"", "@LOG1", "ENDDAT", "SETSX", "SET", "@SPCORRSPEARMANX"})
      QVERIFY2(!isKeyword(QString(word)), word);
  }

  void coloursWhatIsWritten() {
    start();
    // The comment runs on into the second line up to the semicolon, the quoted text hides both MAX
    // and the exclamation mark, and the MAX in X_MAX is part of a name. " End" finishes the model,
    // so the last line is coloured like a comment.
    type("DATA: A = 5; ! A comment (MAX)\n"
         "goes on; B = @file( 'MAX! b');\n"
         "X_MAX = 2;\n"
         " End\n"
         "MAX = 3;");
    Editor& editor = model()->editor();
    QCOMPARE(colours(editor, 5), "cccccccc"); // no part of the model
    QCOMPARE(colours(editor, 1), "kkkk.........ccccccccccccccccc");
    QCOMPARE(colours(editor, 2), "cccccccc.....kkkkk..qqqqqqqq..");
    QCOMPARE(colours(editor, 3), "..........");
    QVERIFY(!text(model()).isEmpty() && !editor.toPlainText().contains('\r'));
    editor.setSyntax(Syntax::LP); // here a comment ends with its line
    QCOMPARE(colours(editor, 2), ".............kkkkk..qqqqqqqq..");

    QTextCursor word(editor.document());
    word.movePosition(QTextCursor::EndOfWord, QTextCursor::KeepAnchor);
    QTextCharFormat red;
    red.setForeground(Qt::red);
    word.mergeCharFormat(red); // chosen by the user
    QVERIFY(!colours(editor, 1).contains('k'));

    // With this limit of 2 the text of five lines loses its colours.
    QVERIFY(session().run([](ENGINESTATE& state) { state.options.SCLRLM = 2; }));
    QCOMPARE(colours(editor, 2), QString(30, '.'));
  }

  void coloursModelsAndCommandsOfScripts() {
    start();
    type("! A; GO\n"
         "MODEL:\n"
         "! A; X;\n"
         "! A\n"
         "END\n"
         "; X; END\n"
         "! A; GO\n"
         "GO");
    Editor& editor = model()->editor();
    editor.setSyntax(Syntax::SCRIPT);
    // Outside a model a comment takes its whole line, even past a semicolon. Inside it ends at the
    // semicolon and may span lines, so the first END is part of a comment and the second one ends
    // the model. The line after it is read as a command again.
    const char* expected[] = {"ccccccc", "kkkkk.", "cccc...", "ccc", "ccc", "c....kkk", "ccccccc", ".."};
    for (int i = 0; i < 8; ++i) QCOMPARE(colours(editor, i + 1), expected[i]);
  }

  void leavesKeysOfMenusAlone() {
    start();
    QTest::keyClick(&model()->editor(), Qt::Key_J, Qt::AltModifier);
    QVERIFY(model()->editor().isEmpty());
  }

  void coloursAfterAPause() {
    start();
    QVERIFY(session().run([](ENGINESTATE& state) { state.options.SCLRDL = 1; }));
    type("MAX = X;\n! A");
    // Still without colours, as type() returns before the pause is over; the next line waits for
    // them.
    QCOMPARE(colours(model()->editor(), 1), "........");
    QTRY_COMPARE(colours(model()->editor(), 1), "kkk.....");
    QCOMPARE(colours(model()->editor(), 2), "ccc");
  }

  void findsPairsOfParentheses() {
    start();
    // The caret's place, and the place it goes to; -1: there is none.
    const struct {
      const char* text;
      int from, to;
    } cases[] = {
        {"X( (1) + 2);", 1, 10},   {"X( (1) + 2);", 11, 1},
        {"X( (1) + 2);", 3, 5},    {"X( 1", 1, -1},
        {"X = 1;", 2, -1},         {"A( ! :) ;\n1);", 1, 11},
        {"A( ')' + 1);", 1, 10},   {"! (a\n (b) ( ) c) ;", 2, 15},
        {"! ( ; ( ) ! ) ;", 6, 8}, {"! ( ; ( ) ! ) ;", 2, -1},
    };
    for (const auto& each : cases) {
      type(each.text);
      QTextCursor caret = model()->editor().textCursor();
      caret.setPosition(each.from);
      model()->editor().setTextCursor(caret);
      // A pair is marked at both ends, hence two selections or none.
      QCOMPARE(model()->editor().extraSelections().size(), each.to < 0 ? 0 : 2);
      if (each.to < 0)
        answer("TALMO Error Message", [&](QDialog& error) {
          QVERIFY(textOf(error).contains("No matching parenthesis was found."));
          error.accept();
        });
      pick("Edit|Match Parenthesis");
      QTRY_VERIFY(!QApplication::activeModalWidget());
      QCOMPARE(model()->editor().textCursor().position(), each.to < 0 ? each.from : each.to);
    }
  }

  void findsAndReplaces() {
    start();
    type("COST = 1;\nCost_A = 2;\n@COST = 3;\nX = cost;");
    Editor& editor = model()->editor();
    pick("Edit|Find");
    QDialog* find = tool("Find");
    QVERIFY(find);
    find->findChild<QLineEdit*>()->setText("cost");
    // "cost" is also found within Cost_A and @COST, whatever the case, and the fifth search starts
    // over at the top.
    for (int line : {1, 2, 3, 4, 1}) { // and again from the start
      press(*find, "Find Next");
      QCOMPARE(editor.lineOfCaret(), line);
    }
    for (auto* box : find->findChildren<QCheckBox*>()) box->setChecked(true); // whole words, and case
    press(*find, "Find Next");
    QCOMPARE(editor.lineOfCaret(), 4);
    find->close();
    pick("Edit|Find Next");
    QCOMPARE(editor.lineOfCaret(), 4);

    pick("Edit|Replace");
    QDialog* replace = tool("Replace");
    QVERIFY(replace);
    // Whole words, but in any case: COST and cost match, while Cost_A and @COST are names of their
    // own.
    for (auto* box : replace->findChildren<QCheckBox*>()) box->setChecked(box->text().contains("whole"));
    replace->findChildren<QLineEdit*>().last()->setText("(cost)");
    press(*replace, "Replace");        // the one that is selected
    QCOMPARE(editor.lineOfCaret(), 1); // the next place
    QVERIFY(editor.toPlainText().endsWith("X = (cost);"));
    press(*replace, "Replace All");
    QCOMPARE(editor.toPlainText(), "(cost) = 1;\nCost_A = 2;\n@COST = 3;\nX = ((cost));");
    QVERIFY(textOf(*replace).contains("2 places replaced."));
    // Replace All is undone in one step, and the single replacement before it stays.
    pick("Edit|Undo");
    QCOMPARE(editor.toPlainText(), "COST = 1;\nCost_A = 2;\n@COST = 3;\nX = (cost);");
    mainWindow().closeAll(model()); // all tools, too
    QVERIFY(mainWindow().tools().isEmpty());
  }

  void goesToALine() {
    start();
    type("1\n2\n3\n4");
    answer("Go To Line", [&](QDialog& dialog) {
      dialog.findChild<QSpinBox*>()->setValue(3);
      dialog.accept();
    });
    pick("Edit|Go To Line");
    QCOMPARE(model()->editor().lineOfCaret(), 3);
    answer("Go To Line", [&](QDialog& dialog) {
      auto* line = dialog.findChild<QSpinBox*>();
      // Too large for four lines, too small, and empty. Each brings a box, and the dialog has to
      // stay open for another try.
      for (const char* refused : {"999", "0", ""}) {
        line->selectAll();
        QTest::keyClick(line, Qt::Key_Delete);
        QTest::keyClicks(line, refused);
        answer("TALMO", [](QDialog& box) { box.accept(); });
        press(dialog, "OK");
        QVERIFY2(dialog.isVisible(), refused);
      }
      press(dialog, "Bottom");
    });
    pick("Edit|Go To Line");
    QCOMPARE(model()->editor().lineOfCaret(), 4);
  }

  void pastesNothingFromAnEmptyClipboard() {
    start();
    QApplication::clipboard()->setMimeData(new QMimeData);
    pick("Edit|Paste");
    QVERIFY(model()->editor().isEmpty());
  }

  // What is solved, saved and counted as lines is what stands there.
  void takesPlainLinesOnly() {
    start();
    Editor& editor = model()->editor();
    editor.setFocus();
    QTest::keyClicks(&editor, "MAX =");
    // By default Shift+Return puts a line separator into the paragraph and doesn't begin a new
    // one, so it wouldn't count as a line.
    QTest::keyClick(&editor, Qt::Key_Return, Qt::ShiftModifier);
    QApplication::clipboard()->setText(QString("\u00a0X;\u2028! of") + QChar(QChar::Null) +
                                       " today;\r\nX <= 4;");
    pick("Edit|Paste");
    // The raw text is compared because toPlainText() turns separators and no-break spaces into
    // ordinary ones and would hide the difference. The zero character is dropped, and \r\n makes
    // one line end.
    QCOMPARE(editor.document()->toRawText(), "MAX =\u2029 X;\u2029! of today;\u2029X <= 4;");
    pick("Edit|Undo");
    QCOMPARE(editor.toPlainText(), "MAX =\n");
  }

  void takesCommands() {
    start();
    typeCommand("MODEL:");
    typeCommand("H = 3;"); // no password behind HIDE
    typeCommand("END");
    typeCommand("LOOK ALL");
    QTextDocument* shown = openCommandWindow()->editor().document();
    QTRY_VERIFY(shown->toPlainText().endsWith(": LOOK ALL\n\n MODEL:\n1]H = 3;\n\n: "));
    QVERIFY(shown->toPlainText().startsWith(": MODEL:\n? H = 3;\n? END\n: LOOK"));

    // An older line is done again, at the end.
    QTRY_VERIFY(session().takesLine());
    openCommandWindow()->editor().goToLine(4);
    typeCommand("");
    QTRY_COMPARE(shown->toPlainText().count(": LOOK ALL\n\n MODEL:\n1]H = 3;\n"), 2);

    typeCommand("DBPWD s3cret");
    // The echo ends behind the command's name, so the password doesn't stay readable in the
    // window.
    QTRY_VERIFY(shown->toPlainText().endsWith("DBPWD\n: "));
  }
};

GUI_TEST(EditorTest)
#include "editor_test.moc"
