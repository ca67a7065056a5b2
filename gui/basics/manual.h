// The pages of the manual: their headings, and what stands below each.
#pragma once

#include <QList>
#include <QString>
#include <QStringList>

struct ManualSection {
  QString page;    // file name
  QString heading; // as it is read, without marks
  int level = 1;
  QString text;      // up to the next heading
  QString questions; // that it answers, from questions.txt
};

// All sections, page after page, in the order in which README.md names the pages.
QList<ManualSection> readManual(const QString& folder);
// The end of a link to a heading: "what-is-a-set" for "What is a set?".
QString anchorOf(const QString& heading);
// The place of the section for a topic, else -1.
int findTopic(const QList<ManualSection>& manual, const QString& topic);
