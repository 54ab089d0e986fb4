#pragma once

#include <map>
#include <nlohmann/json.hpp>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "CloudLine.h"

// What a game does with a cloud, without the game: it saves, sends hearts, takes what others sent, races and listens.
// It keeps book of all that it was promised, to compare that with the cloud at the end.
class SimulatedGame {
 public:
  SimulatedGame(int port, unsigned seed) : line(port), tablet(port), stream(port), random(seed) {}

  void SignUp();
  void Join(const std::string& race);
  void Save();
  int Saves() const { return saves; }
  void Play(const std::vector<SimulatedGame>& others, const std::string& race);
  void TakePrize(const std::string& race);
  // Whether the last news that came is what the cloud has.
  bool HasHeardAll();
  void Leave() { stream.Close(); }
  // What the cloud has lost or given twice; empty when all is right.
  std::string Compare(const std::vector<SimulatedGame>& others);

 private:
  using Answer = CloudLine::Answer;

  // Asks until the answer counts for good, as games do.
  Answer Insist(const std::string& method, const std::string& path, const nlohmann::json& body = {});
  // A wrong or missing answer that leaves everything open. Renews what has ended.
  bool IsOpen(const Answer& answer);
  std::string Headers();
  void Connect();
  void Listen();
  void SendHeart(const SimulatedGame& other);
  void TakeMails();
  // On two devices at once.
  void Claim(const std::string& mark);
  std::string Home() const { return "users/" + id; }
  nlohmann::json Read(const std::string& path) { return Insist("GET", "/tree/" + path + ".json").body; }

  CloudLine line, tablet, stream;
  std::minstd_rand random;
  std::string id, token, secret;
  std::string streamId, heard;
  int turn = 0, saves = 0, streams = 0;
  std::map<std::string, std::string> hearts;  // that were sent: by name, to whom
  std::set<std::string> sentAgain;            // of them, since no answer came
  std::map<std::string, int> prizes;          // how often each was given
};
