// The dialog that gives the selected text a font, a size, a style and a colour of its own.
#pragma once

class Editor;

void selectFont(Editor& editor);
