/*
 * Turns pieces of formatted text into RTF and back. Writing gathers fonts and colours into tables
 * while it builds the body, then puts the tables in front, because a reader needs them first.
 * Reading is one pass over the bytes: read() keeps a stack of groups, readControl() and readWord()
 * act on what follows a backslash, and plain bytes pile up until decodeBytes() turns them into
 * characters. Whatever yields text ends in addText(), where the destination of the group decides
 * whether it names a font, completes a colour, joins the result or is dropped.
 */
#include "gui/documents/rich_text.h"

#include <QHash>
#include <QMap>

#include <algorithm>

#include "gui/documents/plain_text.h"

using namespace Qt::StringLiterals;

// ---- Writing ----

namespace {

QString familyOf(const QTextCharFormat& format) {
  return format.hasProperty(QTextFormat::FontFamilies) ? format.fontFamilies().toStringList().value(0) : "";
}

// Its number in a table, from 0.
template <class T>
qsizetype place(QList<T>& table, const T& entry) {
  // Entries are only appended, so a number that already stands in the body stays right.
  if (!table.contains(entry)) table << entry;
  return table.indexOf(entry);
}

void writeWord(QByteArray& out, const char* word, qsizetype value) {
  out.append('\\').append(word).append(QByteArray::number(value));
}

void writeCharacters(QByteArray& out, const QString& text) {
  for (QChar character : text) {
    ushort code = character.unicode();
    if (code == '\n')
      out += "\\par\r\n";
    else if (code == '\t')
      out += "\\tab ";
    else if (code < ' ')
      out.append("\\'").append(QByteArray::number(code, 16).rightJustified(2, '0'));
    else if (code > '~')
      out.append("\\u").append(QByteArray::number(static_cast<short>(code))).append('?');
    else if (code == '\\' || code == '{' || code == '}')
      out.append('\\').append(char(code));
    else
      out += char(code);
  }
}

} // namespace

QByteArray writeRichText(const QList<TextPiece>& text) {
  QStringList fonts = {"Courier New"}; // where nothing else is said
  QList<QColor> colours;
  QByteArray body;
  for (const TextPiece& piece : text) {
    const QTextCharFormat& format = piece.format;
    // Each piece starts from the defaults, so nothing carries over from the one before. It also
    // tells Reader that text without a font is meant to have none, which keeps dropCommonFont()
    // away.
    body += "\\plain";
    if (QString family = familyOf(format); !family.isEmpty()) writeWord(body, "f", place(fonts, family));
    // The unit is half a point: 10.5 points give 21.
    if (format.fontPointSize() > 0) writeWord(body, "fs", qRound(format.fontPointSize() * 2));
    if (format.fontWeight() > QFont::Medium) body += "\\b";
    if (format.fontItalic()) body += "\\i";
    if (format.fontUnderline()) body += "\\ul";
    // Counted from 1, since entry 0 of the colour table is the empty one before its first
    // semicolon.
    if (format.hasProperty(QTextFormat::ForegroundBrush))
      writeWord(body, "cf", place(colours, format.foreground().color()) + 1);
    // Ends the last control word; without it, text that begins with a letter or digit would become
    // part of that word. readWord() swallows this one blank.
    body += ' ';
    writeCharacters(body, piece.text);
  }
  QByteArray file = "{\\rtf1\\ansi\\deff0\\uc1{\\fonttbl";
  for (const QString& font : fonts) {
    writeWord(file += '{', "f", fonts.indexOf(font));
    writeCharacters(file += "\\fnil ", font);
    file += ";}";
  }
  file += "}{\\colortbl ;";
  for (const QColor& colour : colours) {
    writeWord(file, "red", colour.red());
    writeWord(file, "green", colour.green());
    writeWord(file, "blue", colour.blue());
    file += ';';
  }
  // The last line gets a \par of its own, which read() takes off again.
  return file + "}\r\n" + body + "\\par\r\n}\r\n";
}

// ---- Reading ----

namespace {

// read() refuses files that nest deeper, which bounds the stack in Reader::outer.
constexpr qsizetype DEEPEST = 1000; // groups within groups

enum Destination { TEXT, FONTS, COLOURS, NOWHERE };

// What holds up to the end of a group.
struct Group {
  Destination destination = TEXT;
  int font = -1, halfPoints = 0, colour = 0; // -1, 0, 0: none chosen
  bool bold = false, italic = false, underlined = false;
  int substitutes = 1; // behind each Unicode character, for readers that know none
};

struct Font {
  QString name;
  int charset = 0;
};

// Fonts without a charset have 0 and fall to the default, as do numbers that are missing here.
const char* encodingOf(int charset) {
  switch (charset) {
  case 128: return "Shift_JIS";
  case 129: return "windows-949";
  case 134: return "GBK";
  case 136: return "Big5";
  case 161: return "windows-1253";
  case 162: return "windows-1254";
  case 163: return "windows-1258";
  case 177: return "windows-1255";
  case 178: return "windows-1256";
  case 186: return "windows-1257";
  case 204: return "windows-1251";
  case 222: return "windows-874";
  case 238: return "windows-1250";
  default: return "windows-1252";
  }
}

// The state of one reading. file is only a view, so the caller's bytes must outlive it. now holds
// the settings in force, outer those of the enclosing groups, to which a closing brace returns.
struct Reader {
  QByteArrayView file;
  qsizetype next = 0;
  Group now = {};
  QList<Group> outer = {};
  QHash<int, Font> fonts = {};
  int defaultFont = 0;
  QList<QColor> colours = {};
  int red = 0, green = 0, blue = 0; // of the colour that is being defined
  QByteArray bytes = {};            // text, still in the encoding of its font
  int skip = 0;                     // substitutes still to come
  bool knowsNormal = false;         // text without a font means the normal one
  QList<TextPiece> text = {};

  [[nodiscard]] bool read(); // false: no rich text
  void readControl();
  void readWord();
  void addByte(char byte);
  void addText(const QString& added);
  void decodeBytes();
  QTextCharFormat format() const;
  void dropCommonFont();
};

// The words that mean something here, with the number that follows them (1 when there is none).
using Action = void (*)(Reader&, int value);
// Words that are missing here have no effect. An action runs when the word, its number and the
// blank behind it have been passed, so \bin skips from its first data byte; such data may hold
// braces that would upset the groups. The clamp keeps next within the file for negative or huge
// lengths.
const QHash<QByteArray, Action> WORDS = {
    {"fonttbl", [](Reader& in, int) { in.now.destination = FONTS; }},
    {"colortbl", [](Reader& in, int) { in.now.destination = COLOURS; }},
    {"stylesheet", [](Reader& in, int) { in.now.destination = NOWHERE; }},
    {"info", [](Reader& in, int) { in.now.destination = NOWHERE; }},
    {"pict", [](Reader& in, int) { in.now.destination = NOWHERE; }},
    {"object", [](Reader& in, int) { in.now.destination = NOWHERE; }},
    {"header", [](Reader& in, int) { in.now.destination = NOWHERE; }},
    {"footer", [](Reader& in, int) { in.now.destination = NOWHERE; }},
    {"bin",
     [](Reader& in, int value) { in.next += std::clamp<qsizetype>(value, 0, in.file.size() - in.next); }},

    {"deff", [](Reader& in, int value) { in.defaultFont = value; }},
    {"fcharset", [](Reader& in, int value) { in.fonts[in.now.font].charset = value; }},
    {"red", [](Reader& in, int value) { in.red = value; }},
    {"green", [](Reader& in, int value) { in.green = value; }},
    {"blue", [](Reader& in, int value) { in.blue = value; }},

    {"plain",
     [](Reader& in, int) {
       // The destination survives, or \plain in a skipped group would let its text through.
       in.now = {.destination = in.now.destination, .substitutes = in.now.substitutes};
       in.knowsNormal = true;
     }},
    {"f", [](Reader& in, int value) { in.now.font = value; }},
    {"fs", [](Reader& in, int value) { in.now.halfPoints = value; }},
    {"b", [](Reader& in, int value) { in.now.bold = value != 0; }},
    {"i", [](Reader& in, int value) { in.now.italic = value != 0; }},
    {"ul", [](Reader& in, int value) { in.now.underlined = value != 0; }},
    {"ulnone", [](Reader& in, int) { in.now.underlined = false; }},
    {"cf", [](Reader& in, int value) { in.now.colour = value; }},

    {"par", [](Reader& in, int) { in.addText("\n"); }},
    {"line", [](Reader& in, int) { in.addText("\n"); }},
    {"tab", [](Reader& in, int) { in.addText("\t"); }},
    {"lquote", [](Reader& in, int) { in.addText(u"\u2018"_s); }},
    {"rquote", [](Reader& in, int) { in.addText(u"\u2019"_s); }},
    {"ldblquote", [](Reader& in, int) { in.addText(u"\u201c"_s); }},
    {"rdblquote", [](Reader& in, int) { in.addText(u"\u201d"_s); }},
    {"endash", [](Reader& in, int) { in.addText(u"\u2013"_s); }},
    {"emdash", [](Reader& in, int) { in.addText(u"\u2014"_s); }},
    {"bullet", [](Reader& in, int) { in.addText(u"\u2022"_s); }},
    {"uc", [](Reader& in, int value) { in.now.substitutes = std::max(value, 0); }},
    {"u",
     [](Reader& in, int value) {
       if (static_cast<char16_t>(value) != 0) in.addText(QChar(static_cast<char16_t>(value)));
       in.skip = in.now.substitutes;
     }},
};

// A font or colour number without an entry sets nothing, nor does a size outside 1 to 400 points.
QTextCharFormat Reader::format() const {
  constexpr int SMALLEST = 2, LARGEST = 800;
  QTextCharFormat format;
  if (fonts.contains(now.font)) format.setFontFamilies({fonts[now.font].name});
  if (now.halfPoints >= SMALLEST && now.halfPoints <= LARGEST) format.setFontPointSize(now.halfPoints / 2.0);
  if (now.bold) format.setFontWeight(QFont::Bold);
  if (now.italic) format.setFontItalic(true);
  if (now.underlined) format.setFontUnderline(true);
  QColor colour = colours.value(now.colour);
  if (colour.isValid() && colour != Qt::black) format.setForeground(colour); // black is as good as none
  return format;
}

void Reader::addText(const QString& added) {
  if (now.destination == FONTS) {
    // A name may arrive in several parts, so each is appended; the semicolon only ends the entry.
    fonts[now.font].name += QString(added).remove(';');
  } else if (now.destination == COLOURS) {
    // Each semicolon completes one entry. In {\colortbl ;\red255\green0\blue0;} the first gives
    // black as entry 0, the second gives red as entry 1, which \cf1 then picks.
    for (qsizetype i = added.count(';'); i > 0; --i) colours << QColor(red & 255, green & 255, blue & 255);
    red = green = blue = 0;
  } else if (now.destination == TEXT) {
    QTextCharFormat own = format();
    if (text.isEmpty() || text.last().format != own) text << TextPiece{"", own};
    text.last().text += added;
  }
}

// Substitutes are counted in bytes, and an escaped one such as \'92 counts as one.
void Reader::addByte(char byte) {
  if (skip > 0)
    --skip;
  else
    bytes += byte;
}

// Must run before the font or the group changes, because the bytes are decoded by the charset of
// the current font. They are gathered until then since one character may take two of them, as in
// Shift_JIS.
void Reader::decodeBytes() {
  if (bytes.isEmpty()) return;
  int font = now.font < 0 ? defaultFont : now.font;
  addText(decode(encodingOf(fonts.value(font).charset), std::exchange(bytes, {})));
}

// Passes the letters, an optional minus with digits, and one blank. start moves behind the
// letters, so the number keeps its sign. \b0 gives 0; \b gives 1, and so does a number too large
// for an int.
void Reader::readWord() {
  qsizetype start = next;
  auto skipWhile = [&](auto fits) {
    while (next < file.size() && fits(file[next])) ++next;
    return file.sliced(start, next - start).toByteArray();
  };
  QByteArray word = skipWhile([](char c) { return std::isalpha(static_cast<unsigned char>(c)) != 0; });
  start = next;
  if (next < file.size() && file[next] == '-') ++next;
  QByteArray number = skipWhile([](char c) { return c >= '0' && c <= '9'; });
  if (next < file.size() && file[next] == ' ') ++next;
  bool isNumber;
  int value = number.toInt(&isNumber);
  if (Action action = WORDS.value(word)) action(*this, isNumber ? value : 1);
}

// Behind a backslash.
void Reader::readControl() {
  if (next == file.size()) return;
  char sign = file[next];
  if (sign == '\'') {
    bool isCode;
    // Fewer than two characters may be left at the end of the file.
    int code = file.sliced(next + 1)
                   .first(std::min<qsizetype>(2, file.size() - next - 1))
                   .toByteArray()
                   .toInt(&isCode, 16);
    next = std::min(next + 3, file.size());
    if (isCode && code != 0) addByte(char(code));
    return;
  }
  // Added as bytes, without decodeBytes() in between: such a sign may be the second half of a
  // two-byte character.
  if (sign == '\\' || sign == '{' || sign == '}') {
    ++next;
    return addByte(sign);
  }
  decodeBytes();
  if (std::isalpha(static_cast<unsigned char>(sign))) return readWord();
  ++next;
  if (sign == '*') now.destination = NOWHERE; // a group that older readers skip as well
  if (sign == '~') addText(u"\u00a0"_s);
  if (sign == '_') addText("-");
  if (sign == '\n' || sign == '\r') addText("\n");
}

bool Reader::read() {
  if (!file.startsWith("{\\rtf")) return false;
  while (next < file.size()) {
    char sign = file[next++];
    if (sign == '\\') {
      readControl();
    } else if (sign == '{' || sign == '}') {
      // Comes before now changes, as these bytes belong to the font in force so far.
      decodeBytes();
      skip = 0;
      if (sign == '{') {
        if (outer.size() == DEEPEST) return false;
        outer << now;
      } else {
        // outer is never empty here: the file begins with a brace, and the loop ends when that one
        // closes. Whatever follows it is ignored.
        now = outer.takeLast();
        if (outer.isEmpty()) break;
      }
    } else if (sign != '\r' && sign != '\n' && sign != '\0') {
      addByte(sign);
    }
  }
  decodeBytes();
  if (!text.isEmpty() && text.last().text.endsWith('\n'))
    text.last().text.chop(1); // the end of the last line
  if (!knowsNormal) dropCommonFont();
  return true;
}

// Other programs give all text a font. The one that most of it has is the normal one.
void Reader::dropCommonFont() {
  using FontSize = std::pair<QString, double>;
  auto fontOf = [](const TextPiece& piece) {
    return FontSize(familyOf(piece.format), piece.format.fontPointSize());
  };
  QMap<FontSize, qsizetype> characters;
  for (const TextPiece& piece : text) characters[fontOf(piece)] += piece.text.size();
  // Without pieces there is no largest entry, and end() has no key.
  if (text.isEmpty()) return;
  // Family and size are counted as a pair but cleared apart. With 900 characters in Courier New 10
  // and 40 in Courier New 14, all lose the family, but the 40 keep their size.
  FontSize normal = std::max_element(characters.begin(), characters.end()).key();
  for (TextPiece& piece : text) {
    auto [family, size] = fontOf(piece);
    if (family == normal.first) piece.format.clearProperty(QTextFormat::FontFamilies);
    if (size == normal.second) piece.format.clearProperty(QTextFormat::FontPointSize);
  }
}

} // namespace

// isWhole is written only on success. Groups still open at the end mean that the file was cut off;
// what was read until then is returned all the same.
std::optional<QList<TextPiece>> readRichText(QByteArrayView file, bool* isWhole) {
  Reader reader{file};
  if (!reader.read()) return {};
  if (isWhole) *isWhole = reader.outer.isEmpty();
  return reader.text;
}
