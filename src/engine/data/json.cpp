/*
 * Converts between JSON and C++ values that are described by a TypeDescription. For reading, Parse
 * builds a document and Reader walks it together with the type, converting values through the
 * type's functions; a TypeMismatch thrown on the way is turned into a problem text or a
 * runtime_error by the outer functions. Strictness decides how unknown members are treated, from
 * tolerant for peers to strict for assets. For writing, Writer walks the value by its type and
 * appends to one string.
 */
#include "engine/data/json.h"

#include <fmt/core.h>

#include <boost/json.hpp>
#include <cmath>

#include "engine/data/asset_files.h"
#include "engine/data/asset_json.h"
#include "engine/data/edit_distance.h"
#include "engine/data/json_value.h"
#include "engine/data/read_asset.h"

namespace racer::engine {
namespace {

namespace json = boost::json;

// Limits for a text: 64 MiB, which Read checks before parsing, and 64 nested levels. The second
// also bounds the recursion of Reader, which descends with the parsed document.
constexpr std::size_t MaxSize = 64 << 20;
constexpr std::size_t MaxDepth = 64;

std::string_view View(const json::string& text) { return {text.data(), text.size()}; }

// The member names of a vector in JSON; empty for other types.
std::string_view GetParts(const TypeDescription& type) {
  if (*type.type == typeid(Vector2)) return "xy";
  if (*type.type == typeid(Vector3)) return "xyz";
  if (*type.type == typeid(Vector4)) return "xyzw";
  return {};
}

// Does not use std::tolower, because in Turkish, it does not turn I into i.
bool IsSameName(std::string_view a, std::string_view b) {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c; };
  return std::ranges::equal(a, b, {}, lower, lower);
}

// A value that does not fit its type. `word` is shown only for files under assets/.
class TypeMismatch : public std::runtime_error {
 public:
  explicit TypeMismatch(const std::string& what, std::string_view word = {})
      : runtime_error(what), word(word) {}

  // The text that did not fit; Read looks it up in the file to name the line. Empty if there is
  // none to show.
  std::string word;
};

void ReadInteger(const json::value& from, const TypeDescription& type, void* to) {
  // Drops the fraction, so 3.7 is read as 3. The bound lies just below 2^63, about 9.223e18, from
  // which on the cast would be undefined.
  if (from.is_double() && std::abs(from.get_double()) < 9.2e18) {
    return ReadInteger(static_cast<std::int64_t>(from.get_double()), type, to);
  }
  // Converts the value to text, because `parse` checks the range.
  std::string text;
  if (from.is_int64()) text = std::to_string(from.get_int64());
  if (from.is_uint64()) text = std::to_string(from.get_uint64());
  if (from.is_bool()) text = from.get_bool() ? "1" : "0";
  if (from.is_string()) text = View(from.get_string());
  if (!type.parse(to, text)) throw TypeMismatch(fmt::format("not a valid {}", type.name), text);
}

void ReadReal(const json::value& from, const TypeDescription& type, void* to) {
  if (from.is_number()) return type.setReal(to, from.to_number<double>());
  const std::string text = from.is_string() ? std::string(View(from.get_string())) : "";
  if (!type.parse(to, text)) throw TypeMismatch("not a number", text);
}

void ReadText(const json::value& from, std::string& to) {
  if (from.is_string()) {
    to = View(from.get_string());
  } else if (from.is_primitive()) {
    to = json::serialize(from);
  } else {
    throw TypeMismatch("not a text");
  }
}

// Reads a vector from an array without the slow text form, because models contain tens of thousands
// of them. Returns false for other values.
bool ReadVector(const json::value& from, const TypeDescription& type, void* to) {
  const std::size_t count = GetParts(type).size();
  if (!from.is_array() || count == 0 || from.get_array().size() != count) return false;
  std::array<float, 4> parts;
  for (std::size_t i = 0; i < count; ++i) {
    const json::value& part = from.get_array()[i];
    // Nothing is written to `to` before all parts have proved to be numbers, so ReadValue can
    // still try the text form.
    if (!part.is_number()) return false;
    parts[i] = part.to_number<float>();
  }
  // Relies on the vectors storing their parts as consecutive floats, as WriteValue does.
  std::memcpy(to, parts.data(), count * sizeof(float));
  return true;
}

// Brings the other forms into one comma-separated text for the type's parse function. For a
// Vector2, {"y": 2} becomes "0,2", since a missing part counts as 0 and the order comes from
// GetParts.
void ReadValue(const json::value& from, const TypeDescription& type, void* to) {
  if (ReadVector(from, type, to)) return;
  std::string text;
  if (from.is_array()) {
    for (const json::value& part : from.get_array()) {
      text += text.empty() ? "" : ",";
      text +=
          part.is_number() ? fmt::format("{}", part.to_number<double>()) : json::serialize(part);
    }
  } else if (from.is_object()) {
    for (char part : GetParts(type)) {
      const json::value* found = from.get_object().if_contains(json::string_view(&part, 1));
      text += (text.empty() ? "" : ",") + (found ? json::serialize(*found) : "0");
    }
  } else {
    ReadText(from, text);
  }
  if (!type.parse(to, text)) throw TypeMismatch(fmt::format("not a valid {}", type.name), text);
}

const FieldDescription* FindMember(const TypeDescription& type, std::string_view name) {
  // An exact name wins, so that two fields that differ only in case can both be reached.
  if (const FieldDescription* exact = type.FindField(name)) return exact;
  for (const FieldDescription& field : type.fields) {
    if (IsSameName(field.name, name)) return &field;
  }
  return nullptr;
}

// Which unknown members are allowed. Peer allows all, because servers and other versions may send
// them. The other values are for files under assets/ and correspond to those of UnknownMembers.
enum class Strictness { Peer, AuthoredWithOthers, AuthoredTop, Authored };

bool IsComment(std::string_view name) { return name.starts_with("//"); }

// Fills a value from a document by recursion over the kinds of the type. Fields that the document
// does not mention keep what they had, so callers can set defaults first. After a TypeMismatch,
// the value may be partly filled.
class Reader {
 public:
  explicit Reader(Strictness strictness) : strictness(strictness) {}

  void Read(const json::value& from, const TypeDescription& type, void* to) const {
    // null leaves the target as it is; for a Shared value, fill is not even called.
    if (from.is_null()) return;
    switch (type.kind) {
      case Kind::Bool:
      case Kind::Integer:
      case Kind::Enum:
        return ReadInteger(from, type, to);
      case Kind::Real:
        return ReadReal(from, type, to);
      case Kind::Text:
        return ReadText(from, *static_cast<std::string*>(to));
      case Kind::Value:
        return ReadValue(from, type, to);
      case Kind::List:
      case Kind::Set:
        return ReadList(from, type, to);
      case Kind::Map:
        return ReadMap(GetObject(from), type, to);
      case Kind::Record:
        return ReadRecord(GetObject(from), type, to);
      case Kind::Shared:
        return Read(from, type.element(), type.fill(to));
      // Skipped without an error; WriteRecord leaves out fields of these kinds too.
      case Kind::Reference:
      case Kind::Event:
        return;
      case Kind::Opaque:
        throw TypeMismatch(fmt::format("{} is not described", type.name));
    }
  }

  void ReadObject(const json::object& from, const TypeDescription& type, void* to) const {
    if (type.kind == Kind::Map) return ReadMap(from, type, to);
    ReadRecord(from, type, to);
  }

 private:
  static const json::object& GetObject(const json::value& from) {
    if (!from.is_object()) throw TypeMismatch("not an object");
    return from.get_object();
  }

  void ReadList(const json::value& from, const TypeDescription& type, void* to) const {
    if (!from.is_array()) throw TypeMismatch("not an array");
    const TypeDescription& elementType = type.element();
    for (const json::value& element : from.get_array()) {
      // A list element is appended first and filled in place. A set element is filled in a
      // temporary first, because its value decides where it belongs in the set.
      if (type.kind == Kind::List) {
        Read(element, elementType, type.append(to));
      } else {
        const std::unique_ptr<void, void (*)(void*)> value(elementType.create(),
                                                           elementType.destroy);
        Read(element, elementType, value.get());
        type.insert(to, value.get());
      }
    }
  }

  void ReadMap(const json::object& from, const TypeDescription& type, void* to) const {
    const TypeDescription& keyType = type.key();
    const std::unique_ptr<void, void (*)(void*)> key(keyType.create(), keyType.destroy);
    for (const auto& member : from) {
      const std::string_view name(member.key().data(), member.key().size());
      // In authored files, a name that starts with // is a comment. It must be skipped before the
      // key is parsed, or it would count as an invalid key or an entry.
      if (strictness != Strictness::Peer && IsComment(name)) continue;
      if (!keyType.parse || !keyType.parse(key.get(), name)) {
        throw TypeMismatch(fmt::format("a key that is not a valid {}", keyType.name), name);
      }
      Read(member.value(), type.element(), type.insert(to, key.get()));
    }
  }

  void ReadRecord(const json::object& object, const TypeDescription& type, void* to) const {
    // AuthoredTop covers one level: the members of this record are read with Authored. ReadMap
    // passes its strictness on, so with a map at the top, the records in it still count as top.
    const Reader below(strictness == Strictness::AuthoredTop ? Strictness::Authored : strictness);
    for (const auto& member : object) {
      const std::string_view name(member.key().data(), member.key().size());
      const FieldDescription* field = FindMember(type, name);
      if (!field && IsMistake(name, object, type))
        throw TypeMismatch(fmt::format("unknown member of {}", type.name), name);
      // Skips a member whose name differs in case if another member has the exact name.
      if (!field || (field->name != name && object.contains(field->name))) continue;
      try {
        below.Read(member.value(), field->type(), field->get(to));
      } catch (const TypeMismatch& misfit) {
        // Puts the member's name in front at each record level, so the message shows the path,
        // such as "car: speed: not a number". The word stays the same for the search in the file.
        throw TypeMismatch(fmt::format("{}: {}", name, misfit.what()), misfit.word);
      }
    }
  }

  bool IsMistake(std::string_view name, const json::object& object,
                 const TypeDescription& type) const {
    // Peer and AuthoredTop accept unknown members, Authored rejects them except for comments, and
    // AuthoredWithOthers rejects likely typos.
    if (strictness != Strictness::AuthoredWithOthers)
      return strictness == Strictness::Authored && !IsComment(name);
    // A name that differs in one letter from a missing member is probably a typo.
    return std::ranges::any_of(type.fields, [&](const FieldDescription& field) {
      // With a field named speed, sped is refused if the document has no speed, but accepted if it
      // has.
      return GetEditDistance(name, field.name) == 1 && !object.contains(field.name);
    });
  }

  Strictness strictness;
};

bool IsData(const TypeDescription& type) {
  return type.kind != Kind::Reference && type.kind != Kind::Event;
}

// Appends a value to `text` as compact JSON by recursion over the kinds of the type. Kinds without
// a case throw a logic_error; WriteRecord filters out fields that are references or events before
// they get here.
class Writer {
 public:
  explicit Writer(JsonEnums enums) : enums(enums) {}

  void Write(const TypeDescription& type, const void* value) {
    switch (type.kind) {
      case Kind::Enum:
        if (enums == JsonEnums::Names) return WriteText(type.print(value));
        text += std::to_string(type.getInteger(value));
        break;
      case Kind::Real:
        // JSON has no infinity or NaN. Reader skips the null, so the field keeps its previous
        // value on the way back.
        text += std::isfinite(type.getReal(value)) ? type.print(value) : "null";
        break;
      case Kind::Bool:
      case Kind::Integer:
        text += type.print(value);
        break;
      case Kind::Text:
        return WriteText(*static_cast<const std::string*>(value));
      case Kind::Value:
        return WriteValue(type, value);
      case Kind::List:
      case Kind::Set:
        return WriteList(type, value);
      case Kind::Map:
        return WriteMap(type, value);
      case Kind::Record:
        return WriteRecord(type, const_cast<void*>(value));
      case Kind::Shared:
        if (const void* held = type.held(value)) return Write(type.element(), held);
        text += "null";
        break;
      default:
        throw std::logic_error(fmt::format("{} is not described", type.name));
    }
  }

  std::string text;

 private:
  void WriteText(std::string_view value) {
    text += json::serialize(json::string_view(value.data(), value.size()));
  }

  void WriteValue(const TypeDescription& type, const void* value) {
    const std::string_view parts = GetParts(type);
    // Vectors become objects with members such as x and y, which ReadValue accepts; other values
    // become the text that their print function returns.
    if (parts.empty()) return WriteText(type.print(value));
    const float* numbers = static_cast<const float*>(value);
    for (std::size_t i = 0; i < parts.size(); ++i) {
      text += fmt::format("{}\"{}\":", i == 0 ? '{' : ',', parts[i]);
      Write(TypeOf<float>(), numbers + i);
    }
    text += '}';
  }

  void WriteList(const TypeDescription& type, const void* value) {
    text += '[';
    type.visit(value, [&](const void*, const void* element) {
      Separate('[');
      Write(type.element(), element);
    });
    text += ']';
  }

  void WriteMap(const TypeDescription& type, const void* value) {
    text += '{';
    type.visit(value, [&](const void* key, const void* element) {
      Separate('{');
      // JSON keys must be strings, so a number as key is printed in quotes as well.
      WriteText(type.key().print(key));
      text += ':';
      Write(type.element(), element);
    });
    text += '}';
  }

  void WriteRecord(const TypeDescription& type, void* record) {
    text += '{';
    for (const FieldDescription& field : type.fields) {
      if (!IsData(field.type())) continue;
      Separate('{');
      WriteText(field.name);
      text += ':';
      Write(field.type(), field.get(record));
    }
    text += '}';
  }

  void Separate(char opening) {
    // An opening bracket at the end means that no element has been written yet. This works because
    // finished values do not end in one: even a text ends in its closing quote.
    if (text.back() != opening) text += ',';
  }

  JsonEnums enums;
};

int CountLines(std::string_view text, std::size_t end) {
  return 1 + static_cast<int>(
                 std::count(text.begin(), text.begin() + std::min(end, text.size()), '\n'));
}

// Returns the value, or nothing with the line and reason in `problem`.
std::optional<json::value> Parse(std::string_view text, json::storage_ptr memory,
                                 std::string& problem) {
  json::parse_options options;
  options.max_depth = MaxDepth;
  json::stream_parser parser({}, options);
  parser.reset(std::move(memory));  // because the constructor's memory is not used for the value
  json::error_code error;
  const std::size_t read = parser.write_some(text.data(), text.size(), error);
  // write_some stops after one complete value, so anything left over is an error. finish then
  // reports a text that ends too early, such as {"a":1.
  if (!error && read < text.size()) error = json::error::extra_data;
  if (!error) parser.finish(error);
  if (!error) return parser.release();
  problem = fmt::format("invalid JSON in line {}: {}", CountLines(text, read), error.message());
  return std::nullopt;
}

bool Read(std::string_view text, const TypeDescription& type, void* value, Strictness strictness,
          std::string& problem) {
  if (text.size() > MaxSize) {
    problem = "too large";
    return false;
  }
  // Provides the memory of the whole document and frees it at once. It must be declared before the
  // document, which points into it and has to be destroyed first.
  json::monotonic_resource memory;
  const std::optional<json::value> document = Parse(text, &memory, problem);
  if (!document) return false;
  try {
    Reader(strictness).Read(*document, type, value);
    return true;
  } catch (const TypeMismatch& misfit) {
    problem = misfit.what();
    if (strictness != Strictness::Peer && !misfit.word.empty())
      problem += DescribeLocation(text, misfit.word);
    return false;
  }
}

}  // namespace

json::value ParseAsset(std::string_view name) {
  const std::optional<std::string> text = ReadAssetFile(name);
  // Stays if ReadAssetFile returns nothing; Parse replaces it with its own reason.
  std::string problem = "is missing";
  std::optional<json::value> document;
  // Uses the default memory instead of a local pool, because the document is returned and outlives
  // this function.
  if (text) document = Parse(*text, {}, problem);
  if (!document) throw std::runtime_error(fmt::format("{}: {}", name, problem));
  return *std::move(document);
}

void ParseAsset(std::string_view name, const TypeDescription& type, void* value,
                UnknownMembers others) {
  const std::optional<std::string> text = ReadAssetFile(name);
  std::string problem = "is missing";
  const auto strictness = others == UnknownMembers::None    ? Strictness::Authored
                          : others == UnknownMembers::AtTop ? Strictness::AuthoredTop
                                                            : Strictness::AuthoredWithOthers;
  if (text && Read(*text, type, value, strictness, problem)) return;
  throw std::runtime_error(fmt::format("{}: {}", name, problem));
}

// Turns an UnknownName thrown by the action into a runtime_error with the asset's name and the
// line of the word. The file is read just for this message, and other exceptions pass through
// unchanged.
void RunWithAssetErrors(std::string_view name, const std::function<void()>& action) {
  try {
    action();
  } catch (const UnknownName& wrong) {
    const std::string text = ReadAssetFile(name).value_or("");
    throw std::runtime_error(
        fmt::format("{}: {}{}", name, wrong.what(), DescribeLocation(text, wrong.word)));
  }
}

std::string DescribeLocation(std::string_view text, std::string_view word) {
  // Looks for the word in quotes first, so that id is not found inside "width". Words that stand
  // without quotes, such as numbers, are found by the second search. The first match counts, even
  // if the word occurs again later.
  std::size_t place = text.find(fmt::format("\"{}\"", word));
  if (place == text.npos) place = text.find(word);
  if (place == text.npos) return fmt::format(": \"{}\"", word);
  return fmt::format(": \"{}\" in line {}", word, CountLines(text, place));
}

bool ReadJson(std::string_view text, const TypeDescription& type, void* value,
              std::string& problem) {
  return Read(text, type, value, Strictness::Peer, problem);
}

// Reads an object that is already parsed, so the limits of size and depth in Read and Parse do not
// apply here.
bool ReadJson(const json::object& document, const TypeDescription& type, void* value,
              std::string& problem) {
  try {
    Reader(Strictness::Peer).ReadObject(document, type, value);
    return true;
  } catch (const TypeMismatch& misfit) {
    problem = misfit.what();
    return false;
  }
}

bool ReadAuthoredJson(std::string_view text, const TypeDescription& type, void* value,
                      std::string& problem) {
  return Read(text, type, value, Strictness::Authored, problem);
}

std::string WriteJson(const TypeDescription& type, const void* value, JsonEnums enums) {
  Writer writer(enums);
  writer.Write(type, value);
  return std::move(writer.text);
}

}  // namespace racer::engine
