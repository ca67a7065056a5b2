/*
 * Turns a file's bytes into text, as UTF-8 if they are valid and as Windows-1252 otherwise; a zero
 * byte means that it is no text.
 */
#include "gui/documents/plain_text.h"

#include <QRegularExpression>
#include <QStringDecoder>

#include <algorithm>

#include "gui/editor/editor.h"

QString decode(const char* encoding, QByteArrayView text) {
  bool isAscii = std::all_of(text.begin(), text.end(), [](char c) { return c > 0; });
  if (isAscii) return QString::fromLatin1(text); // much faster
  QStringDecoder decoder(encoding);
  return decoder.isValid() ? QString(decoder(text)) : QString::fromLatin1(text);
}

std::optional<QString> readPlainText(const QByteArray& file) {
  if (file.contains('\0')) return {};
  QStringDecoder decoder(QStringDecoder::Utf8); // drops a byte order mark
  QString text = decoder(file);
  if (decoder.hasError()) text = decode("windows-1252", file);
  text = plainLines(text);
  // Needs the line feeds from plainLines to find each line's start. The space after the bracket
  // stays.
  static const QRegularExpression NUMBER("^ *[0-9]+ *\\]", QRegularExpression::MultilineOption);
  return text.remove(NUMBER);
}
