#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Conditions are written as texts in tables and remote data: "game_level:>= 7". In a list all must
// hold; one text may offer alternatives: "timestamp:<= 10//timestamp:>= 20".
namespace Utilities {

// `room` is the one that the caller asks about. Throws for a text that can't be read; an unknown key
// never holds.
bool CheckRequirements(int room, std::string_view requirement);
bool CheckRequirements(int room, const std::vector<std::string>& requirements);
// The first that doesn't hold.
std::optional<std::string> GetNotPassedRequirement(const std::vector<std::string>& requirements, int room);
// Why one of them can't be read; empty when all can.
std::string FaultOf(const std::vector<std::string>& requirements);

// By "=", ">", "<", ">=", "<=" or "!="; throws for others.
bool CompareIntByStringOperator(int a, int b, std::string_view comparison);
bool CompareLongByStringOperator(std::int64_t a, std::int64_t b, std::string_view comparison);
// By "even" or "odd".
bool CompareIntByStringOperator(int value, std::string_view parity);

}  // namespace Utilities
