#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

class Fields;
class Object;

// What the engine knows of a member's type: enough to load it from a template, to copy it, and to
// write and read it as JSON or XML. Each kind below has one class; TypeOf<T>() in Fields.h finds it.
class Type {
 public:
  enum class Kind { Bool, Int, Float, Text, Enum, Plain, Date, List, Map, Optional, Record, Reference, Asset, Json };

  explicit Type(Kind kind) : kind(kind) {}
  virtual ~Type() = default;

  virtual void Assign(void* to, const void* from) const = 0;
  // True when a copied value may still lead to the objects of the original.
  virtual bool HasReferences() const { return false; }

  const Kind kind;
};

// Anything that stands in one piece of text: numbers, texts, enumerations, points, colours, dates.
// The text of Kind::Json is a piece of JSON: for members with a stored form of their own.
class ScalarType : public Type {
 public:
  using Type::Type;
  virtual std::string Write(const void* value) const = 0;
  // False when the text is none of this type; the value then stays.
  virtual bool Read(void* value, std::string_view text) const = 0;
};

class EnumType : public ScalarType {
 public:
  EnumType() : ScalarType(Kind::Enum) {}
  virtual std::int64_t Number(const void* value) const = 0;
  virtual void SetNumber(void* value, std::int64_t number) const = 0;
};

class ListType : public Type {
 public:
  ListType() : Type(Kind::List) {}
  virtual const Type& Element() const = 0;
  virtual std::size_t Count(const void* list) const = 0;
  virtual void Resize(void* list, std::size_t count) const = 0;
  // Visits the elements; they may be changed there.
  virtual void ForEach(void* list, const std::function<void(std::size_t index, void* element)>& visit) const = 0;
};

class MapType : public Type {
 public:
  MapType() : Type(Kind::Map) {}
  virtual const Type& Element() const = 0;
  virtual void ForEach(const void* map,
                       const std::function<void(const std::string& key, void* value)>& visit) const = 0;
  // The value of a key, made if it is new; none when the key is no key of this map.
  virtual void* Insert(void* map, std::string_view key) const = 0;
  virtual void Clear(void* map) const = 0;
};

// A value that may be absent: std::optional, or std::shared_ptr, which several members can share.
class OptionalType : public Type {
 public:
  OptionalType() : Type(Kind::Optional) {}
  virtual const Type& Element() const = 0;
  virtual void* Inside(const void* value) const = 0;
  virtual void* Fill(void* value) const = 0;
  virtual void Clear(void* value) const = 0;
  // True for std::shared_ptr: a deep copy must keep the sharing.
  virtual bool IsShared() const { return false; }
};

class RecordType : public Type {
 public:
  RecordType() : Type(Kind::Record) {}
  virtual void Describe(void* record, Fields& fields) const = 0;
};

// A Ref to a scene object or a component.
class ReferenceType : public Type {
 public:
  ReferenceType() : Type(Kind::Reference) {}
  bool HasReferences() const override { return true; }
  virtual Object* Target(const void* reference) const = 0;
  // Takes an object, or the first fitting component on it. False when nothing fits.
  virtual bool SetTarget(void* reference, Object* target) const = 0;
};

// A loaded thing that is known by name and lives as long as the program: sprite, sound, font, clip.
class AssetType : public Type {
 public:
  AssetType() : Type(Kind::Asset) {}
  virtual std::string Name(const void* asset) const = 0;
  // False when there is none of that name. An empty name means none.
  virtual bool Find(void* asset, std::string_view name) const = 0;
};
