#pragma once

#include <chrono>
#include <cstddef>

// What one player may ask of a cloud, so that others never wait for it. A whole record and the picture of a
// room fit well.
namespace Limits {

// Bytes in which the head of a request has to fit, and that of its answer. Each connection keeps them.
constexpr std::size_t head = 8 << 10;

// Bodies of requests, in bytes.
constexpr std::size_t strangersBody = 16 << 10;  // without a token
constexpr std::size_t body = 2 << 20;

// Parts in which a body may come, and how many bytes each further one has to bring. Each costs time, and a game's are
// as large as the network allows.
constexpr std::size_t parts = 100, part = 100;

// Bytes of all that is on its way, in and out. Packages don't count: all who fetch one share it.
constexpr std::size_t held = 128 << 20;

// Passwords that wait for their check.
constexpr std::size_t guesses = 100;

// Values that one request may read and write in all; written ones count twice, and long texts as several. The record of
// a player of a whole year has some 2,000.
constexpr std::size_t request = 100'000;

// Values in one write by a player, and in one answer; and the places that one write names.
constexpr std::size_t written = 30'000, read = 50'000, places = 5000;

// What other players' games read: bytes of a text, texts of a list, values of a letter, friend or line of a chat, and
// values and bytes of a public profile, of which real ones have some thirty.
constexpr std::size_t text = 1000, list = 100, entry = 500, profile = 2000, profileBytes = 60'000;

// Of a stream: for each kind what it may register, in how many bytes at once and in all, and the text that it leaves
// unread. Games listen to some twenty nodes.
constexpr std::size_t registered = 50, wishes = 100'000, listening = 5000, name = 100, unread = 4 << 20;

// For a whole request, however it trickles in.
constexpr std::chrono::seconds toAsk(20);

}  // namespace Limits
