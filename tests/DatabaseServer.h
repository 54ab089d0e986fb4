#pragma once

#include <sys/types.h>

#include <memory>
#include <string>

// A PostgreSQL server of the tests' own: its files and its socket lie in a temporary folder. It begins when a test
// first needs it and ends with the tests, also when these are killed.
class DatabaseServer {
 public:
  // The address of an empty database.
  static std::string NewDatabase();
  // Before the program does, if that ends in a hurry.
  static void End();
  // Where a test's cloud keeps its data: in the folder or, when the tests run with STORE=database, in a database. With
  // STORE=clouds two clouds share that, and a game meets either.
  static std::string PlaceFor(const std::string& folder);
  static bool HasTwoClouds();

  ~DatabaseServer();

 private:
  DatabaseServer();
  static std::unique_ptr<DatabaseServer>& Running();
  std::string Address() const;

  const std::string folder;
  pid_t process = 0;
  int databases = 0;
};
