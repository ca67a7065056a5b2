// The pictures of the toolbar: line drawings in the colour of the text, sharp at any size.
#pragma once

#include <QIcon>

QIcon commandIcon(const QString& name); // a file of gui/icons
