/*
 * Describes C++ types at run time, so that general code can read, write and copy values it knows
 * only as void pointers. TypeOf picks a class for T through types::Find and keeps one object of
 * it; container types hand out the type of their elements the same way, so nested values are
 * handled by recursion. A record lists its members to a Fields visitor in its Describe, and
 * Members is the visitor that collects them. Nothing checks a void pointer: it must point at a
 * value of exactly the type whose object is called.
 */
#pragma once

#include <concepts>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/Box.h"
#include "engine/Color.h"
#include "engine/DateTime.h"
#include "engine/EnumNames.h"
#include "engine/Ref.h"
#include "engine/Type.h"
#include "engine/Vector2.h"

// Declared ahead of its definition, because the container types below call it for their elements
// while it chooses among those same types.
template <class T>
const Type& TypeOf();

// Visits the members of a type. Each type lists them once, in Describe; loading, copying, JSON and
// XML are visitors of that list.
//   void WInfo::Describe(Fields& f) {
//     WindowBase::Describe(f);
//     f("txtTitle", txtTitle)("txtMessage", txtMessage);
//     f.Operation<&WInfo::Accept>("accept", this);     // buttons and clips can call it by name
//   }
class Fields {
 public:
  virtual ~Fields() = default;

  // The visitor gets the member's address, so what it stores is good only while the record stays
  // where it is. Returning the visitor lets calls be chained.
  template <class T>
  Fields& operator()(const char* name, T& member) {
    Field(name, TypeOf<T>(), &member);
    return *this;
  }
  // A member with a stored form of its own, such as a date in milliseconds.
  template <class T>
  Fields& operator()(const char* name, T& member, const Type& form) {
    Field(name, form, &member);
    return *this;
  }
  // Something to call by name; it may take one text, as in "OnButtonClick(close)".
  template <auto operation, class Self>
  Fields& Operation(const char* name, Self* self) {
    // The operation is a template argument, so the lambda captures nothing and converts to a plain
    // function pointer. `self` must be passed back as the object, since it is cast to Self without
    // a check.
    Operation(name, self, [](void* object, std::string_view argument) {
      auto call = [object](auto... with) { (static_cast<Self*>(object)->*operation)(with...); };
      // An operation that takes no text is called without it, and the argument is dropped.
      if constexpr (std::is_invocable_v<decltype(operation), Self*, std::string_view>) call(argument);
      else call();
    });
    return *this;
  }

 protected:
  virtual void Field(const char* name, const Type& type, void* member) = 0;
  // Does nothing by default, so visitors that care only for data needn't override it.
  virtual void Operation(const char* /*name*/, void* /*self*/, void (*/*call*/)(void*, std::string_view)) {}
};

// The members of a component or a record, by name.
struct Members final : Fields {
  // Room for 32 members at once, so that a usual list doesn't reallocate while it is filled.
  Members() { all.reserve(32); }
  struct Member {
    // A view of the name given in Describe, which must outlive this list, as a string literal
    // does.
    std::string_view name;
    const Type* type = nullptr;
    void* value = nullptr;
    explicit operator bool() const { return type != nullptr; }
  };
  Member Find(std::string_view name) const;
  void Field(const char* name, const Type& type, void* member) override { all.push_back({name, &type, member}); }

  std::vector<Member> all;
};

namespace types {

// Text forms, out of line so that headers stay light.
std::string WriteNumber(std::int64_t value);
std::string WriteNumber(double value);
std::string WriteNumber(float value);  // the shortest text that reads back the same
// False unless the whole text is one number; blanks around it don't matter.
bool ReadNumber(std::string_view text, std::int64_t& value);
bool ReadNumber(std::string_view text, double& value);
std::string Write(Vector2 value);
std::string Write(Color value);
std::string Write(const Box& value);  // left bottom right top
bool Read(std::string_view text, Vector2& value);
bool Read(std::string_view text, Color& value);
bool Read(std::string_view text, Box& value);
// The text without the blanks at its ends.
std::string_view Trim(std::string_view text);
// The target itself if it fits, otherwise the first fitting component of a scene object, otherwise
// null.
Object* FindOn(Object* target, const std::function<bool(Object*)>& fits);

// Gives one of the abstract type classes typed access to the value behind a void pointer, and
// copying by T's own assignment. What a copy shares with its source therefore depends on T.
template <class T, class Base>
class Plain : public Base {
 public:
  using Base::Base;
  void Assign(void* to, const void* from) const override { Value(to) = Value(from); }

 protected:
  static T& Value(void* value) { return *static_cast<T*>(value); }
  static const T& Value(const void* value) { return *static_cast<const T*>(value); }
};

class BoolType final : public Plain<bool, ScalarType> {
 public:
  BoolType() : Plain(Kind::Bool) {}
  std::string Write(const void* value) const override { return Value(value) ? "True" : "False"; }
  bool Read(void* value, std::string_view text) const override;
};

// Integers are converted through 64 bits and the others through double, so a few text functions
// serve the various number types.
template <class T>
class NumberType final : public Plain<T, ScalarType> {
  using Wide = std::conditional_t<std::is_integral_v<T>, std::int64_t, double>;

 public:
  NumberType() : Plain<T, ScalarType>(std::is_integral_v<T> ? Type::Kind::Int : Type::Kind::Float) {}
  std::string Write(const void* value) const override {
    // A float is written as a float: 0.1f gives "0.1", but widened to double it would give
    // "0.10000000149011612".
    if constexpr (std::is_same_v<T, float>) return WriteNumber(this->Value(value));
    else return WriteNumber(static_cast<Wide>(this->Value(value)));
  }
  bool Read(void* value, std::string_view text) const override {
    Wide wide;
    if (!ReadNumber(text, wide)) return false;
    // A number that T can't hold is refused, not cut off: 300 for a std::uint8_t would otherwise
    // become 44.
    if constexpr (std::is_integral_v<T>)
      if (!std::in_range<T>(wide)) return false;
    this->Value(value) = static_cast<T>(wide);
    return true;
  }
};

class TextType final : public Plain<std::string, ScalarType> {
 public:
  TextType() : Plain(Kind::Text) {}
  std::string Write(const void* value) const override { return Value(value); }
  bool Read(void* value, std::string_view text) const override {
    Value(value) = text;
    return true;
  }
};

// For types with Write and Read functions of their own in this namespace; a further type needs
// both overloads and a case of Find below.
template <class T>
class PlainType final : public Plain<T, ScalarType> {
 public:
  PlainType() : Plain<T, ScalarType>(Type::Kind::Plain) {}
  // The namespace is spelled out because the member functions of the same name hide the free ones.
  std::string Write(const void* value) const override { return types::Write(this->Value(value)); }
  bool Read(void* value, std::string_view text) const override { return types::Read(text, this->Value(value)); }
};

class DateType final : public Plain<DateTime, ScalarType> {
 public:
  DateType() : Plain(Kind::Date) {}
  std::string Write(const void* value) const override { return Value(value).Iso(); }
  bool Read(void* value, std::string_view text) const override { return DateTime::ParseIso(text, Value(value)); }
};

// The text form is the member's exact name, upper and lower case included. A number without a name
// is written as empty text, while Number and SetNumber carry it unchanged.
template <class T>
class EnumTypeOf final : public Plain<T, EnumType> {
 public:
  std::string Write(const void* value) const override { return std::string(EnumName(this->Value(value))); }
  bool Read(void* value, std::string_view text) const override {
    for (auto [number, name] : EnumMembers<T>())
      if (name == text) {
        this->Value(value) = static_cast<T>(number);
        return true;
      }
    return false;
  }
  std::int64_t Number(const void* value) const override { return static_cast<std::int64_t>(this->Value(value)); }
  void SetNumber(void* value, std::int64_t number) const override { this->Value(value) = static_cast<T>(number); }
};

template <class T>
class ListTypeOf final : public Plain<T, ListType> {
 public:
  const Type& Element() const override { return TypeOf<typename T::value_type>(); }
  bool HasReferences() const override { return Element().HasReferences(); }
  std::size_t Count(const void* list) const override { return this->Value(list).size(); }
  void Resize(void* list, std::size_t count) const override {
    // Types without resize, such as std::array, keep their length; callers compare Count with what
    // they asked for.
    if constexpr (requires(T t) { t.resize(count); }) this->Value(list).resize(count);
  }
  void ForEach(void* list, const std::function<void(std::size_t, void*)>& visit) const override {
    std::size_t index = 0;
    // std::vector<bool> has no elements to point at.
    for (auto&& element : this->Value(list)) {
      if constexpr (std::is_same_v<T, std::vector<bool>>) {
        // The visitor gets a copy that is written back once it returns, so here it must not keep
        // the pointer beyond its call.
        bool flag = element;
        visit(index++, &flag);
        element = flag;
      } else {
        visit(index++, &element);
      }
    }
  }
};

template <class T>
class MapTypeOf final : public Plain<T, MapType> {
  using Key = std::remove_const_t<typename T::value_type::first_type>;
  // Keys are written and read as text, so the key type must be one whose type object is a
  // ScalarType, such as a number, a text or an enumeration.
  static const ScalarType& KeyType() { return static_cast<const ScalarType&>(TypeOf<Key>()); }

 public:
  const Type& Element() const override { return TypeOf<typename T::mapped_type>(); }
  bool HasReferences() const override { return Element().HasReferences(); }
  // Takes a const map but hands out its values as changeable, so that one function serves readers
  // and writers.
  void ForEach(const void* map, const std::function<void(const std::string&, void*)>& visit) const override {
    for (auto& [key, value] : this->Value(const_cast<void*>(map))) visit(KeyType().Write(&key), &value);
  }
  // A key that exists gives its present value, a new one a default value. Text that isn't a key
  // gives null and leaves the map as it was.
  void* Insert(void* map, std::string_view text) const override {
    Key key{};
    if (!KeyType().Read(&key, text)) return nullptr;
    return &this->Value(map)[key];
  }
  void Clear(void* map) const override { this->Value(map).clear(); }
};

template <class T>
class OptionalTypeOf final : public Plain<T, OptionalType> {
  using Inner = std::remove_reference_t<decltype(*std::declval<T&>())>;
  // Tells a shared pointer from an optional that holds its value itself; the two are filled and
  // copied differently.
  static constexpr bool shared = std::is_same_v<T, std::shared_ptr<Inner>>;

 public:
  const Type& Element() const override { return TypeOf<Inner>(); }
  // A shared pointer counts as a reference whatever it points at: Assign copies the pointer, and
  // both sides then share one object.
  bool HasReferences() const override { return shared || Element().HasReferences(); }
  bool IsShared() const override { return shared; }
  void* Inside(const void* value) const override {
    auto& optional = this->Value(const_cast<void*>(value));
    return optional ? &*optional : nullptr;
  }
  // Puts a new default value in place of the old one, and returns its address. Other holders of a
  // shared pointer keep the old object.
  void* Fill(void* value) const override {
    if constexpr (shared) this->Value(value) = std::make_shared<Inner>();
    else this->Value(value).emplace();
    return Inside(value);
  }
  void Clear(void* value) const override { this->Value(value).reset(); }
};

template <class T>
class RecordTypeOf final : public Plain<T, RecordType> {
 public:
  // The members are known only through Describe, which needs a record to run on, so the answer
  // here is true even for a record without references.
  bool HasReferences() const override { return true; }
  void Describe(void* record, Fields& fields) const override { this->Value(record).Describe(fields); }
};

template <class T>
class ReferenceTypeOf final : public Plain<Ref<T>, ReferenceType> {
 public:
  Object* Target(const void* reference) const override {
    T* target = this->Value(reference).Get();
    // T may be an interface that doesn't derive from Object; the object behind it is then found by
    // dynamic_cast.
    if constexpr (std::is_convertible_v<T*, Object*>) return target;
    else return dynamic_cast<Object*>(target);
  }
  // Null clears the reference and succeeds. A target that neither is a T nor has such a component
  // clears it as well, but returns false.
  bool SetTarget(void* reference, Object* target) const override {
    Object* found = FindOn(target, [](Object* object) { return dynamic_cast<T*>(object) != nullptr; });
    this->Value(reference) = dynamic_cast<T*>(found);
    return found || !target;
  }
};

template <class T>
class AssetTypeOf final : public Plain<const T*, AssetType> {
 public:
  std::string Name(const void* asset) const override {
    return this->Value(asset) ? std::string(this->Value(asset)->name) : std::string();
  }
  // An empty name means no asset and succeeds. A name for which T::Find gives null leaves null
  // behind and returns false.
  bool Find(void* asset, std::string_view name) const override {
    this->Value(asset) = name.empty() ? nullptr : T::Find(name);
    return name.empty() || this->Value(asset);
  }
};

template <class T>
concept Described = requires(T t, Fields& f) { t.Describe(f); };
template <class T>
concept MapLike = requires { typename T::mapped_type; };
template <class T>
concept OptionalLike = requires(T t) { t.reset(); *t; };
// Also true of std::string and of maps with number keys, where t[0] looks up a key; the cases of
// Find below keep these apart.
template <class T>
concept ListLike = requires(T t) { t.size(); t[0]; };

// Chooses the type class for T. It has no general definition, so a type that fits no case fails to
// compile. Full specializations win over the constrained ones, which is why std::string becomes a
// text and not a list.
template <class T>
struct Find;
template <>
struct Find<bool> { using Result = BoolType; };
template <class T>
  requires(std::is_arithmetic_v<T> && !std::is_same_v<T, bool>)
struct Find<T> { using Result = NumberType<T>; };
template <>
struct Find<std::string> { using Result = TextType; };
template <>
struct Find<Vector2> { using Result = PlainType<Vector2>; };
template <>
struct Find<Box> { using Result = PlainType<Box>; };
template <>
struct Find<Color> { using Result = PlainType<Color>; };
template <>
struct Find<DateTime> { using Result = DateType; };
template <class T>
  requires std::is_enum_v<T>
struct Find<T> { using Result = EnumTypeOf<T>; };
template <class T>
struct Find<Ref<T>> { using Result = ReferenceTypeOf<T>; };
// A pointer to const is taken as an asset, so its class needs a static Find by name and a member
// `name`.
template <class T>
struct Find<const T*> { using Result = AssetTypeOf<T>; };
template <Described T>
struct Find<T> { using Result = RecordTypeOf<T>; };
// A type with Describe is a record even if it looks like a container too; without this condition
// two cases would match and the choice would be ambiguous.
template <MapLike T>
  requires(!Described<T>)
struct Find<T> { using Result = MapTypeOf<T>; };
template <OptionalLike T>
  requires(!Described<T>)
struct Find<T> { using Result = OptionalTypeOf<T>; };
template <ListLike T>
  requires(!Described<T> && !MapLike<T>)
struct Find<T> { using Result = ListTypeOf<T>; };

}  // namespace types

template <class T>
const Type& TypeOf() {
  // One object for each T, made at the first call, so pointers to it, as Members keeps them, stay
  // good after the call.
  static const typename types::Find<T>::Result type;
  return type;
}
