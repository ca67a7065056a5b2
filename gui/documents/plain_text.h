// The text of files, whatever they were written with.
#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

// Text in UTF-8 or Windows-1252, with line ends of any kind; the result has line feeds. Numbers of a listing
// ("  12] X <= 4;") are taken off. Nothing for what is no text.
std::optional<QString> readPlainText(const QByteArray& file);

QString decode(const char* encoding, QByteArrayView text); // "windows-1252"
