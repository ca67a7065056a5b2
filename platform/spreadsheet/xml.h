// The XML parts of a workbook. Elements are found by their names without a prefix, which some programs write.
#pragma once

#include <cstring>
#include <string>
#include <string_view>

#include <pugixml.hpp>

// Parses a part so that it can be written again without a loss. The text has to live on. `room` is the memory
// that may be taken, and what is left of it; false: it isn't enough, or this is no XML.
[[nodiscard]] bool PARSEXML(pugi::xml_document& document, std::string& text, size_t& room);
std::string XMLTEXT(const pugi::xml_document& document);

inline bool ISNAMED(pugi::xml_node node, const char* name) {
  const char *whole = node.name(), *colon = std::strchr(whole, ':');
  return std::strcmp(colon ? colon + 1 : whole, name) == 0;
}
inline pugi::xml_node CHILDNAMED(pugi::xml_node node, const char* name) {
  for (pugi::xml_node child : node.children())
    if (ISNAMED(child, name)) return child;
  return {};
}
// Removes an element from its parent, however many elements it holds inside each other: pugixml recurses.
void REMOVENODE(pugi::xml_node node);
// The name with the prefix of the document's elements.
std::string PREFIXED(pugi::xml_node node, const char* name);

// Text that stands whole or in pieces of different looks.
std::string RICHTEXT(pugi::xml_node node);

// A text that XML can hold: bytes that are no UTF-8 count as Latin-1, control characters get a code.
std::string STORABLETEXT(std::string_view text);
