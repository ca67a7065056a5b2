// The engine works on the text of a model, while the model's window refuses to close.
#pragma once

#include "gui/documents/text_document.h"
#include "gui/session/session.h"

// Hands over the text, then does the work. False: the engine is busy, which the user has been told.
[[nodiscard]] bool runOn(TextDocument& model, const Session::Work& work);
[[nodiscard]] bool runOn(TextDocument* model, const Session::Work& work); // null: on what the engine holds
TextDocument* runningModel(); // null: the engine does nothing, or what a command has asked for
// A quick look, without a message when the engine is busy.
[[nodiscard]] bool askOn(const TextDocument& model, const Session::Work& work);
// As runOn; what the work writes gets a window of its own.
void reportOn(TextDocument& model, int kind, const Session::Work& work);

// Does what the mode (SOLVERMODE) asks; the report gets a window of its own. `file`: where an export writes.
void runModel(TextDocument& model, int mode, const QString& file = "");
// Part of such work; false: it can't be generated, which is told.
[[nodiscard]] bool generate(ENGINESTATE& state);

// Whether another window than the model and what tells of it has come to the front: somebody is at work
// there, and what the run brings stands behind it.
bool worksElsewhere(const Document* front, const Document* model);

// Whether the solution that the engine holds is that of the model as it was solved in this window last.
bool holdsSolutionOf(const Document* document);

// Writes the solution that the engine holds, as a request for text describes it.
void reportSolution(ENGINESTATE& state, SolutionRequest& request);

// Commands that ask something first, or are no run of the solver.
void exportModel(TextDocument& model, int mode); // RUN_EXPORTMPS, RUN_EXPORTMPI
void askSolution(TextDocument& model);
void showRange(TextDocument& model);
void askLook(TextDocument& model);
void askScenario(TextDocument& model);
void askInterrupt(); // whether the solver shall stop
