/*
 * Separates a text with tags into plain text, format spans and links. Read goes from one "<" to
 * the next: AppendUntil copies the text before a tag in the current look, Interpret works out the
 * look after it, and Change starts a span there. Tags that Interpret refuses stay in the text.
 * EscapeMarkup inserts the character that Read takes out again.
 */
#include "engine/text/markup.h"

#include "engine/data/text_form.h"
#include "engine/text/icons.h"
#include "engine/text/language_rules.h"

namespace racer::engine {
namespace {

// An invisible character. A "<" before it does not start a tag.
constexpr std::string_view NoTag = "\u2060";

// The views point into the source, which must outlive them. `length` includes both brackets.
struct Tag {
  std::string_view name, value;
  bool isClosing = false;
  std::size_t length = 0;
};

// Returns the tag at the start of the text, if any.
std::optional<Tag> ReadTag(std::string_view text) {
  const std::size_t end = text.find('>');
  // Refuses "<>", so that `inside` has at least one character below.
  if (end == text.npos || end < 2) return {};
  std::string_view inside = text.substr(1, end - 1);
  Tag tag;
  tag.length = end + 1;
  tag.isClosing = inside.front() == '/';
  if (tag.isClosing) inside.remove_prefix(1);
  const std::size_t equals = inside.find('=');
  tag.name = inside.substr(0, equals);
  if (equals != inside.npos) tag.value = inside.substr(equals + 1);
  // Quotes are optional: <color="red"> and <color=red> give the same value.
  if (tag.value.size() >= 2 && tag.value.front() == '"' && tag.value.back() == '"') {
    tag.value = tag.value.substr(1, tag.value.size() - 2);
  }
  return tag;
}

// The format at a position in the text.
struct Look {
  TextSpan span;
  // Not part of the span, because capitals change the text itself.
  bool hasCapitals = false;
};

class MarkupReader {
 public:
  MarkupReader(std::string_view source, float size) : source(source), size(size) {}

  MarkedText Read() {
    for (std::size_t at = source.find('<'); at != source.npos; at = source.find('<', at)) {
      const std::string_view rest = source.substr(at);
      if (rest.substr(1).starts_with(NoTag)) {
        // Keeps the "<" and leaves out the invisible character after it.
        AppendUntil(at + 1);
        read = at = at + 1 + NoTag.size();
        continue;
      }
      // Interpret changes a copy, since a refused tag may already have altered it, such as a color
      // that cannot be parsed.
      Look next = look;
      std::string_view picture;
      const std::optional<Tag> tag = ReadTag(rest);
      if (!tag || !Interpret(*tag, next, picture)) {
        // `read` stays, so the bracket is copied later as text. In "a < b <b>c" the first "<" is
        // refused and the search still finds the real tag.
        ++at;
        continue;
      }
      // Must happen before the look changes, because the text up to here belongs to the old one.
      AppendUntil(at);
      read = at = at + tag->length;
      result.text += picture;
      Change(next);
    }
    AppendUntil(source.size());
    return std::move(result);
  }

 private:
  // Does not advance `read`; the caller does that.
  void AppendUntil(std::size_t end) {
    const std::string_view text = source.substr(read, end - read);
    if (look.hasCapitals) {
      result.text += ToUpperCase(text);
    } else {
      result.text += text;
    }
  }

  void Change(const Look& next) {
    look = next;
    look.span.start = result.text.size();
    // Tags without text between them share one span: "<b><i>x" gives a single bold and italic
    // span. Text before the first tag has none.
    if (!result.spans.empty() && result.spans.back().start == look.span.start) {
      result.spans.pop_back();
    }
    result.spans.push_back(look.span);
  }

  bool Interpret(const Tag& tag, Look& next, std::string_view& picture) {
    if (tag.isClosing) return Close(tag.name, next);
    if (tag.name == "sprite") {
      const IconLook* icon = FindIconLook(tag.value);
      if (icon) picture = icon->text;
      // An icon without text adds nothing, but its tag is still removed.
      return icon;
    }
    if (!Open(tag, next)) return false;
    // `look` is still the format before the tag, which Close needs.
    opened.push_back({tag.name, look});
    return true;
  }

  bool Open(const Tag& tag, Look& next) {
    if (tag.name == "color") return ParseText(tag.value, next.span.color.emplace());
    if (tag.name == "size") return ReadSize(tag.value, next.span.size);
    if (tag.name == "align") return ReadAlignment(tag.value, next.span.alignment);
    if (tag.name == "link") {
      next.span.link = static_cast<int>(result.links.size());
      result.links.emplace_back(tag.value);
      return true;
    }
    // The tags below take no value, so <b=1> stays text.
    if (!tag.value.empty()) return false;
    if (tag.name == "b") return next.span.isBold = true;
    if (tag.name == "i") return next.span.isItalic = true;
    if (tag.name == "allcaps") return next.hasCapitals = true;
    return false;
  }

  // Restores what the tag had changed.
  bool Close(std::string_view name, Look& next) {
    // Searches from the newest tag. Tags may close out of order: after "<b><i>x</b>" the text is
    // still italic, because just the property of the closed tag is restored.
    const auto entry = std::find_if(opened.rbegin(), opened.rend(),
                                    [&](const auto& tag) { return tag.first == name; });
    if (entry == opened.rend()) return false;
    const Look& before = entry->second;
    if (name == "color") next.span.color = before.span.color;
    if (name == "size") next.span.size = before.span.size;
    if (name == "align") next.span.alignment = before.span.alignment;
    if (name == "link") next.span.link = before.span.link;
    if (name == "b") next.span.isBold = before.span.isBold;
    if (name == "i") next.span.isItalic = before.span.isItalic;
    if (name == "allcaps") next.hasCapitals = before.hasCapitals;
    // The base of a reverse iterator is one element further, hence the step. `before` refers to
    // the erased entry, so this comes last.
    opened.erase(std::next(entry).base());
    return true;
  }

  bool ReadSize(std::string_view value, float& to) const {
    const bool isPercentage = value.ends_with('%');
    if (isPercentage) value.remove_suffix(1);
    float number = 0;
    // Written as a negation to refuse NaN too.
    if (!ParseText(value, number) || !(number > 0)) return false;
    // Percentages do not multiply when nested: at size 40, 80% is 32 inside any other size tag.
    to = isPercentage ? size * number / 100 : number;
    return true;
  }

  static bool ReadAlignment(std::string_view value, std::optional<float>& to) {
    if (value == "left") to = 0.0f;
    if (value == "center") to = 0.5f;
    if (value == "right") to = 1.0f;
    return value == "left" || value == "center" || value == "right";
  }

  std::string_view source;
  float size;
  std::size_t read = 0;
  Look look;
  MarkedText result;
  // The open tags, each with the format before it.
  std::vector<std::pair<std::string_view, Look>> opened;
};

}  // namespace

MarkedText ReadMarkup(std::string_view source, float size) {
  return MarkupReader(source, size).Read();
}

std::string EscapeMarkup(std::string_view value) {
  std::string escaped;
  // Going byte by byte is enough, because "<" never occurs within a longer UTF-8 character.
  for (const char c : value) {
    escaped += c;
    if (c == '<') escaped += NoTag;
  }
  return escaped;
}

}  // namespace racer::engine
