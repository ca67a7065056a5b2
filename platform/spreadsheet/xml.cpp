/*
 * Parses the XML parts of a workbook and turns them back into text, with helpers for prefixed
 * names and for cell texts. PARSEXML works in place: the document points into the caller's string,
 * which must stay alive and unchanged as long as the document is used, up to XMLTEXT.
 */
#include "platform/spreadsheet/xml.h"

#include <strings.h>

#include <algorithm>

bool PARSEXML(pugi::xml_document& document, std::string& text, size_t& room) {
  constexpr size_t ELEMENT = 64,
                   ATTRIBUTE = 40; // what pugixml takes for them; most texts stand before an end tag
  // The need is estimated before pugixml takes any memory: <c r="A1"><v>5</v></c> has four '<' and
  // one '=', which makes 4 * 64 + 40 = 296. The room stays taken even if the parsing then fails.
  const size_t size = ELEMENT * std::ranges::count(text, '<') + ATTRIBUTE * std::ranges::count(text, '=');
  if (size > room) return false;
  room -= size;
  // By default pugixml drops blank texts, the declaration, processing instructions and comments,
  // which would be lost on writing.
  constexpr unsigned FLAGS = pugi::parse_default | pugi::parse_ws_pcdata | pugi::parse_declaration |
                             pugi::parse_pi | pugi::parse_comments;
  if (!document.load_buffer_inplace(text.data(), text.size(), FLAGS)) return false;
  pugi::xml_attribute encoding = document.first_child().attribute("encoding");
  if (document.first_child().type() == pugi::node_declaration && encoding &&
      strcasecmp(encoding.value(), "UTF-8") != 0)
    encoding.set_value("UTF-8"); // in which it is written
  return !!document.document_element();
}

std::string XMLTEXT(const pugi::xml_document& document) {
  struct WRITER : pugi::xml_writer {
    std::string text;
    void write(const void* data, size_t size) override { text.append(static_cast<const char*>(data), size); }
  } writer;
  // Raw format adds no indentation, which would become part of the content. The flag only stops
  // pugixml from adding a declaration; one that was parsed is written.
  document.save(writer, "", pugi::format_raw | pugi::format_no_declaration, pugi::encoding_utf8);
  return std::move(writer.text);
}

void REMOVENODE(pugi::xml_node node) {
  // Goes down to a node without children, removes it and continues from its parent, so
  // remove_child never has to descend. The loop ends at the parent of the first node.
  for (const pugi::xml_node end = node.parent(); node != end;) {
    if (pugi::xml_node inner = node.first_child()) {
      node = inner;
      continue;
    }
    pugi::xml_node outer = node.parent();
    outer.remove_child(node);
    node = outer;
  }
}

// For a node x:c the name v becomes x:v, for a plain c it stays v.
std::string PREFIXED(pugi::xml_node node, const char* name) {
  const char *whole = node.name(), *colon = std::strchr(whole, ':');
  return (colon ? std::string(whole, colon + 1) : std::string()) + name;
}

std::string RICHTEXT(pugi::xml_node node) {
  std::string text = CHILDNAMED(node, "t").text().get();
  for (pugi::xml_node piece : node.children())
    if (ISNAMED(piece, "r")) text += CHILDNAMED(piece, "t").text().get();
  return text;
}

std::string STORABLETEXT(std::string_view text) {
  // The bytes that follow the first one of a character; -1: no character begins with it.
  auto followers = [](unsigned char c) {
    // 0x80 to 0xC1 and anything above 0xF4 can't begin a character in UTF-8.
    return c < 0x80 ? 0 : c < 0xC2 || c > 0xF4 ? -1 : c < 0xE0 ? 1 : c < 0xF0 ? 2 : 3;
  };
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    const unsigned char c = text[i];
    const int more = followers(c);
    bool whole = more >= 0 && i + more < text.size();
    for (int k = 1; k <= more && whole; ++k) whole = (text[i + k] & 0xC0) == 0x80;
    if (c < 0x20 && c != '\t' && c != '\n' && c != '\r') {
      constexpr char DIGITS[] = "0123456789ABCDEF";
      // The byte 0x0B becomes _x000B_.
      result += {'_', 'x', '0', '0', DIGITS[c >> 4], DIGITS[c & 15], '_'};
    } else if (whole) {
      result.append(text, i, more + 1);
      i += more;
    } else {
      // A Latin-1 byte takes two bytes in UTF-8: a lone 0xE9 becomes 0xC3 0xA9.
      result += char(0xC0 | c >> 6);
      result += char(0x80 | (c & 0x3F));
    }
  }
  return result;
}
