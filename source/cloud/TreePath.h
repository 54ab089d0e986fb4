#pragma once

#include <string>
#include <string_view>
#include <vector>

// Paths of the JSON tree: segments between slashes, where empty ones don't count: "//a/b/" is "a/b".
namespace TreePath {

constexpr std::size_t longest = 768, deepest = 32;

// Throws a Refusal when the path is too long or too deep, holds control characters or is no UTF-8.
std::string Clean(std::string_view path);
std::vector<std::string_view> Split(std::string_view cleanPath);
// The first segments of a clean path.
std::string First(std::string_view path, std::size_t count);
std::string Join(std::string_view path, std::string_view below);
// Whether a child of that name may be one of a list.
bool IsPlace(std::string_view name);
// Whether the node `inner` is `outer` or lies below it.
bool IsWithin(std::string_view inner, std::string_view outer);
// Whether a path has a form such as "tournament/*/players/$uid/rank", where "*" is any name and "$uid" the
// player. Gives what stands for each "*", if wanted.
bool Fits(std::string_view path, std::string_view form, std::string_view player,
          std::vector<std::string>* names = nullptr);

// Whether a path leads to nodes of a form, into one or towards them: both agree as far as they go.
bool IsOnWay(const std::vector<std::string_view>& path, const std::vector<std::string_view>& form);

}  // namespace TreePath
