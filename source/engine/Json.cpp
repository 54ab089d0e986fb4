/*
 * Turns values into JSON text and back, guided by the kind of their Type. Writing appends straight
 * to one string, with WriteValue calling itself for whatever lies inside. Reading first builds a
 * whole tree of Nodes, which ReadValue then walks together with the type. Faults travel as
 * std::invalid_argument, gather the path to the bad value on their way up, and become a returned
 * text in Json::Read.
 */
#include "engine/Json.h"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/JsonText.h"

namespace {

// --- Writing

void Quote(std::string& json, std::string_view text) {
  // Printable ASCII without quotes and backslashes goes the short way. The rest is escaped by the
  // library, which with this handler replaces bytes that aren't UTF-8 instead of throwing. The
  // unsigned parameter keeps bytes above 127 from counting as negative.
  const auto isPlain = [](unsigned char c) { return c >= ' ' && c < 127 && c != '"' && c != '\\'; };
  if (std::all_of(text.begin(), text.end(), isPlain))
    json.append(1, '"').append(text).append(1, '"');
  else
    json += nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

void WriteValue(std::string& json, const Type& type, const void* value);

struct RecordWriter final : Fields {
  explicit RecordWriter(std::string& json) : json(json) {}
  void Field(const char* name, const Type& type, void* member) override {
    json += std::exchange(separator, ',');
    Quote(json, name);
    json += ':';
    WriteValue(json, type, member);
  }
  std::string& json;
  // Stands before the next member: first the opening brace, then commas. If it's still the brace
  // after Describe, nothing was written, and WriteValue adds both braces.
  char separator = '{';
};

void WriteList(std::string& json, const ListType& type, const void* list) {
  json += '[';
  type.ForEach(const_cast<void*>(list), [&](std::size_t i, void* element) {
    if (i) json += ',';
    WriteValue(json, type.Element(), element);
  });
  json += ']';
}

void WriteMap(std::string& json, const MapType& type, const void* map) {
  json += '{';
  type.ForEach(map, [&](const std::string& key, void* value) {
    // No complete JSON value ends in an opening brace, so this holds back the comma only before
    // the first member.
    if (json.back() != '{') json += ',';
    Quote(json, key);
    json += ':';
    WriteValue(json, type.Element(), value);
  });
  json += '}';
}

void WriteValue(std::string& json, const Type& type, const void* value) {
  switch (type.kind) {
    case Type::Kind::Bool: json += *static_cast<const bool*>(value) ? "true" : "false"; break;
    case Type::Kind::Int:
    // What such a type writes goes in without quotes, so it has to be complete JSON by itself.
    case Type::Kind::Json: json += static_cast<const ScalarType&>(type).Write(value); break;
    case Type::Kind::Float: {
      // JSON has no text for what is no number.
      const std::string number = static_cast<const ScalarType&>(type).Write(value);
      // The text of a number ends in a digit, as in 1.5 or 1e+20, while inf and nan end in a
      // letter and become 0.
      json += std::isdigit(static_cast<unsigned char>(number.back())) ? number : "0";
      break;
    }
    case Type::Kind::Enum: json += std::to_string(static_cast<const EnumType&>(type).Number(value)); break;
    case Type::Kind::Text:
    case Type::Kind::Plain:
    case Type::Kind::Date: Quote(json, static_cast<const ScalarType&>(type).Write(value)); break;
    case Type::Kind::List: WriteList(json, static_cast<const ListType&>(type), value); break;
    case Type::Kind::Map: WriteMap(json, static_cast<const MapType&>(type), value); break;
    case Type::Kind::Optional: {
      const auto& optional = static_cast<const OptionalType&>(type);
      const void* inside = optional.Inside(value);
      if (inside)
        WriteValue(json, optional.Element(), inside);
      else
        json += "null";
      break;
    }
    case Type::Kind::Record: {
      RecordWriter writer(json);
      static_cast<const RecordType&>(type).Describe(const_cast<void*>(value), writer);
      json += writer.separator == '{' ? "{}" : "}";
      break;
    }
    case Type::Kind::Asset: {
      const std::string name = static_cast<const AssetType&>(type).Name(value);
      if (name.empty())
        json += "null";
      else
        Quote(json, name);
      break;
    }
    case Type::Kind::Reference: json += "null"; break;  // objects have no stored form
  }
}

// --- Reading: first into a tree that keeps the order of members, then from there into the types.

struct Node {
  enum class Kind { Null, Bool, Number, Text, List, Map };
  Kind kind = Kind::Null;
  std::string key;           // of a map's member
  std::string text;          // numbers as they stand
  std::vector<Node> inside;  // of lists and maps
};

// Receives the parser's events and hangs each value into the innermost open list or map, or makes
// it the root if none is open. Returning false from an event stops the parser, and error then
// holds the reason.
class TreeBuilder final : public nlohmann::json_sax<nlohmann::json> {
 public:
  Node root;
  std::string error;

  bool null() override { return Add(Node::Kind::Null); }
  bool boolean(bool value) override { return Add(Node::Kind::Bool, value ? "true" : "false"); }
  bool number_integer(std::int64_t value) override { return Add(Node::Kind::Number, std::to_string(value)); }
  bool number_unsigned(std::uint64_t value) override { return Add(Node::Kind::Number, std::to_string(value)); }
  // Keeps the digits and not the double, so that the target type does the only conversion. Whole
  // numbers too large for 64 bits arrive here too.
  bool number_float(double, const std::string& text) override { return Add(Node::Kind::Number, text); }
  bool string(std::string& text) override { return Add(Node::Kind::Text, std::move(text)); }
  bool binary(nlohmann::json::binary_t&) override { return false; }
  bool start_array(std::size_t) override { return Open(Node::Kind::List); }
  bool start_object(std::size_t) override { return Open(Node::Kind::Map); }
  bool end_array() override { return Close(); }
  bool end_object() override { return Close(); }
  bool key(std::string& text) override {
    nextKey = std::move(text);
    return true;
  }
  bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& what) override {
    error = what.what();
    return false;
  }

 private:
  bool Add(Node::Kind kind, std::string text = {}) {
    Node* place = &root;
    // Growth may move the siblings already inside, but those are closed, and last is set anew
    // below.
    if (!open.empty()) place = &open.back()->inside.emplace_back();
    *place = {kind, std::exchange(nextKey, {}), std::move(text), {}};
    last = place;
    return true;
  }
  bool Open(Node::Kind kind) {
    Add(kind);
    open.push_back(last);
    // Reading and WriteNode go one call deeper per level, so this limits the stack they need. 200
    // open levels pass, the next one fails.
    if (open.size() <= 200) return true;
    error = "nested too deeply";
    return false;
  }
  bool Close() {
    open.pop_back();
    return true;
  }

  std::vector<Node*> open;  // each the last one inside the one before, so none of them moves
  Node* last = nullptr;
  std::string nextKey;
};

Node Parse(std::string_view json) {
  TreeBuilder builder;
  if (!nlohmann::json::sax_parse(json.begin(), json.end(), &builder)) throw std::invalid_argument(builder.error);
  return std::move(builder.root);
}

// Turns a part of the tree back into text for types that read JSON themselves. Spaces between
// values are gone, but the order of members stays.
void WriteNode(std::string& json, const Node& node) {
  const bool isMap = node.kind == Node::Kind::Map;
  switch (node.kind) {
    case Node::Kind::Null: json += "null"; break;
    case Node::Kind::Text: Quote(json, node.text); break;
    case Node::Kind::Bool:
    case Node::Kind::Number: json += node.text; break;
    case Node::Kind::List:
    case Node::Kind::Map:
      json += isMap ? '{' : '[';
      for (const Node& inside : node.inside) {
        if (&inside != node.inside.data()) json += ',';
        if (isMap) {
          Quote(json, inside.key);
          json += ':';
        }
        WriteNode(json, inside);
      }
      json += isMap ? '}' : ']';
  }
}

void ReadValue(const Node& node, const Type& type, void* value);

// Reads one part of a value; an error then tells where it was.
void ReadPart(const std::string& name, const Node& node, const Type& type, void* value) {
  try {
    ReadValue(node, type, value);
  } catch (const std::invalid_argument& error) {
    // Puts the path together from the inside out. A message from Expect starts with a space and
    // follows the name directly: a bad third element of items becomes "2 should be a number", then
    // "items.2 should be a number".
    throw std::invalid_argument(name + (std::string_view(error.what()).starts_with(' ') ? "" : ".") + error.what());
  }
}

struct RecordReader final : Fields {
  explicit RecordReader(const std::vector<Node>& members) : members(members) {}
  void Field(const char* name, const Type& type, void* member) override {
    // Members mostly stand in the order in which they are described.
    for (std::size_t i = 0; i < members.size(); ++i) {
      // Starts behind the last hit: after a in a, b, c, next is 1 and b is found at once. The
      // search wraps round, so other orders work too, and a missing name leaves next alone. Of
      // equal keys, the first one met counts.
      const std::size_t at = (next + i) % members.size();
      if (members[at].key != name) continue;
      next = at + 1;
      // A record can't be null: it then stays as if it was missing.
      if (members[at].kind == Node::Kind::Null && type.kind == Type::Kind::Record) return;
      return ReadPart(name, members[at], type, member);
    }
  }
  const std::vector<Node>& members;
  std::size_t next = 0;
};

void Expect(bool isRight, const char* what) {
  if (!isRight) throw std::invalid_argument(std::string(" should be ") + what);
}

void ReadScalar(const Node& node, Node::Kind kind, const ScalarType& type, void* value, const char* what) {
  // The kind is checked first, so a node of the wrong kind never reaches Read and the value stays
  // as it was.
  Expect(node.kind == kind && type.Read(value, node.text), what);
}

void ReadList(const Node& node, const ListType& type, void* list) {
  // Emptied first so that the elements are made anew; otherwise members missing from the JSON
  // would keep the values of old elements.
  type.Resize(list, 0);
  type.Resize(list, node.inside.size());
  type.ForEach(list, [&](std::size_t i, void* element) {
    if (i < node.inside.size()) ReadPart(std::to_string(i), node.inside[i], type.Element(), element);
  });
}

// Stores turn a map with small whole keys into a list, with null where a key is missing.
void ReadMap(const Node& node, const MapType& type, void* map) {
  const bool isList = node.kind == Node::Kind::List;
  type.Clear(map);
  for (std::size_t i = 0; i < node.inside.size(); ++i) {
    const Node& inside = node.inside[i];
    // The list [null, 5, null, 7] gives the keys 1 and 3. In an object, null isn't skipped but
    // read as the element type takes it.
    if (isList && inside.kind == Node::Kind::Null) continue;
    const std::string key = isList ? std::to_string(i) : inside.key;
    void* value = type.Insert(map, key);
    Expect(value, ("without the key " + key).c_str());
    ReadPart(key, inside, type.Element(), value);
  }
}

// What null does depends on the kind: texts read it as empty, lists and maps lose their elements,
// optionals are cleared. Booleans, numbers, enumerations, plain values and dates refuse it.
void ReadValue(const Node& node, const Type& type, void* value) {
  using Kind = Node::Kind;
  const bool isNull = node.kind == Kind::Null;
  switch (type.kind) {
    case Type::Kind::Bool:
      return ReadScalar(node, Kind::Bool, static_cast<const ScalarType&>(type), value, "true or false");
    case Type::Kind::Int:
      return ReadScalar(node, Kind::Number, static_cast<const ScalarType&>(type), value, "a whole number in range");
    case Type::Kind::Float:
      return ReadScalar(node, Kind::Number, static_cast<const ScalarType&>(type), value, "a number");
    case Type::Kind::Text:
      if (isNull) return void(static_cast<const ScalarType&>(type).Read(value, {}));
      return ReadScalar(node, Kind::Text, static_cast<const ScalarType&>(type), value, "a text");
    case Type::Kind::Plain:
    case Type::Kind::Date:
      return ReadScalar(node, Kind::Text, static_cast<const ScalarType&>(type), value, "the text of such a value");
    case Type::Kind::Enum: {
      const auto& enumeration = static_cast<const EnumType&>(type);
      std::int64_t number;
      if (node.kind != Kind::Number)
        return ReadScalar(node, Kind::Text, enumeration, value, "a number or a known name");
      Expect(types::ReadNumber(node.text, number), "a whole number");
      return enumeration.SetNumber(value, number);
    }
    case Type::Kind::List:
      Expect(isNull || node.kind == Kind::List, "a list");
      return ReadList(node, static_cast<const ListType&>(type), value);
    case Type::Kind::Map:
      Expect(isNull || node.kind == Kind::List || node.kind == Kind::Map, "an object");
      return ReadMap(node, static_cast<const MapType&>(type), value);
    case Type::Kind::Optional: {
      const auto& optional = static_cast<const OptionalType&>(type);
      if (isNull) return optional.Clear(value);
      return ReadValue(node, optional.Element(), optional.Fill(value));
    }
    case Type::Kind::Record: {
      // null fails here for the outermost value or an element of a list; for a member,
      // RecordReader has passed over it before.
      Expect(node.kind == Kind::Map, "an object");
      RecordReader reader(node.inside);
      return static_cast<const RecordType&>(type).Describe(value, reader);
    }
    case Type::Kind::Asset:
      Expect(isNull || node.kind == Kind::Text, "a name");
      // The node of a null has no text, so the type is asked for the empty name, the counterpart
      // of writing null for it.
      Expect(static_cast<const AssetType&>(type).Find(value, node.text), "a known name");
      return;
    case Type::Kind::Json: {
      // The type gets its part of the document as text again and decides itself what it accepts;
      // null arrives as the word null.
      std::string json;
      WriteNode(json, node);
      return Expect(static_cast<const ScalarType&>(type).Read(value, json), "in another form");
    }
    // Whatever stands there is passed over, and the value keeps what it had.
    case Type::Kind::Reference: return;
  }
}

// --- Forms of their own

class JsonTextType final : public types::Plain<JsonText, ScalarType> {
 public:
  JsonTextType() : Plain(Kind::Json) {}
  std::string Write(const void* value) const override { return Value(value).json; }
  bool Read(void* value, std::string_view json) const override {
    if (!Json::IsValid(json)) return false;
    Value(value).json = json;
    return true;
  }
};

// Uses the kind Json so that the number is written without quotes and null reaches Read; as a Date
// it would be quoted, and null refused.
class MillisecondsType final : public types::Plain<DateTime, ScalarType> {
 public:
  MillisecondsType() : Plain(Kind::Json) {}
  // A date that was never set is written as the epoch.
  std::string Write(const void* value) const override {
    return std::to_string(Value(value).ticks ? Value(value).UnixMilliseconds() : 0);
  }
  bool Read(void* value, std::string_view json) const override {
    std::int64_t milliseconds = 0;
    const bool isNull = json == "null";
    if (!isNull && !types::ReadNumber(json, milliseconds)) return false;
    // null leaves milliseconds at 0 and so gives the epoch too, but marked as Unspecified below.
    Value(value) = DateTime::FromUnixMilliseconds(milliseconds);
    if (isNull) Value(value).kind = DateTime::Kind::Unspecified;
    return true;
  }
};

}  // namespace

template <>
const Type& TypeOf<JsonText>() {
  static const JsonTextType type;
  return type;
}

namespace Json {

static const MillisecondsType millisecondsType;
const Type& milliseconds = millisecondsType;

std::string Write(const Type& type, const void* value) {
  std::string json;
  WriteValue(json, type, value);
  return json;
}

std::string Read(std::string_view json, const Type& type, void* value) {
  try {
    // The tree is complete before the first value is set, so broken JSON changes nothing. A value
    // of the wrong form is noticed only on the way, after earlier members were read.
    ReadValue(Parse(json), type, value);
    return {};
  } catch (const std::invalid_argument& error) {
    return error.what();
  }
}

std::string Quote(std::string_view text) {
  std::string json;
  ::Quote(json, text);
  return json;
}

bool IsValid(std::string_view json) { return nlohmann::json::accept(json); }

}  // namespace Json
