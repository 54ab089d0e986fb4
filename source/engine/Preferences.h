#pragma once

#include <string>
#include <string_view>

// Small settings kept between runs. A new game or a log-out deletes all of them, so what has to
// survive that (keys, caches, the cloud session) is kept in files of its own.
namespace Preferences {

int GetInt(std::string_view key, int otherwise = 0);
float GetFloat(std::string_view key, float otherwise = 0);
std::string GetText(std::string_view key, std::string_view otherwise = {});
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);

bool Has(std::string_view key);
void Delete(std::string_view key);
void DeleteAll();
// Writes now.
void Flush();
// The engine's part of a frame: another thread writes what has changed, since a slow disk would hold up the picture.
void FlushAside();
// Forgets what was read, so that the next look reads the file of this run.
void Reload();

}  // namespace Preferences
