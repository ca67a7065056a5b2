// Charts that models ask for, from the text of a CALC section to the window.
#include <QClipboard>

#include "gui/charts/chart_window.h"
#include "tests/gui/gui_test.h"

class ChartTest : public GuiTest {
  Q_OBJECT

  ChartWindow* solveAndFind() {
    pick("TALMO|Solve");
    for (Document* document : mainWindow().documents())
      if (auto* chart = qobject_cast<ChartWindow*>(document)) return chart;
    return nullptr;
  }

private Q_SLOTS:
  void drawsValuesOfAttributes() {
    start();
    type("SETS: S /A, B, C/: X; ENDSETS DATA: X = 1 2 3; ENDDATA\n"
         "CALC: @CHARTBAR( 'T', '', 'Y', 'L', X); ENDCALC");
    ChartWindow* chart = solveAndFind();
    QVERIFY(chart);
    const ChartData& data = chart->data();
    QCOMPARE(data.type, BAR);
    QCOMPARE(data.title, std::string("T"));
    QCOMPARE(data.xtitle + '|' + data.ytitle, std::string("|Y"));
    QCOMPARE(data.values, (std::vector<double>{1, 2, 3}));
    QCOMPARE(data.labels, (std::vector<std::string>{"A", "B", "C"}));
    QCOMPARE(data.legends[0], std::string("L"));
    QCOMPARE(chart->message(), CHART_FINE);

    mainWindow().bringToFront(chart);
    chart->resize(700, 480);
    picture(*chart, "chart-window");
    QCOMPARE(chart->tipAt(QPoint(350, 330)), QString("L(B) = 2"));
    pick("Edit|Copy");
    QCOMPARE(QApplication::clipboard()->image().size(), chart->size() * chart->devicePixelRatioF());
  }

  void drawsFunctions() {
    start();
    type("PROCEDURE F: Z = X^2; ENDPROCEDURE\n"
         "CALC: X = 7; Z = 8; @CHARTPCURVE( 'Square', , , F, X, 0, 1, 'x2', Z); @WRITE( X + Z); ENDCALC");
    ChartWindow* chart = solveAndFind();
    QVERIFY(chart);
    QCOMPARE(chart->data().values.size(), 2000U);
    QCOMPARE(chart->data().values[999], 1.0);
    QCOMPARE(chart->data().xtitle, std::string("X"));
    QVERIFY(text(window("Solution Report - TALMO1")).contains("15")); // both variables as before
    QCOMPARE(mainWindow().top(), chart);                              // the report doesn't hide it
  }

  void drawsASolution() {
    start();
    type("TITLE Shop; SETS: S /A, B/: X, C; ENDSETS DATA: C = 5 3; ENDDATA\n"
         "SUBMODEL M: MAX = @SUM( S: C * X); @FOR( S: X <= C); ENDSUBMODEL\n"
         "CALC: @SOLVE( M); @CHART( 'X C', 'PIE', , 'Shares'); ENDCALC");
    ChartWindow* chart = solveAndFind();
    QVERIFY(chart);
    const ChartData& data = chart->data();
    QCOMPARE(data.type, PIE);
    QCOMPARE(data.values, (std::vector<double>{5, 3, 5, 3}));
    QCOMPARE(data.labels[1], std::string("X( B)"));
    QCOMPARE(data.title + data.legends[0], std::string("ShopShares"));
  }

  void namesTheChartThatFails() {
    start();
    type("SETS: S /A, B/: X; ENDSETS DATA: X = 1 -2; ENDDATA\nCALC: @CHARTPIE( 'Shares', 'L', X); ENDCALC");
    QString told;
    answer("TALMO", [&](QDialog& box) {
      told = textOf(box);
      press(box, "OK");
    });
    QVERIFY(solveAndFind());
    QTRY_VERIFY2(told.contains("PIE chart \"Shares\""), qPrintable(told));
  }

  void drawsAllTwelve() {
    start({EXAMPLES "/charts.tmt"});
    pick("TALMO|Solve");
    int count = 0;
    for (Document* document : mainWindow().documents())
      if (auto* chart = qobject_cast<ChartWindow*>(document)) {
        QCOMPARE(chart->message(), CHART_FINE);
        chart->resize(700, 480);
        picture(*chart, QString("example-%1").arg(++count));
      }
    QCOMPARE(count, 13);
  }

  void refusesWhatMakesNoChart() {
    start();
    session().ask([](WORKSPACE&, ENGINESTATE& state) { state.options.ERRDLG = 0; });
    for (const char* statement : {"@CHARTSURFACE( 'T', , , , , X, X)", "@CHARTCURVE( 'T', , , 'L', X)",
                                  "@CHARTBAR( 'T', , , 'L', 5)", "@CHART( 'X', 'CAKE')"}) {
      type(QString("SETS: S /A, B/: X; ENDSETS DATA: X = 1 2; ENDDATA\nCALC: %1; @WRITE( 9 * 111); ENDCALC")
               .arg(statement));
      QVERIFY(!solveAndFind());
      Document* report = window("Solution Report - TALMO1");
      QVERIFY2(text(report).contains("[Error Code:"), statement);
      QVERIFY(!text(report).contains("999"));
      report->parentWidget()->close();
      QTRY_VERIFY(mainWindow().topModel());
    }
  }
};

GUI_TEST(ChartTest)
#include "chart_test.moc"
