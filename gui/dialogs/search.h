// Looking for texts, replacing them, and going to a line. The windows "Find" and "Replace" stay open beside
// the documents; they look in the one that is in front.
#pragma once

enum SearchKind { SEARCH_FIND, SEARCH_REPLACE };
void openSearch(SearchKind kind);
void findNext(); // what was looked for last, in the same direction
void askLine();
