// Finds the sections of the manual that answer a question, however it is worded.
#pragma once

#include <QHash>
#include <QList>
#include <QString>
#include <QStringList>

#include "gui/basics/manual.h"

// A section has lines: its heading, the questions that were written down for it, the first cells of its
// tables, and its text. It answers the better, the more its best line and the typed question have in common,
// as a part of both, and the more of its lines have the typed words. Rare words weigh more than those that
// stand everywhere; two words side by side are one more word, which weighs little.
class ManualSearch {
public:
  explicit ManualSearch(const QList<ManualSection>& manual);
  // The places of the sections, the best first.
  QList<int> find(const QString& question) const;

private:
  struct Line {
    int section = 0;
    double weight = 0; // of all its words
  };
  struct Word {
    QList<int> lines; // that have it
    double weight = 0;
  };

  // The words of the manual that a typed one stands for.
  QStringList meantBy(const QString& typed) const;

  int sections_ = 0;
  QList<Line> lines_;
  QHash<QString, Word> words_;
};
