// The pages of the manual: their headings, and what stands below each.
#pragma once

#include <QList>
#include <QString>

struct ManualSection {
  QString page;    // file name
  QString heading; // as it is read, without marks
  int level = 1;
  QString text; // up to the next heading
};

// All sections, page after page, in the order in which README.md names the pages.
QList<ManualSection> readManual(const QString& folder);
// The end of a link to a heading: "what-is-a-set" for "What is a set?".
QString anchorOf(const QString& heading);
// The place of the section for a topic, else -1.
int findTopic(const QList<ManualSection>& manual, const QString& topic);
// The sections that answer a question, the best first and messages last: those with its words side by side,
// then those that hold the most and rarest of them.
QList<int> searchManual(const QList<ManualSection>& manual, const QString& question);
