// The options sheet: a control for each row of its table.
#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>

#include "engine/core/option_state.h"
#include "engine/session/option_table.h"
#include "gui/options/option_field.h"
#include "gui/options/option_sheet.h"
#include "tests/gui/gui_test.h"

// Works the controls of the options sheet from within answer() and compares them with the engine's
// own values, read through session(). Values are put into the engine before the sheet opens, since
// it takes them over at that moment. Controls are found by object name, which is the option's
// name. What is typed reaches the engine when OK finds every entry valid; otherwise a box comes up
// and the sheet stays.
class OptionTest : public GuiTest {
  Q_OBJECT

  static QLineEdit* entry(QDialog& sheet, const char* option) {
    // The option has to be one that is shown as an OptionEntry, because what is found is used at
    // once. Those with a list of choices are looked up as QComboBox.
    return sheet.findChild<OptionEntry*>(option)->findChild<QLineEdit*>();
  }

private Q_SLOTS:
  void showsEveryOption() {
    start();
    QVERIFY(session().ask([](ENGINESTATE& state) { // every value but the default
      // The table's rows count from 1 up to and including NOPTIONS.
      for (int i = 1; i <= NOPTIONS; ++i) {
        const OPTION& option = OPTIONTABLE[i];
        // Takes the lower bound, or one more if that is the default: default 0 with bound 0 gives
        // 1, default 5 with bound 0 gives 0. A control that showed its default would thus be
        // noticed.
        if (option.field.whole && option.kind == OPTION_INTEGER)
          state.options.*option.field.whole =
              int(option.initial == option.lower ? option.lower + 1 : option.lower);
      }
    }));
    answer("Talmo Options", [this](QDialog& dialog) {
      auto& sheet = static_cast<OptionSheet&>(dialog);
      const OptionValues values(session().options());
      std::size_t count = 0;
      for (OptionPage* page : sheet.pages()) {
        // No page may differ from the engine before anybody has touched it.
        QVERIFY2(!page->differs(values), qPrintable(page->name));
        sheet.findChild<QListWidget*>()->setCurrentRow(int(count++));
        QCOMPARE(doubledKeys(sheet), QStringList());
        picture(sheet, "options-" + page->name);
      }
      // Default changes only the controls. After Cancel the engine must still have the TERSEO that
      // was set above.
      press(sheet, "Default");
      press(sheet, "Cancel");
      QVERIFY(session().options().TERSEO != 0);
    });
    pick("TALMO|Options");
  }

  void leavesAloneWhatNobodyTouched() {
    start();
    QVERIFY(session().ask([](ENGINESTATE& state) {
      // These values have more digits than a field need show, and 1e8 / 3 has no finite decimal
      // form. If OK read every field back, they would return rounded.
      state.options.HURDLE = 1234567;
      state.options.IHURDLE = 1;
      state.options.IPTOLA = 0.12345678;
      state.options.SPBIGM = 1e8 / 3;
    }));
    answer("Talmo Options", [this](QDialog& sheet) {
      QCOMPARE(entry(sheet, "LNBIGM")->text(), QString("100000"));
      press(sheet, "OK");
    });
    pick("TALMO|Options");
    const OPTIONSTATE after = session().options();
    QCOMPARE(after.HURDLE, 1234567.0);
    QVERIFY(after.IPTOLA == 0.12345678 && after.SPBIGM == 1e8 / 3);
  }

  void refusesWhatAnOptionDoesNotTake() {
    start();
    answer("Talmo Options", [this](QDialog& sheet) {
      const struct {
        const char *option, *text;
      } cases[] = {{"LINLEN", "None"}, {"FLFTOL", "None"}, {"GLBVBD", "none"},
                   {"PRECIS", "0"},    {"SPSMSZ", "0"},    {"NTHRDS", ""}};
      // Each bad text is put back before the next, so that a refusal can only come from the entry
      // in question. The last OK then finds all in order and closes the sheet, without which the
      // pick wouldn't return.
      for (const auto& c : cases) {
        const QString before = entry(sheet, c.option)->text();
        entry(sheet, c.option)->setText(c.text);
        answer("TALMO", [](QDialog& box) { box.accept(); });
        press(sheet, "OK");
        QVERIFY2(sheet.isVisible(), c.option);
        entry(sheet, c.option)->setText(before);
      }
      press(sheet, "OK");
    });
    pick("TALMO|Options");
  }

  void readsWordsAndNumbers() {
    start();
    answer("Talmo Options", [this](QDialog& sheet) {
      const struct {
        const char *option, *text;
        // Words stand for numbers: "maximum" gives 0 for NTHRDS and "none" 0 for ITRLIM, even with
        // a blank before it, while "no" gives 1e-32 for ABSINT.
        double value;
      } cases[] = {{"NTHRDS", "maximum", 0},
                   {"ITRLIM", " none", 0},
                   {"TIMLIM", "90", 90},
                   {"CUTOFF", "1e-6", 1e-6},
                   {"ABSINT", "no", 1e-32}};
      for (const auto& c : cases) {
        auto* field = sheet.findChild<OptionEntry*>(c.option);
        field->findChild<QLineEdit*>()->setText(c.text);
        bool isNone, isBad;
        QCOMPARE(field->value(isNone, isBad), c.value);
        QVERIFY2(field->isValid(), c.option);
      }
      auto* blocks = sheet.findChild<OptionEntry*>("BNPBLK");
      auto* heuristic = sheet.findChild<QComboBox*>("BNPHEU");
      // Stepping goes through the words first and then on to numbers: two steps from "Row Names"
      // lead to "Specified", a third to 2. BNPHEU can be used only once there is a number.
      entry(sheet, "BNPBLK")->setText("Row Names");
      blocks->stepBy(2);
      QCOMPARE(entry(sheet, "BNPBLK")->text(), QString("Specified"));
      QVERIFY(!heuristic->isEnabled());
      blocks->stepBy(1);
      QCOMPARE(entry(sheet, "BNPBLK")->text(), QString("2"));
      QVERIFY(heuristic->isEnabled());
      entry(sheet, "HURDLE")->setText("100");

      answer("TALMO", [](QDialog& box) { box.accept(); }); // an invalid value
      entry(sheet, "SPBIGM")->setText("many");
      press(sheet, "OK");
      QVERIFY(sheet.isVisible());
      // One invalid entry holds all of them back: the 90 typed for TIMLIM hasn't reached the
      // engine.
      QCOMPARE(session().options().TIMLIM, 0);
      entry(sheet, "SPBIGM")->setText("1e6");
      press(sheet, "OK");
      QVERIFY(!sheet.isVisible());
    });
    pick("TALMO|Options");
    QVERIFY(session().ask([](ENGINESTATE& state) {
      QCOMPARE(state.options.TIMLIM, 90);
      QCOMPARE(state.options.HURDLE, 100.0);
      // Entering a HURDLE also sets the flag that goes with it.
      QCOMPARE(state.options.IHURDLE, 1);
    }));
  }

  void savesAndTellsOfTheMemoryLimit() {
    start();
    answer("Talmo Options", [this](QDialog& sheet) {
      entry(sheet, "MXMEMB")->setText("64");
      // OK brings up two boxes in turn, a question that Yes answers and then a message, so the
      // answers are registered in that order.
      answer("TALMO", [this](QDialog& box) { press(box, "Yes"); });
      answer("TALMO", [](QDialog& box) { box.accept(); });
      press(sheet, "OK");
    });
    pick("TALMO|Options");
    QVERIFY(session().ask([this](ENGINESTATE& state) {
      QVERIFY(read(QString::fromStdString(state.io.CFGPATH)).contains("MXMEMB=  64"));
      // The file is removed so that a later start doesn't take over the limit.
      QFile::remove(QString::fromStdString(state.io.CFGPATH));
    }));
  }
};

GUI_TEST(OptionTest)
#include "option_test.moc"
