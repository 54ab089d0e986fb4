#include "cloud/CloudServer.h"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstring>
#include <list>
#include <unordered_map>
#include <utility>
#include <vector>

#include "cloud/Exchange.h"
#include "cloud/FairQueue.h"
#include "cloud/Limits.h"
#include "cloud/MachineAddresses.h"
#include "cloud/PasswordLine.h"
#include "cloud/Refusal.h"
#include "cloud/Request.h"
#include "cloud/Seats.h"
#include "cloud/Sender.h"

namespace {

using Clock = std::chrono::steady_clock;

// What a stream's connection needs as long as it lives.
struct Flow {
  std::shared_ptr<Streams::Stream> stream;
  MHD_Connection* connection;
  const std::function<void()> noteListener;
  bool& hasWoken;
  std::string text = {};  // on its way out
  std::size_t sent = 0;   // of it
  bool isSleeping = false;
  bool hasEnded = false;
  bool hasListened = false;

  void Wake() {
    if (!std::exchange(isSleeping, false)) return;
    MHD_resume_connection(connection);
    hasWoken = true;
  }
};

ssize_t Read(void* self, std::uint64_t, char* buffer, std::size_t room) {
  Flow& flow = *static_cast<Flow*>(self);
  if (flow.hasEnded || flow.stream->isCutOff) return MHD_CONTENT_READER_END_OF_STREAM;
  if (flow.sent == flow.text.size()) {
    std::string().swap(flow.text);  // an empty one would keep its room
    flow.text.swap(flow.stream->waiting);
    flow.sent = 0;
    if (!flow.stream->listeners.empty() && !std::exchange(flow.hasListened, true)) flow.noteListener();
  }
  const std::size_t count = std::min(room, flow.text.size() - flow.sent);
  if (!count) {
    flow.isSleeping = true;
    MHD_suspend_connection(flow.connection);
    return 0;
  }
  std::memcpy(buffer, flow.text.data() + flow.sent, count);
  flow.sent += count;
  return static_cast<ssize_t>(count);
}

// It lives as long as its exchange.
MHD_Result Send(MHD_Connection* connection, const Answer& answer) {
  const std::string& text = answer.package ? *answer.package : answer.body;
  MHD_Response* response =
      MHD_create_response_from_buffer(text.size(), const_cast<char*>(text.data()), MHD_RESPMEM_PERSISTENT);
  MHD_add_response_header(response, "Content-Type", answer.type.c_str());
  if (!answer.location.empty()) MHD_add_response_header(response, "Location", answer.location.c_str());
  if (answer.events >= 0) MHD_add_response_header(response, "Events", std::to_string(answer.events).c_str());
  const MHD_Result result = MHD_queue_response(connection, static_cast<unsigned>(answer.status), response);
  MHD_destroy_response(response);
  return result;
}

template <class Act>
std::chrono::milliseconds TimeOf(const Act& act) {
  const auto start = Clock::now();
  act();
  return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start);
}

// Connections are open files. The cloud itself needs some, too, and so do those that are being let go.
std::size_t MostFiles() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  return files.rlim_cur;
}
std::size_t SpareFiles() { return std::max<std::size_t>(100, MostFiles() / 10); }
std::size_t MostConnections() {
  return std::min<std::size_t>(50'000, std::max(MostFiles(), 2 * SpareFiles()) - SpareFiles());
}

// Who connects and says nothing stays before the door. Floods of such would fill it.
void LeaveOutSilent(int door) {
  const int seconds = 5;
  setsockopt(door, IPPROTO_TCP, TCP_DEFER_ACCEPT, &seconds, sizeof seconds);
}

// What the machine keeps of an answer that isn't fetched. It would take megabytes for each.
void LimitUnread(int socket) {
  const int bytes = 128 << 10;
  setsockopt(socket, SOL_SOCKET, SO_SNDBUF, &bytes, sizeof bytes);
}

bool HasGone(int socket) {
  pollfd client{socket, POLLRDHUP, 0};
  return poll(&client, 1, 0) > 0;
}

// With all that wasn't fetched.
void CutOff(int socket) {
  const linger nothing{.l_onoff = 1, .l_linger = 0};
  setsockopt(socket, SOL_SOCKET, SO_LINGER, &nothing, sizeof nothing);
  shutdown(socket, SHUT_RDWR);
}

}  // namespace

// The library's side: it hands over requests and asks for more of each stream.
struct CloudServer::Sockets {
  explicit Sockets(Cloud& cloud) : cloud(cloud) {}
  ~Sockets() {
    passwords.reset();
    for (const auto& [socket, exchange] : exchanges)
      if (exchange->isWaiting) MHD_resume_connection(exchange->connection);
    SendOff();
    for (auto& [socket, flow] : flows) flow->hasEnded = true, flow->Wake();
    if (daemon) MHD_stop_daemon(daemon);
    while (!endings.IsEmpty()) endings.DoNext();
    close(hangUps);
    close(alarm);
  }

  // Each run of the library takes in only ten who come anew, while a crowd may stand before the door.
  void LetIn(std::chrono::milliseconds time) const {
    pollfd door{MHD_get_daemon_info(daemon, MHD_DAEMON_INFO_LISTEN_FD)->listen_fd, POLLIN, 0};
    const auto end = Clock::now() + time;
    do MHD_run(daemon);
    while (poll(&door, 1, 0) > 0 && Clock::now() < end);
  }

  static void Connect(void* self, MHD_Connection* connection, void**, MHD_ConnectionNotificationCode code) {
    auto& sockets = *static_cast<Sockets*>(self);
    const int socket = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
    if (code != MHD_CONNECTION_NOTIFY_STARTED) return sockets.seats.Leave(socket);
    LimitUnread(socket);
    if (const auto left = sockets.seats.Take(socket, Sender(connection).OtherEnd())) sockets.LetGo(*left);
  }

  // What it asked for, or still asks, is forgotten: without a seat nothing is handed over (Handle).
  void LetGo(int socket) {
    seats.Leave(socket);
    shutdown(socket, SHUT_RDWR);
    const auto exchange = exchanges.find(socket);
    if (exchange == exchanges.end() || !std::exchange(exchange->second->isWaiting, false)) return;
    leaving.push_back(exchange->second->connection);
    if (leaving.size() >= mostLeaving) SendOff();
  }
  // Many together: each time the library looks through all that sleep.
  void SendOff() {
    for (MHD_Connection* connection : std::exchange(leaving, {})) MHD_resume_connection(connection);
  }

  static void* Arrive(void* self, const char* address, MHD_Connection* connection) {
    auto& sockets = *static_cast<Sockets*>(self);
    const int socket = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
    auto* exchange = new Exchange{address, connection, socket};
    exchange->place = sockets.arriving.insert(sockets.arriving.end(), exchange);
    sockets.exchanges[socket].reset(exchange);
    sockets.seats.Use(socket);
    return exchange;
  }
  void EndArrival(Exchange& exchange) {
    if (std::exchange(exchange.isArriving, false)) arriving.erase(exchange.place);
  }

  // Who lets a request trickle in is cut off.
  void EndSlow() {
    while (!arriving.empty() && arriving.front()->start + Limits::toAsk < Clock::now()) {
      shutdown(arriving.front()->socket, SHUT_RDWR);
      EndArrival(*arriving.front());
    }
  }

  // Comes for the head of a request, for each part of its body, at its end, and once more when it's answered.
  static MHD_Result Handle(void* self, MHD_Connection* connection, const char*, const char* method, const char*,
                           const char* data, std::size_t* size, void** memory) {
    auto& exchange = *static_cast<Exchange*>(*memory);
    auto& sockets = *static_cast<Sockets*>(self);
    if (*size) {
      const std::string& body = exchange.request.body.append(data, *size);
      sockets.Grow(*size);
      const bool isCrumbled = ++exchange.parts > Limits::parts + body.size() / Limits::part;
      if (exchange.answer || isCrumbled || body.size() > exchange.largestBody) return MHD_NO;
      *size = 0;
      return MHD_YES;
    }
    if (!sockets.seats.Has(exchange.socket)) return MHD_NO;
    if (!std::exchange(exchange.hasBegun, true)) {
      exchange.Try([&] { sockets.Begin(exchange, method); });
      return exchange.answer ? Send(connection, *exchange.answer) : MHD_YES;
    }
    if (exchange.stream) return sockets.Stream(exchange);
    if (exchange.answer) return Send(connection, *exchange.answer);
    sockets.EndArrival(exchange);
    sockets.LayAside(exchange);
    return MHD_YES;
  }

  // --- Memory: what players send, and what they ask for and don't fetch

  void Grow(std::size_t bytes) {
    if ((grown += bytes) < Limits::held / 8) return;
    grown = 0;
    DropLongest();
  }
  void NoteTold() { Grow(cloud.BytesTold() - std::exchange(told, cloud.BytesTold())); }

  std::size_t Held(const Exchange& exchange) const {
    const std::size_t bytes = exchange.request.body.size() + (exchange.answer ? exchange.answer->body.size() : 0);
    if (!exchange.stream) return bytes;
    const auto flow = flows.find(exchange.socket);
    return bytes + exchange.stream->waiting.size() + (flow == flows.end() ? 0 : flow->second->text.size());
  }

  // When it's too much, the address that holds most gives way, not who comes next.
  void DropLongest() {
    struct Holder {
      std::size_t bytes = 0;
      std::vector<std::pair<std::size_t, Exchange*>> exchanges = {};  // the longest last
    };
    std::map<std::string, Holder> holders;
    std::size_t all = 0;
    for (const auto& [socket, each] : exchanges) {
      const std::size_t bytes = Held(*each);
      if (!bytes) continue;
      Holder& holder = holders[each->request.sender];
      holder.exchanges.emplace_back(bytes, each.get());
      holder.bytes += bytes;
      all += bytes;
    }
    if (all <= Limits::held) return;
    for (auto& [address, holder] : holders) std::ranges::sort(holder.exchanges);
    while (all > Limits::held) {
      Holder& most = std::ranges::max_element(holders, {}, [](const auto& each) { return each.second.bytes; })->second;
      const auto [bytes, longest] = most.exchanges.back();
      most.exchanges.pop_back();
      most.bytes -= bytes;
      all -= bytes;
      Drop(*longest);
    }
  }

  // What is on its way out stays until the connection has ended.
  static void Drop(Exchange& exchange) {
    if (exchange.isArriving || exchange.answer || exchange.stream) CutOff(exchange.socket);
    if (exchange.answer || exchange.stream) return;
    std::string().swap(exchange.request.body);
    exchange.answer = ToAnswer(Refusal{503, "too much is on its way"});
  }

  // Only the head of the request is there. Players who come through a proxy share its connections.
  void Begin(Exchange& exchange, const char* method) {
    const Sender sender(exchange.connection);
    seats.GiveTo(exchange.socket, sender.Address());
    exchange.request = Request(method, exchange.address);
    exchange.request.sender = sender.Address();
    exchange.request.isByProxy = sender.NamedByProxy().has_value();
    exchange.request.host = sender.Header("Host");
    if (sender.OtherEnd() == "127.0.0.1" && sender.Header("X-Forwarded-Proto") == "https")
      exchange.request.scheme = "https://";
    exchange.request.place = sender.Place();
    exchange.request.languages = sender.Header("Accept-Language");
    const std::string authorization = sender.Header("Authorization");
    if (authorization.starts_with("Bearer ")) exchange.request.token = authorization.substr(7);
    exchange.request.stream = sender.Header("Stream");
    exchange.request.turn = std::atoi(sender.Header("Turn").c_str());
    // Who sends more than a stranger may says so first.
    const std::string length = sender.Header("Content-Length");
    const std::size_t size = length.size() > 9 ? SIZE_MAX : std::strtoul(length.c_str(), nullptr, 10);
    if (size > exchange.largestBody) exchange.largestBody = cloud.LargestBody(exchange.request);
    if (size > exchange.largestBody) throw Refusal{413, "the body is too large"};
  }

  // --- All that is there waits for its turn. What one game asks keeps its order.

  void LayAside(Exchange& exchange) {
    MHD_suspend_connection(exchange.connection);
    exchange.isWaiting = true;
    seats.Wait(exchange.socket);
    const Request& request = exchange.request;
    constexpr std::size_t ofToken = 32;  // others are made up
    const std::string topic = request.path.empty() ? "" : request.path[0].substr(0, ofToken);
    const std::string asker = cloud.HasStream(request.stream) ? request.stream
                              : !request.token.empty()        ? request.token.substr(0, ofToken)
                                                              : "somebody for " + topic;
    requests.Add(asker, request.sender, [this, waiting = std::weak_ptr(exchanges[exchange.socket])](std::size_t effort) {
      const auto found = Exchange::Find(waiting);
      return !found || Respond(*found, effort);
    });
  }

  // False when it takes more.
  bool Respond(Exchange& exchange, std::size_t effort) {
    // What somebody wrote before going still counts.
    if (exchange.request.method == "GET" && HasGone(exchange.socket)) return LetGo(exchange.socket), true;
    bool isGuess = false;
    if (!exchange.answer)
      exchange.Try([&] {
        const Request& request = exchange.request;
        isGuess = cloud.CheckFor(request) != nullptr;
        if (isGuess) return;
        if (request.method == "GET" && request.PathFrom(0) == "events") {
          exchange.stream = cloud.OpenStream(request.stream, request.isByProxy);
          exchange.stream->address = request.sender;
        } else if (std::size_t& needed = EffortFor(request); needed <= effort || effort == Limits::request) {
          exchange.answer = cloud.Respond(request, effort);
          if (exchange.answer) needed = exchange.answer->effort;
        }
      });
    if (isGuess) return passwords->Add(exchanges[exchange.socket]), true;
    if (!exchange.answer && !exchange.stream) return false;
    GoOn(exchange);
    return true;
  }

  // What the same request from there took last time: with less it needn't be tried.
  std::size_t& EffortFor(const Request& request) {
    constexpr std::size_t mostKnown = 100'000;
    if (efforts.size() >= mostKnown) efforts.clear();
    std::string text = request.sender + " " + request.method + " " + request.PathFrom(0);
    for (const auto& [name, value] : request.parameters) text += " " + name + "=" + value;
    return efforts[std::hash<std::string>()(text)];
  }

  // The library then hands over the same request again.
  void GoOn(Exchange& exchange) {
    std::string().swap(exchange.request.body);
    if (exchange.answer) Grow(exchange.answer->body.size());
    exchange.isWaiting = false;
    seats.Use(exchange.socket);
    MHD_resume_connection(exchange.connection);
    hasWoken = true;
  }

  // What one run of the library woke goes out in the next.
  void SendWoken() {
    SendOff();
    while (std::exchange(hasWoken, false)) MHD_run(daemon);
  }

  // --- Streams

  MHD_Result Stream(Exchange& exchange) {
    const auto noteListener = [this, socket = exchange.socket] { seats.Listen(socket); };
    auto* flow = new Flow{exchange.stream, exchange.connection, noteListener, hasWoken};
    exchange.stream->wake = [flow] { flow->Wake(); };
    WatchForEnd(exchange.socket);
    seats.BecomeStream(exchange.socket);
    flows[exchange.socket] = flow;
    MHD_Response* response = MHD_create_response_from_callback(MHD_SIZE_UNKNOWN, 16 << 10, Read, flow,
                                                               [](void* ended) { delete static_cast<Flow*>(ended); });
    MHD_add_response_header(response, "Content-Type", "text/event-stream");
    MHD_add_response_header(response, "X-Accel-Buffering", "no");  // else some proxies wait for more to pass on
    const MHD_Result result = MHD_queue_response(exchange.connection, MHD_HTTP_OK, response);
    MHD_destroy_response(response);
    return result;
  }

  // The library doesn't look at sleeping connections, so their end is noticed here.
  void WatchForEnd(int socket) const {
    const int on = 1, idle = 30;
    setsockopt(socket, SOL_SOCKET, SO_KEEPALIVE, &on, sizeof on);
    setsockopt(socket, IPPROTO_TCP, TCP_KEEPIDLE, &idle, sizeof idle);
    epoll_event event{.events = EPOLLRDHUP | EPOLLET, .data = {.fd = socket}};
    epoll_ctl(hangUps, EPOLL_CTL_ADD, socket, &event);
  }

  void EndFlows() {
    std::array<epoll_event, 64> events;
    const int count = epoll_wait(hangUps, events.data(), events.size(), 0);
    for (int i = 0; i < count; ++i)
      if (const auto found = flows.find(events[i].data.fd); found != flows.end()) {
        found->second->hasEnded = true;
        found->second->Wake();
      }
  }

  static void Completed(void* self, MHD_Connection*, void** memory, MHD_RequestTerminationCode) {
    const auto* ended = static_cast<Exchange*>(std::exchange(*memory, nullptr));
    if (!ended) return;
    auto& sockets = *static_cast<Sockets*>(self);
    const auto exchange = std::move(sockets.exchanges.extract(ended->socket).mapped());
    sockets.EndArrival(*exchange);
    if (!exchange->stream) return;
    exchange->stream->wake = nullptr;
    epoll_ctl(sockets.hangUps, EPOLL_CTL_DEL, exchange->socket, nullptr);
    sockets.flows.erase(exchange->socket);
    // Thousands may end together, each of which leaves something to be written.
    sockets.endings.Add(exchange->stream->id, exchange->stream->address,
                        [&cloud = sockets.cloud, id = exchange->stream->id](std::size_t) {
                          cloud.CloseStream(id);
                          return true;
                        });
  }

  Cloud& cloud;
  MHD_Daemon* daemon = nullptr;
  Seats seats{MostConnections()};
  std::unordered_map<int, std::shared_ptr<Exchange>> exchanges;  // all that are on their way, by their socket
  const std::size_t mostLeaving = SpareFiles() / 2;
  std::vector<MHD_Connection*> leaving;  // that were let go while they waited
  const int hangUps = epoll_create1(EPOLL_CLOEXEC);
  const int alarm = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);  // ends the wait of the thread
  std::map<int, Flow*> flows;                                // by their socket
  bool hasWoken = false;                                     // a connection, since the last look
  std::list<Exchange*> arriving;                             // the oldest first
  std::size_t grown = 0;                                     // bytes that came since all were counted
  std::size_t told = 0;                                      // of them to streams, ever
  FairQueue requests;
  FairQueue endings;                                     // of streams
  std::unordered_map<std::size_t, std::size_t> efforts;  // by request
  std::unique_ptr<PasswordLine> passwords = std::make_unique<PasswordLine>(
      cloud, [this](Exchange& exchange) { GoOn(exchange); }, [this] { eventfd_write(alarm, 1); });
};

CloudServer::CloudServer() = default;

std::unique_ptr<CloudServer> CloudServer::Start(const Cloud::Options& options, const std::string& address, int port,
                                                std::string& error) {
  sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
  if (inet_pton(AF_INET, address.c_str(), &place.sin_addr) != 1) return error = address + " is no address", nullptr;

  auto server = std::unique_ptr<CloudServer>(new CloudServer);
  Cloud::Options reached = options;
  reached.isForOthers = !address.starts_with("127.");
  reached.asksPasswords |= reached.isForOthers;
  server->cloud = Cloud::Open(reached, error);
  if (!server->cloud) return nullptr;
  server->sockets = std::make_unique<Sockets>(*server->cloud);
  // Clouds that share a store may also share a port of one machine, which gives each connection to one of them.
  const MHD_OPTION mayShare = server->cloud->IsOneOfMany() ? MHD_OPTION_LISTENING_ADDRESS_REUSE : MHD_OPTION_END;
  server->sockets->daemon = MHD_start_daemon(
      MHD_USE_EPOLL | MHD_ALLOW_SUSPEND_RESUME | MHD_USE_ITC, 0, nullptr, nullptr, &Sockets::Handle,
      server->sockets.get(), MHD_OPTION_SOCK_ADDR, &place, MHD_OPTION_CONNECTION_LIMIT, 60'000u,
      MHD_OPTION_CONNECTION_MEMORY_LIMIT, Limits::head, MHD_OPTION_NOTIFY_CONNECTION, &Sockets::Connect,
      server->sockets.get(), MHD_OPTION_CONNECTION_TIMEOUT, static_cast<unsigned>(Limits::toAsk.count()),
      MHD_OPTION_URI_LOG_CALLBACK, &Sockets::Arrive, server->sockets.get(), MHD_OPTION_NOTIFY_COMPLETED,
      &Sockets::Completed, server->sockets.get(), mayShare, 1u, MHD_OPTION_END);
  if (!server->sockets->daemon) {
    error = "port " + std::to_string(port) + " of " + address + " can't be opened";
    return nullptr;
  }
  LeaveOutSilent(MHD_get_daemon_info(server->sockets->daemon, MHD_DAEMON_INFO_LISTEN_FD)->listen_fd);
  server->host = address;
  server->hasTimer = !options.now;
  server->port = MHD_get_daemon_info(server->sockets->daemon, MHD_DAEMON_INFO_BIND_PORT)->port;
  server->thread = std::thread([running = server.get()] { running->Serve(); });
  return server;
}

CloudServer::~CloudServer() {
  if (!thread.joinable()) return;
  shallStop = true;
  eventfd_write(sockets->alarm, 1);
  thread.join();
  sockets.reset();  // its streams still write to the cloud
}

std::string CloudServer::Address() const { return "http://" + host + ":" + std::to_string(port); }

std::vector<std::string> CloudServer::Addresses() const {
  std::vector<std::string> addresses = host == "0.0.0.0" ? MachineAddresses::All() : std::vector{host};
  if (addresses.empty()) addresses.push_back("127.0.0.1");  // until there is a network
  for (std::string& address : addresses) address = "http://" + address + ":" + std::to_string(port);
  return addresses;
}

void CloudServer::Serve() {
  constexpr std::chrono::milliseconds atOnce(5);  // then it looks who else has come
  std::chrono::milliseconds answering(0), ownWork(0);
  const int requests = MHD_get_daemon_info(sockets->daemon, MHD_DAEMON_INFO_EPOLL_FD)->epoll_fd;
  std::array<pollfd, 3> sources{{{requests, POLLIN, 0}, {sockets->hangUps, POLLIN, 0}, {sockets->alarm, POLLIN, 0}}};
  while (!shallStop) {
    poll(sources.data(), sources.size(), Pause());
    eventfd_t rung = 0;
    eventfd_read(sockets->alarm, &rung);
    sockets->passwords->Finish();
    sockets->EndSlow();
    sockets->EndFlows();
    cloud->MeetOthers();
    sockets->LetIn(std::max(atOnce, answering));  // one who asks for much doesn't hold up a crowd at the door
    answering = TimeOf([&] { sockets->requests.DoSome(std::max(atOnce, ownWork)); });
    sockets->SendWoken();  // answers don't wait for the cloud's own work, which never gets more time than they
    ownWork = TimeOf([&] {
      sockets->endings.DoSome(atOnce);
      cloud->GoOn(atOnce);
    });
    sockets->NoteTold();
    sockets->SendWoken();
  }
}

// Milliseconds until there is something to do, if nobody asks; -1 when there's nothing.
int CloudServer::Pause() const {
  if (!sockets->requests.IsEmpty() || !sockets->endings.IsEmpty() || cloud->HasNews()) return 0;
  MHD_UNSIGNED_LONG_LONG timeout = 0;
  const bool isWaiting = MHD_get_timeout(sockets->daemon, &timeout) == MHD_YES;
  // Compared without a sign, -1 is the longest.
  const unsigned pause = isWaiting ? static_cast<unsigned>(std::min<std::uint64_t>(timeout, 60'000)) : -1U;
  const unsigned untilWork = hasTimer ? static_cast<unsigned>(cloud->UntilDueWork()) : -1U;
  return static_cast<int>(std::min(
      {pause, untilWork, static_cast<unsigned>(cloud->UntilMeeting()), static_cast<unsigned>(cloud->UntilNews())}));
}
