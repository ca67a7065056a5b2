// The questions that the engine asks while it works. Each waits for the user.
#pragma once

#include <QString>

#include <optional>

// Nothing: cancelled.
std::optional<QString> askText(const QString& prompt, bool secret);
std::optional<double> askNumber(const QString& prompt, const QString& name);
// With one button, or two: whether the first one was pressed.
bool askToGoOn(const QString& title, const QString& text, const char* goOn, const char* stop = nullptr);
