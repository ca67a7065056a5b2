// The pages of the manual: their headings, and what stands below each.
#pragma once

#include <QList>
#include <QString>
#include <QStringList>

struct ManualSection {
  QString page;    // file name
  QString heading; // as it is read, without marks
  int level = 1;
  QString text;                    // up to the next heading
  QStringList headingWords, words; // of heading and text, small and without endings
};

// All sections, page after page, in the order in which README.md names the pages.
QList<ManualSection> readManual(const QString& folder);
// The end of a link to a heading: "what-is-a-set" for "What is a set?".
QString anchorOf(const QString& heading);
// The place of the section for a topic, else -1.
int findTopic(const QList<ManualSection>& manual, const QString& topic);
// The sections that answer a question, the best first and messages last, unless they are named: those with
// its words side by side, then those that hold the most and rarest of them. A word that the manual doesn't
// have counts as those that begin with it, or else as those that are spelled nearly alike.
QList<int> searchManual(const QList<ManualSection>& manual, const QString& question);
