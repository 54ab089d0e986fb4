#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

class Object;

// What outlives an object: the word whether it still lives. Every Ref to the object shares it.
struct Life {
  Object* object = nullptr;   // none once the object was removed
  std::uint32_t refs = 0;     // references that share this word
  std::uint32_t keeps = 0;    // routines that still need the object's memory
  std::string name;           // told in the log when a dead reference is used

  void Release();
};

// Thrown when code uses a reference whose object was removed. The engine ends the hook, handler or
// routine that did it, logs the name, and the game goes on.
class DeadReference : public std::runtime_error {
 public:
  explicit DeadReference(const Life* life);
};

// Base of everything that can be referred to weakly: scene objects and components.
class Object {
 public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  // False from the moment of removal on; the memory may stay a little longer (see Keep).
  bool Alive() const { return life->object != nullptr; }
  // How the log names it: "Board/Chips/SimpleChip".
  virtual std::string Path() const { return "object"; }

  Life* GetLife() const { return life; }

 protected:
  // Makes all references test false. Called once, at removal.
  void EndLife();

 private:
  Life* life;
};

// Holds an object's memory, not its life, while something such as a running routine still reads it.
class Keep {
 public:
  Keep() = default;
  explicit Keep(const Object* object);
  Keep(Keep&& other) noexcept : life(other.life) { other.life = nullptr; }
  Keep& operator=(Keep&& other) noexcept;
  ~Keep();

 private:
  Life* life = nullptr;
};
