#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "cloud/Cloud.h"

// Puts a Cloud on a port. One thread serves all connections: an open stream costs a few kilobytes and no
// thread, and nothing in the cloud needs a lock. Whoever asks for much waits for those who ask for little
// (FairQueue.h), and when there's no room left, the address that holds most gives way (Seats.h).
//
// It does work that is due while games only listen, by the machine's clock. Who gives the cloud another one
// asks for that work: with any request, once NextDueWork has come.
class CloudServer {
 public:
  // Port 0 is any free one. None, with the reason, when it can't be opened.
  static std::unique_ptr<CloudServer> Start(const Cloud::Options& options, const std::string& address, int port,
                                            std::string& error);
  ~CloudServer();

  int Port() const { return port; }
  std::string Address() const;  // "http://127.0.0.1:8080"
  // The same for players, who may come by several.
  std::vector<std::string> Addresses() const;
  std::int64_t NextDueWork() const { return cloud->NextDueWork(); }

 private:
  struct Sockets;

  CloudServer();
  void Serve();
  int Pause() const;

  std::unique_ptr<Cloud> cloud;
  std::unique_ptr<Sockets> sockets;
  std::string host;
  int port = 0;
  bool hasTimer = false;
  std::atomic<bool> shallStop = false;
  std::thread thread;
};
