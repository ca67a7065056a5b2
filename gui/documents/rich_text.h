// Rich text, as files of models hold it: fonts, sizes, bold, italic, underlined and coloured text. Everything
// else is left out. Files come from strangers, so nothing in them is trusted.
#pragma once

#include <QList>
#include <QTextCharFormat>

#include <optional>

struct TextPiece {
  QString text;           // lines end with a line feed
  QTextCharFormat format; // empty: as the window shows all text
};

QByteArray writeRichText(const QList<TextPiece>& text);
// Nothing when it is none. A file that was cut off is not whole.
std::optional<QList<TextPiece>> readRichText(QByteArrayView file, bool* isWhole = nullptr);
