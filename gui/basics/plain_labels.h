// Labels, message boxes and tips show texts as they are written. Qt takes what looks like HTML for HTML: a
// name in a model could strike words out, or have files read.
#pragma once

void showPlainLabels(); // from now on, but where a label asks for a format
