// Finds the sections of the manual that answer a question, however it is worded.
#pragma once

#include <QHash>
#include <QList>
#include <QString>
#include <QStringList>

#include "gui/basics/manual.h"

// A section answers a question the better, the more of its words it has. Rare words weigh more than those
// that stand everywhere, and a heading, the first cells of a table and what people type more than the text.
// Two words side by side are one more word, which weighs little.
class ManualSearch {
public:
  explicit ManualSearch(const QList<ManualSection>& manual);
  // The places of the sections, the best first.
  QList<int> find(const QString& question) const;

private:
  struct Place {
    int section = 0;
    double share = 0; // how much it is about the word: less than 1
  };
  struct Word {
    double weight = 0;
    QList<Place> places;
  };

  // The words of the manual that a typed one stands for.
  QStringList meantBy(const QString& typed) const;

  QHash<QString, Word> words_;
};
