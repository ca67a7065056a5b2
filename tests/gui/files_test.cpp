// Files of documents: what they hold, what is asked before text could get lost, and what happens when they
// can't be written.
#include <QCheckBox>
#include <QFileDialog>
#include <QFontDatabase>
#include <QLineEdit>
#include <QPrinter>
#include <QTextBlock>
#include <QTextLayout>

#include <csignal>
#include <sys/resource.h>

#include "engine/core/option_state.h"
#include "gui/basics/settings.h"
#include "gui/documents/model_file.h"
#include "gui/documents/printing.h"
#include "gui/documents/rich_text.h"
#include "tests/gui/gui_test.h"

// Takes documents through their whole way to a file and back, in the current folder: text is
// inserted or written by another hand, menu commands save or open it, and both the bytes and the
// windows are compared. answerSaveAs() and answerError() prepare the replies to the boxes and are
// called before the command that opens these. Where a file changes behind the program's back, the
// tests look for the question that has to come before text is lost, and for its absence where
// nothing would be lost.
class FilesTest : public GuiTest {
  Q_OBJECT

  const QByteArray marker = QByteArray("\xec\x8b\x01\x00", 4);

  void insert(const QString& text) { model()->editor().insertPlainText(text); }
  bool isModified() { return model()->editor().document()->isModified(); }

  void answerSaveAs(const QString& file) {
    // The name is captured by value, as the handler runs after this method has returned.
    answer("File Save As ...", [this, file](QDialog& dialog) {
      auto* name = dialog.findChild<QLineEdit*>("fileNameEdit");
      // Typed keys need an active window. The proposed name is then selected so that typing
      // replaces it.
      QVERIFY(QTest::qWaitForWindowActive(&dialog));
      name->selectAll();
      QTest::keyClicks(name, file);
      picture(dialog, "save-as");
      dialog.accept();
    });
  }

  void answerError(const QString& part) {
    answer("TALMO Error Message", [this, part](QDialog& error) {
      QVERIFY2(textOf(error).contains(part), qPrintable(textOf(error)));
      error.accept();
    });
  }

private Q_SLOTS:
  void keepsFontsOfModels() {
    start();
    insert("MAX = 20*A;\n");
    QTextCursor word(model()->editor().document());
    // 6 to 10 is "20*A". After the file has been read again, place 8 lies within it and place 3 in
    // the plain MAX.
    word.setPosition(6);
    word.setPosition(10, QTextCursor::KeepAnchor);
    QTextCharFormat large;
    large.setFontPointSize(24);
    large.setForeground(QColor(Qt::red));
    word.mergeCharFormat(large);
    answerSaveAs("a.tm4");
    pick("File|Save");
    QCOMPARE(mainWindow().top()->windowTitle(), "Talmo Model - a");
    QVERIFY(!isModified());
    QVERIFY(read("a.tm4").startsWith(marker + "{\\rtf1"));
    pick("File|Close");

    openFile("a.tm4");
    QCOMPARE(text(mainWindow().top()), "MAX = 20*A;\n");
    word = QTextCursor(model()->editor().document());
    word.setPosition(8);
    QCOMPARE(word.charFormat().fontPointSize(), 24);
    QCOMPARE(word.charFormat().foreground().color(), QColor(Qt::red));
    word.setPosition(3);
    // Text without a size of its own gets none from the file, so the editor's font goes on
    // applying to it.
    QVERIFY(!word.charFormat().hasProperty(QTextFormat::FontPointSize));

    answerSaveAs("b.tmt");
    answer("Text Format Warning", [&](QDialog& warning) { press(warning, "Cancel"); });
    pick("File|Save As");
    // The name was accepted, but cancelling the warning about lost fonts must leave no file
    // behind.
    QVERIFY(!QFile::exists("b.tmt"));
    answerSaveAs("b.tmt");
    answer("Text Format Warning", [&](QDialog& warning) { press(warning, "Save"); });
    pick("File|Save As");
    QCOMPARE(read("b.tmt"), "MAX = 20*A;\n");
    QCOMPARE(mainWindow().top()->windowTitle(), "Talmo Model (Text Only) - b");
    QCOMPARE(recentFiles().size(), 2);
  }

  // Statements in the colour of the paper, in tiny letters or in ornaments would run unread.
  void showsWhatAFileHides() {
    start();
    const QByteArray ornaments = QFontDatabase::families(QFontDatabase::Symbol).value(0).toUtf8(); // "": none
    // The second statement is in a nearly white grey, and \fs2 counts half points, so it is 1
    // point high.
    write("a.tm4", marker + "{\\rtf1{\\fonttbl{\\f1 " + ornaments +
                       ";}}{\\colortbl ;\\red250\\green250\\blue250;}\\plain MAX = X;"
                       "\\plain\\f1\\fs2\\cf1  @DIVERT( 'x');\\plain}");
    const QTextBlock line = openFile("a.tm4")->editor().document()->firstBlock();
    QTRY_VERIFY(!line.layout()->formats().isEmpty());
    bool found = false;
    for (const QTextLayout::FormatRange& range : line.layout()->formats()) {
      // "MAX = X;" has 8 characters, so the hidden statement begins at 8. Of the two spaces behind
      // \cf1 one ends the control word and the other is text.
      if (range.start != 8) continue;
      found = range.format.foreground().color().lightness() < 150 && range.format.fontPointSize() >= 6 &&
              (ornaments.isEmpty() || range.format.hasProperty(QTextFormat::FontFamilies));
    }
    QVERIFY(found);
    QTextCursor word(line);
    word.setPosition(12);
    // The readable look lies over the text in the layout. The document keeps its 1 point, which is
    // what would be saved.
    QCOMPARE(word.charFormat().fontPointSize(), 1); // for the file
  }

  void printsWholeLines() {
    start();
    // A word of 40 letters without a place to break, and a line of 500 characters that has many.
    QTextDocument text(QString(40, 'A') + '\n' + QString("wide ").repeated(100));
    QPrinter printer(QPrinter::HighResolution);
    printer.setOutputFileName("a.pdf");
    // 0 stands for text without a size of its own. At 40 points the long word alone is wider than
    // the paper.
    for (int size : {0, 40}) {
      QTextCursor all(&text);
      all.select(QTextCursor::Document);
      QTextCharFormat format;
      if (size > 0) format.setFontPointSize(size);
      all.setCharFormat(format);
      QTextOption option = text.defaultTextOption();
      option.setWrapMode(QTextOption::NoWrap); // as in an editor
      text.setDefaultTextOption(option);
      const std::unique_ptr<QTextDocument> paper = textForPaper(text, printer, Syntax::NONE);
      constexpr double WIDTH = 600;
      paper->setTextWidth(WIDTH);
      QVERIFY(paper->size().width() <= WIDTH);
      // The lines are broken for the paper by layout and not by characters put into the text.
      QCOMPARE(paper->toPlainText(), text.toPlainText());
    }
  }

  void printsLongTextsWhole() {
    start();
    // At 9600 dots an inch, ten inches of paper are 96,000 units, so after some hundred pages the
    // positions run into tens of millions. With at most 100 lines a page, 30,000 lines need more
    // than 300 pages.
    constexpr int LINES = 30'000, FINE = 9600, MOST = 100; // lines a page
    QPrinter printer(QPrinter::HighResolution);
    printer.setOutputFileName("long.pdf");
    printer.setResolution(FINE);
    printText(QTextDocument(QString("A line\n").repeated(LINES)), printer, Syntax::NONE);
    // The line end in the pattern keeps "/Type /Pages", the list of pages, from being counted.
    QVERIFY(read("long.pdf").count("/Type /Page\n") > LINES / MOST);
  }

  void asksBeforeItClosesTheOnlyCopy() {
    write("a.tmt", "MAX = 1;");
    start({"a.tmt"});
    // The text in the window is unchanged, yet it is now the last copy, so closing has to ask.
    // "Yes" writes the file again.
    QFile::remove("a.tmt");
    answer("TALMO", [&](QDialog& question) {
      QVERIFY(textOf(question).contains("a.tmt is gone"));
      press(question, "Yes");
    });
    pick("File|Close");
    QCOMPARE(read("a.tmt"), QByteArray("MAX = 1;"));
    QVERIFY(mainWindow().documents().isEmpty());
  }

  void asksBeforeItReplacesWorkOfOthers() {
    start();
    insert("MAX = X;");
    answerSaveAs("dot.v2");
    pick("File|Save");
    // ".v2" isn't taken for an extension, so the usual one is added behind it.
    QVERIFY(read("dot.v2.tm4").startsWith(marker));
    write("a.tmt", "MAX = 1;");
    openFile("a.tmt");
    insert("! mine;");
    write("a.tmt", "! somebody else's;");
    // Cancel leaves the other program's text in the file, and as the conflict remains, the second
    // attempt asks again. Save then overwrites it.
    for (const char* button : {"Cancel", "Save"}) {
      answer("TALMO", [&](QDialog& question) {
        QVERIFY(textOf(question).contains("Another program has changed a.tmt"));
        picture(question, "changed");
        press(question, button);
      });
      pick("File|Save");
      QCOMPARE(read("a.tmt"), *button == 'C' ? "! somebody else's;" : "! mine;MAX = 1;");
    }
    insert("X");
    // No answer is prepared here: after its own save the program must recognise the file as the
    // one it has written.
    pick("File|Save"); // without a question
  }

  void readsAnewWhatOthersHaveWritten() {
    write("a.tmt", "MAX = 1;");
    start({"a.tmt"});
    write("a.tmt", "MAX = 22;");
    // The file is open already and has no changes of the user's, so opening it again reads the new
    // text without asking.
    openFile("a.tmt");
    QCOMPARE(text(model()), "MAX = 22;");
    write("a.tmt", "MAX = 1;\nMAX = 4444;");
    QEvent back(QEvent::WindowActivate); // from that program
    QCoreApplication::sendEvent(&mainWindow(), &back);
    QCOMPARE(text(model()), "MAX = 1;\nMAX = 4444;");
    // Reading anew is a step that can be undone, so the text from before isn't lost.
    pick("Edit|Undo");
    QCOMPARE(text(model()), "MAX = 22;");
    pick("Edit|Redo");
    write("a.tmt", "MAX = 22;");
    openFile("a.tmt");
    insert("! mine;");
    write("a.tmt", "MAX = 333;");
    // Now there are changes of the user's. "No" keeps them, and since the file still differs, the
    // next attempt asks again.
    for (const char* button : {"No", "Yes"}) {
      answer("TALMO", [&](QDialog& question) {
        QVERIFY(textOf(question).contains("Another program has changed a.tmt"));
        press(question, button);
      });
      openFile("a.tmt");
      QCOMPARE(text(model()), *button == 'N' ? "! mine;MAX = 22;" : "MAX = 333;");
    }
    QFile::remove("a.tmt");
    // The file is gone, but its window is open and is simply shown again with its text.
    openFile("a.tmt");
    QCOMPARE(text(model()), "MAX = 333;");
    QCOMPARE(mainWindow().documents().size(), 1);
  }

  void showsFilesThatTheEngineWrites() {
    write("plan.txt", "old");
    start({"plan.txt"});
    // Remembered now, because a new model comes in front of it. Its window has to follow the file
    // once the solve has written 7 to it.
    TextDocument& plan = *topText();
    newModel();
    insert("MAX = X; X <= 7; DATA: @TEXT( 'plan.txt') = X; ENDDATA");
    pick("TALMO|Solve");
    QTRY_COMPARE(text(&plan).trimmed(), "7");
  }

  void savesAScriptBeforeItIsTaken() {
    write("run.tms", "SET TERSEO 0\n");
    start({"run.tms"});
    topText()->editor().setPlainText("SET TERSEO 1\n");
    // setPlainText() leaves the document marked as unmodified, and then there would be nothing to
    // ask about.
    topText()->editor().document()->setModified(true);
    answer("Take Commands", [](QDialog& dialog) {
      dialog.findChild<QLineEdit*>()->setText("run.tms");
      dialog.accept();
    });
    answer("TALMO", [this](QDialog& question) { press(question, "Yes"); });
    pick("File|Take Commands");
    // The file said 0 and the window 1, so a 1 shows that the text was saved before the commands
    // were taken.
    QTRY_COMPARE(session().options().TERSEO, 1);
  }

  // Two windows on one file would overwrite each other's text.
  void keepsOneWindowForAFile() {
    write("one.tmt", "MAX = 1;");
    write("two.tmt", "MAX = 2;");
    start({"one.tmt", "two.tmt"});
    answer("TALMO", [](QDialog& box) {
      QVERIFY(textOf(box).contains("open in another window"));
      box.accept();
    });
    // The top window holds two.tmt and is to be saved under the name of the other. Neither the
    // file nor the window's own path may change.
    QVERIFY(!saveFile(*model(), "one.tmt"));
    QCOMPARE(read("one.tmt"), "MAX = 1;");
    QVERIFY(model()->path.endsWith("two.tmt"));
  }

  void replacesOnlyTheUnusedModelOfTheStart() {
    write("a.tmt", "MAX = 1;");
    write("b.tmt", "MAX = 2;");
    start();
    openFile("a.tmt");
    QCOMPARE(mainWindow().documents().size(), 1);
    // The window of a.tmt is now as empty as an unused model, but it belongs to a file and must
    // not give way to b.tmt.
    pick("Edit|Select All");
    pick("Edit|Cut");
    openFile("b.tmt");
    QCOMPARE(mainWindow().documents().size(), 2);
  }

  // Models with fonts are the usual ones, but a folder of text models isn't empty.
  void opensWithAFilterThatShowsFiles() {
    write("a.tmt", "MAX = X;");
    start();
    auto opensWith = [this](const QString& filter) {
      answer("Open", [filter](QDialog& dialog) {
        QCOMPARE(dynamic_cast<QFileDialog&>(dialog).selectedNameFilter(), filter);
        dialog.reject();
      });
      pick("File|Open");
    };
    // Just a.tmt is there, so the filter for fonts would show an empty list. Once b.tm4 exists,
    // the usual filter is back.
    opensWith("Talmo Text Models (*.tmt)");
    answerSaveAs("b.tm4");
    pick("File|Save As");
    opensWith("Talmo Models (*.tm4)");
    openFile("a.tmt");
    // The file opened last was a text model, and this decides although b.tm4 is still in the
    // folder. A filter that is kept explicitly goes before both.
    opensWith("Talmo Text Models (*.tmt)");
    keepFilter("All Files (*)");
    opensWith("All Files (*)");
  }

  void readsAnyText() {
    const struct {
      const char* name;
      QByteArray file;
      const char* text; // null: refused
    } cases[] = {
        {"a listing", "  12] X <= 4;\r\n 3]Y;\n]Z; 4] W;\n", " X <= 4;\nY;\n]Z; 4] W;\n"},
        {"Windows-1252", "! caf\xe9 \x80;\r", "! café €;\n"},
        {"UTF-8 with a mark", "\xef\xbb\xbf! café;", "! café;"},
        {"a zero byte", QByteArray("MAX = X;\0Y", 10), nullptr},
        {"another program's rich text",
         marker +
             "{\\rtf1\\ansi\\deff0{\\fonttbl{\\f0\\fnil\\fcharset0 Courier;}}\r\n{\\colortbl ;\\red0\\green0"
             "\\blue0;}\r\n{\\*\\generator X;}\\uc1\\pard\\cf1\\f0\\fs20 A \\{\\'e9\\u8364?\\}\\par\r\n"
             "{\\pict 0102}B\\bin3 xyzC\\par\r\n}\r\n",
         "A {é€}\nBC"},
        {"a cut file", marker + "{\\rtf1\\ansi MAX = X;\\par Y\\'4", "MAX = X;\nY\4"},
        {"a long gap", marker + "{\\rtf1 MAX\\bin99999999 = X;}", "MAX"},
        {"many groups", marker + "{\\rtf1" + QByteArray(100000, '{'), nullptr},
    };
    start();
    for (const auto& c : cases) {
      write("a.tm4", c.file);
      if (!c.text) answerError("Could not open file: a.tm4");
      // Of the rich texts that can be read, the complete one has its last brace on a line of its
      // own. The others must bring the message.
      if (c.text && c.file.startsWith(marker) && !c.file.contains("\r\n}"))
        answer("TALMO", [](QDialog& box) {
          QVERIFY(textOf(box).contains("The end of a.tm4 is missing"));
          box.accept();
        });
      TextDocument* document = openFile("a.tm4");
      QCOMPARE(document ? text(document) : "refused", c.text ? QString(c.text) : "refused");
      if (document) {
        // Fonts and colours that another program puts on the whole text don't count as chosen by
        // the user; else saving as text would warn about them.
        QVERIFY2(!hasOwnFormats(*document->editor().document()), c.name);
        pick("File|Close");
      }
    }
    QTRY_VERIFY(!QApplication::activeModalWidget());
  }

  void translatesModelsOfOtherPrograms() {
    start();
    write("a.mps", "NAME A\nROWS\n N COST\n L CAP\nCOLUMNS\n X COST -3 CAP 2\nRHS\n RHS CAP 8\nENDATA\n");
    // Without a path the translated model can't overwrite the MPS file it came from.
    QCOMPARE(openFile("a.mps")->path, ""); // saving asks for a name
    pick("TALMO|Solve");
    // 2 X <= 8 lets X be 4, and -3 * 4 is -12.
    QVERIFY(text(window("Solution Report - a")).contains("-12.00000"));
    write("b.mps", "nonsense");
    answerError("MPS");
    QVERIFY(!openFile("b.mps"));
  }

  void survivesAnyCutOfRichText() {
    QTextCharFormat format;
    format.setFontFamilies(QStringList{"Café {Sans}"});
    format.setFontUnderline(true);
    // Characters that rich text has to escape: the backslash, braces, a tab, letters outside ASCII
    // and one that takes two UTF-16 units. The name of the font has braces, too.
    QList<TextPiece> text = {{"! ü\t漢 😀 \\;\n", {}}, {"X = {1};\n\n", format}};
    QByteArray file = writeRichText(text);
    std::optional<QList<TextPiece>> again = readRichText(file);
    QCOMPARE(again->size(), 2);
    for (int i = 0; i < 2; ++i) {
      QCOMPARE(again->at(i).text, text[i].text);
      QCOMPARE(again->at(i).format, text[i].format);
    }
    // The file is cut at each byte, and once more with two surplus braces put in there. The
    // results don't matter; reading has to come to an end without a crash.
    for (qsizetype i = 0; i < file.size(); ++i) {
      readRichText(file.first(i));
      readRichText(file.first(i) + "}}" + file.sliced(i));
    }
  }

  void losesNothingWhenAFileCantBeWritten() {
    start();
    write("a.tmt", "old");
    openFile("a.tmt");
    insert(QString(3000, 'X'));

    // By default this signal ends the process when a file grows past the limit. Ignored, it lets
    // the write fail with an error that the program can report.
    signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Just the soft limit is lowered to 1000 bytes, less than the 3000 to be saved. The hard limit
    // stays, so that the old value can be set again.
    rlimit full = {1000, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    answerError("Could not save file.");
    pick("File|Save");
    // The limit holds for the whole process, so it is lifted before anything else is written.
    setrlimit(RLIMIT_FSIZE, &before);
    QCOMPARE(read("a.tmt"), "old");
    QVERIFY(isModified());
    // No half written file may be left beside the old one.
    QCOMPARE(QDir().entryList(QDir::Files), QStringList{"a.tmt"});

    model()->path = QDir::current().filePath("gone/a.tmt");
    answerError("No such file or directory");
    answer("TALMO", [&](QDialog& question) { press(question, "Yes"); });
    // The user agrees to save, but the folder doesn't exist. Ending now would lose the text, so
    // the program stays open and the session can still be used.
    pick("File|Exit"); // goes on
    QVERIFY(isModified());
    QVERIFY(mainWindow().isVisible() && session().isFree());
    QTRY_VERIFY(!QApplication::activeModalWidget());
  }

  void asksBeforeItEnds() {
    start();
    write("a.tmt", "MAX = X; X <= 4;");
    openFile("a.tmt");
    insert("! new;");
    answer("TALMO", [&](QDialog& question) {
      QVERIFY(textOf(question).contains("Save changes to " + QDir::current().filePath("a.tmt") + '?'));
      press(question, "Cancel");
    });
    QVERIFY(session().giveLine("QUIT")); // typed, or from a script
    // After Cancel the engine has to wait for commands again, as if QUIT had not been given.
    QTRY_VERIFY(session().takesLine());
    QVERIFY(isModified());
    answer("TALMO", [&](QDialog& question) { press(question, "Yes"); });
    QVERIFY(session().giveLine("QUIT"));
    QTRY_VERIFY(!mainWindow().isVisible());
    QCOMPARE(read("a.tmt"), "! new;MAX = X; X <= 4;");
  }

  void beginsAndEndsALogFile() {
    start();
    write("talmo.log", "old\n");
    answer("Log Output", [](QDialog& dialog) {
      dialog.findChildren<QCheckBox*>()[0]->setChecked(true); // append
      dialog.accept();
    });
    pick("File|Log Output");
    QVERIFY(session().giveLine("TIME"));
    QTRY_VERIFY(read("talmo.log").contains("time"));
    QVERIFY(read("talmo.log").startsWith("old\n"));
    pick("File|Log Output"); // without a question
    QVERIFY(!mainWindow().state(Command::LogOutput).checked);

    answer("Log Output", [](QDialog& dialog) {
      // accept() leads to the question about the existing file. "No" leaves the dialog open, so it
      // has to be closed by reject().
      dialog.accept(); // asks about the old text
      dialog.reject();
    });
    // The question has the same title as the dialog, so its answer is registered second.
    answer("Log Output", [&](QDialog& question) { press(question, "No"); });
    pick("File|Log Output");
    QVERIFY(read("talmo.log").startsWith("old\n"));
  }

  void endsWhileModelTextIsExpected() {
    start();
    QVERIFY(session().giveLine("MODEL:"));
    QTRY_VERIFY(session().takesLine());
    // The engine waits for the lines of the model: it takes a line but isn't free. Exit must work
    // in this state, too.
    QVERIFY(!session().isFree());
    pick("File|Exit");
    QTRY_VERIFY(!mainWindow().isVisible());
  }

  void asksOnlyWhenTextWouldBeLost() {
    start();
    type("MAX = X; X <= 4;");
    pick("TALMO|Solve");
    window("Solution Report - TALMO1");
    auto* report = qobject_cast<TextDocument*>(mainWindow().top());
    report->editor().insertPlainText("My note.");
    // A report that was never saved can be closed without a question, even with a note in it. Once
    // it has a file, further changes are asked about.
    QVERIFY(report->mayClose());
    answerSaveAs("r"); // the extension is added
    pick("File|Save");
    QCOMPARE(report->windowTitle(), "Talmo Report - r");
    report->editor().insertPlainText("Another.");
    answer("TALMO", [&](QDialog& question) { press(question, "Cancel"); });
    QVERIFY(!report->mayClose());
    QCOMPARE(openFile("r.tmr"), report); // is open already
  }
};

GUI_TEST(FilesTest)
#include "files_test.moc"
