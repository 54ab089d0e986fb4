/*
 * Plays one player against a cloud that may fail to answer or drop a stream, and keeps its own
 * account of what the cloud has accepted. Insist repeats a request until its outcome is settled,
 * with IsOpen renewing the token or the stream on the way. The tallies of saves, streams, hearts
 * and prizes grow with the answers, and Compare holds them against what the cloud has stored.
 * SignUp comes first, since the rest needs its id and token.
 */
#include "SimulatedGame.h"

#include <unistd.h>

#include <algorithm>

using nlohmann::json;

// --- Asking

std::string SimulatedGame::Headers() {
  // Each call raises the turn, so a repeated request goes out with a new number.
  return "Authorization: Bearer " + token + "\r\nStream: " + streamId + "\r\nTurn: " + std::to_string(++turn) + "\r\n";
}

// More than a test: a 401 asks for a new token, a 410 opens a new stream. True means the request
// is to be sent again; a 200 or 403 settles it.
bool SimulatedGame::IsOpen(const Answer& answer) {
  if (answer.status == 401)
    if (const Answer renewed = line.Ask("POST", "/accounts/renew", {{"secret", secret}}); renewed.status == 200)
      token = renewed.body["token"];
  if (answer.status == 410) Connect();
  const bool isOpen = answer.status == 0 || answer.status == 401 || answer.status == 410 || answer.status >= 500;
  if (isOpen) usleep(20'000);
  return isOpen;
}

SimulatedGame::Answer SimulatedGame::Insist(const std::string& method, const std::string& path, const json& body) {
  Answer answer;
  do answer = line.Ask(method, path, body, Headers());
  while (IsOpen(answer));
  return answer;
}

// --- The stream

void SimulatedGame::Connect() {
  const std::string begin = "\"stream\":\"";
  for (heard.clear(); heard.find(begin) == heard.npos;) {
    stream.Close();
    heard.clear();
    stream.Send("GET", "/events", {}, "Stream: " + streamId + "\r\n");
    while (stream.Hear(heard) && heard.find(begin) == heard.npos);
  }
  streamId = heard.substr(heard.find(begin) + begin.size(), 32);
  turn = 0;
  // The mark for the stream's end is numbered by streams, which grows only on a 200. So a stream
  // whose wish got no answer leaves its number to the next, and after 3 counted streams the marks
  // are 0, 1 and 2.
  const json wish{{"listen", {{"news", {{"path", Home() + "/social/a"}}}}},
                  {"atEnd", {{Home() + "/private/ends/" + std::to_string(streams), true}}}};
  const Answer answer = line.Ask("POST", "/events/" + streamId, wish, Headers());
  if (answer.status == 200)
    ++streams;
  else if (IsOpen(answer))
    Connect();
}

void SimulatedGame::Listen() {
  while (stream.HasNews())
    if (!stream.Hear(heard)) return Connect();
}

// --- Playing

void SimulatedGame::SignUp() {
  Answer answer;
  do answer = line.Ask("POST", "/accounts/new");
  while (answer.status != 200);
  id = answer.body["id"], token = answer.body["token"], secret = answer.body["secret"];
  Connect();
}

void SimulatedGame::Join(const std::string& race) {
  Insist("POST", "/functions/JoinTournamentV3", {{"tournament", race}, {"currentLeague", "Gold"}});
}

void SimulatedGame::Play(const std::vector<SimulatedGame>& others, const std::string& race) {
  Listen();
  Save();
  SendHeart(others[random() % others.size()]);
  if (random() % 4 == 0) TakeMails();
  if (random() % 4 == 0) Insist("PUT", "/tree/tournament/" + race + "/players/" + id + "/progress.json", saves);
}

// Saves are numbered from 0 and counted only on a 200; a repeat writes the same values. With 5
// counted, Compare expects e to be 4 and 5 entries.
void SimulatedGame::Save() {
  const std::string save = std::to_string(saves);
  if (Insist("PATCH", "/tree/" + Home() + "/private.json", {{"e", saves}, {"saves/s" + save, true}}).status == 200)
    ++saves;
}

void SimulatedGame::SendHeart(const SimulatedGame& other) {
  if (&other == this) return;
  const std::string heart = "mail_" + id + "_" + std::to_string(hearts.size());
  const json mail{{"a", id}, {"d", {"1 lives"}}, {"e", 2}, {"h", 1}};
  const int before = turn;
  const Answer answer =
      Insist("PATCH", "/tree/" + other.Home() + "/social.json", {{"g/" + heart, mail}, {"a", random()}});
  // One attempt raises the turn by one, say from 7 to 8; a 9 shows that the heart was sent again.
  if (turn != before + 1) sentAgain.insert(heart);
  // Asked again because no answer came, it may be there already, and stays as it is.
  if (answer.status == 200 || answer.status == 403) hearts[heart] = other.id;
}

void SimulatedGame::TakeMails() {
  const json mails = Read(Home() + "/social/g");
  for (const auto& [name, mail] : mails.items()) Claim(Home() + "/social/g/" + name);
}

void SimulatedGame::TakePrize(const std::string& race) {
  Claim("tournament/" + race + "/players/" + id + "/hasClaimed");
}

void SimulatedGame::Claim(const std::string& mark) {
  // The number is taken before prizes[mark] adds an entry, so the first claim is number 0.
  const std::string number = std::to_string(prizes.size()), prize = Home() + "/private/prizes/" + number;
  int& given = prizes[mark];
  const auto claim = [&](const char* device) {
    return json{{"id", number + device}, {"mark", mark}, {"values", {{prize, mark}}}};
  };
  // Both devices ask for the same mark at once, and just one of them may get a 200: Compare wants
  // the count to be 1. The tablet's answer waits unread until the phone's is settled.
  tablet.Send("POST", "/functions/Claim", claim("tablet"), "Authorization: Bearer " + token + "\r\n");
  given += Insist("POST", "/functions/Claim", claim("phone")).status == 200;
  Answer answer = tablet.Read();
  while (IsOpen(answer))
    answer = tablet.Ask("POST", "/functions/Claim", claim("tablet"), "Authorization: Bearer " + token + "\r\n");
  given += answer.status == 200;
}

// --- The reckoning

bool SimulatedGame::HasHeardAll() {
  Listen();
  // The last value heard runs from behind the 8 characters of "value": to the next brace, so
  // "value":17} gives 17.
  const std::size_t last = heard.rfind("\"value\":");
  return last != heard.npos &&
         heard.substr(last + 8, heard.find('}', last) - last - 8) == Read(Home() + "/social/a").dump();
}

std::string SimulatedGame::Compare(const std::vector<SimulatedGame>& others) {
  std::string faults;
  const auto check = [&](bool isRight, const std::string& what) {
    if (!isRight) faults += id + ": " + what + "\n";
  };
  json record = Read(Home() + "/private");
  const json mails = Read(Home() + "/social/g");
  check(record["e"] == saves - 1, "the last save is " + record["e"].dump() + ", not " + std::to_string(saves - 1));
  check(record["saves"].size() == static_cast<std::size_t>(saves), "there are fewer saves than were promised");
  check(record["ends"].size() == static_cast<std::size_t>(streams), "a stream's end was forgotten");
  check(record["prizes"].size() == prizes.size(), "there are other prizes than were given");
  // A heart whose answer was lost may have been taken before it was sent again: then it's another one.
  const auto wasSentAgain = [&](const std::string& heart) {
    return std::ranges::any_of(others, [&](const SimulatedGame& other) { return other.sentAgain.contains(heart); });
  };
  for (const auto& [mark, count] : prizes)
    check(count == 1 || wasSentAgain(mark.substr(mark.rfind('/') + 1)),
          mark + " was given " + std::to_string(count) + " times");
  for (const SimulatedGame& other : others)
    for (const auto& [heart, whose] : other.hearts)
      if (whose == id) {
        // A heart must be either in the box or claimed. In neither place it is lost, even if it
        // was sent again; in both it is excused only if it was.
        const bool isThere = mails.contains(heart), wasTaken = prizes.contains(Home() + "/social/g/" + heart);
        check(isThere != wasTaken || (isThere && wasSentAgain(heart)), heart + " is lost, or came twice");
      }
  return faults;
}
