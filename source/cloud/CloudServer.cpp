#include "cloud/CloudServer.h"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstring>
#include <list>
#include <set>
#include <utility>

#include "cloud/Beside.h"
#include "cloud/Limits.h"
#include "cloud/PasswordCheck.h"
#include "cloud/Refusal.h"
#include "cloud/Request.h"
#include "engine/Log.h"

namespace {

using Clock = std::chrono::steady_clock;

// One request on its way in, and its answer.
struct Exchange {
  const std::string address;
  const int socket;
  const Clock::time_point start = Clock::now();
  bool hasBegun = false;
  std::size_t largestBody = Limits::strangersBody;
  Request request = {};
  std::shared_ptr<Streams::Stream> stream = {};
  std::list<Exchange*>::iterator place = {};  // among those that are arriving
  bool isArriving = true;
};

// What a stream's connection needs as long as it lives.
struct Flow {
  std::shared_ptr<Streams::Stream> stream;
  MHD_Connection* connection;
  bool& hasWoken;
  std::string text = {};  // on its way out
  std::size_t sent = 0;   // of it
  bool isSleeping = false;
  bool hasEnded = false;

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
    flow.text = std::exchange(flow.stream->waiting, {});
    flow.sent = 0;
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

MHD_Result Send(MHD_Connection* connection, const Answer& answer) {
  MHD_Response* response =
      MHD_create_response_from_buffer(answer.body.size(), const_cast<char*>(answer.body.data()), MHD_RESPMEM_MUST_COPY);
  MHD_add_response_header(response, "Content-Type", answer.type.c_str());
  if (!answer.location.empty()) MHD_add_response_header(response, "Location", answer.location.c_str());
  if (answer.events >= 0) MHD_add_response_header(response, "Events", std::to_string(answer.events).c_str());
  const MHD_Result result = MHD_queue_response(connection, static_cast<unsigned>(answer.status), response);
  MHD_destroy_response(response);
  return result;
}

std::string AddressOf(MHD_Connection* connection) {
  const sockaddr* address = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr;
  const in_addr sender = reinterpret_cast<const sockaddr_in*>(address)->sin_addr;
  // Who asks this machine from its own address is on it.
  sockaddr_in own{};
  socklen_t size = sizeof own;
  getsockname(MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd,
              reinterpret_cast<sockaddr*>(&own), &size);
  if (own.sin_addr.s_addr == sender.s_addr) return "127.0.0.1";
  std::array<char, INET_ADDRSTRLEN> text{};
  inet_ntop(AF_INET, &sender, text.data(), text.size());
  return text.data();
}

std::string Header(MHD_Connection* connection, const char* name) {
  const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
  return value ? value : "";
}

}  // namespace

// The library's side: it hands over requests and asks for more of each stream.
struct CloudServer::Sockets {
  explicit Sockets(Cloud& cloud) : cloud(cloud) {}
  ~Sockets() {
    beside.reset();
    for (MHD_Connection* connection : waiting) MHD_resume_connection(connection);
    for (auto& [socket, flow] : flows) flow->hasEnded = true, flow->Wake();
    if (daemon) MHD_stop_daemon(daemon);
    close(hangUps);
    close(alarm);
  }

  static void* Arrive(void* self, const char* address, MHD_Connection* connection) {
    auto* exchange =
        new Exchange{address, MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd};
    auto& arriving = static_cast<Sockets*>(self)->arriving;
    exchange->place = arriving.insert(arriving.end(), exchange);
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

  static MHD_Result Handle(void* self, MHD_Connection* connection, const char*, const char* method, const char*,
                           const char* data, std::size_t* size, void** memory) {
    auto& exchange = *static_cast<Exchange*>(*memory);
    auto& sockets = *static_cast<Sockets*>(self);
    try {
      if (!exchange.hasBegun) return sockets.Begin(exchange, connection, method);
      if (*size) {
        sockets.bodies += *size;
        exchange.request.body.append(data, *size);
        if (exchange.request.body.size() > exchange.largestBody || sockets.bodies > Limits::allBodies) return MHD_NO;
        *size = 0;
        return MHD_YES;
      }
      sockets.EndArrival(exchange);
      return sockets.Respond(exchange, connection);
    } catch (const Refusal& refusal) {
      return Send(connection, ToAnswer(refusal));
    } catch (const std::exception& fault) {
      Log::Error("[CloudServer] " + std::string(fault.what()));
      return Send(connection, ToAnswer(Refusal{500, "the cloud made a mistake"}));
    }
  }

  // Only the head of the request is there.
  MHD_Result Begin(Exchange& exchange, MHD_Connection* connection, const char* method) {
    exchange.hasBegun = true;
    exchange.request = Request(method, exchange.address);
    exchange.request.sender = AddressOf(connection);
    const std::string authorization = Header(connection, "Authorization");
    if (authorization.starts_with("Bearer ")) exchange.request.token = authorization.substr(7);
    exchange.request.stream = Header(connection, "Stream");
    exchange.request.turn = std::atoi(Header(connection, "Turn").c_str());
    // Who sends more than a stranger may says so first.
    const std::string length = Header(connection, "Content-Length");
    const std::size_t size = length.size() > 9 ? SIZE_MAX : std::strtoul(length.c_str(), nullptr, 10);
    if (size > exchange.largestBody) exchange.largestBody = cloud.LargestBody(exchange.request);
    if (size > exchange.largestBody) throw Refusal{413, "the body is too large"};
    return MHD_YES;
  }

  MHD_Result Respond(Exchange& exchange, MHD_Connection* connection) {
    Request& request = exchange.request;
    if (!request.check && (request.check = cloud.CheckFor(request))) {
      beside->Do([check = request.check] { check->Run(); }, [this, connection] { GoOn(connection); });
      waiting.insert(connection);
      MHD_suspend_connection(connection);
      return MHD_YES;
    }
    if (request.method != "GET" || request.PathFrom(0) != "events") return Send(connection, cloud.Respond(request));
    exchange.stream = cloud.OpenStream(request.stream);
    return Stream(exchange, connection);
  }

  // The library then hands over the same request again.
  void GoOn(MHD_Connection* connection) {
    waiting.erase(connection);
    MHD_resume_connection(connection);
  }

  MHD_Result Stream(Exchange& exchange, MHD_Connection* connection) {
    auto* flow = new Flow{exchange.stream, connection, hasWoken};
    exchange.stream->wake = [flow] { flow->Wake(); };
    WatchForEnd(exchange.socket);
    flows[exchange.socket] = flow;
    MHD_Response* response = MHD_create_response_from_callback(MHD_SIZE_UNKNOWN, 16 << 10, Read, flow,
                                                               [](void* ended) { delete static_cast<Flow*>(ended); });
    MHD_add_response_header(response, "Content-Type", "text/event-stream");
    const MHD_Result result = MHD_queue_response(connection, MHD_HTTP_OK, response);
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
    const std::unique_ptr<Exchange> exchange(static_cast<Exchange*>(std::exchange(*memory, nullptr)));
    if (!exchange) return;
    auto& sockets = *static_cast<Sockets*>(self);
    sockets.EndArrival(*exchange);
    sockets.bodies -= exchange->request.body.size();
    if (!exchange->stream) return;
    exchange->stream->wake = nullptr;
    epoll_ctl(sockets.hangUps, EPOLL_CTL_DEL, exchange->socket, nullptr);
    sockets.flows.erase(exchange->socket);
    sockets.cloud.CloseStream(exchange->stream->id);
  }

  Cloud& cloud;
  MHD_Daemon* daemon = nullptr;
  const int hangUps = epoll_create1(EPOLL_CLOEXEC);
  const int alarm = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);  // ends the wait of the thread
  std::map<int, Flow*> flows;                                // by their socket
  bool hasWoken = false;                                     // a stream, since the last look
  std::list<Exchange*> arriving;                             // the oldest first
  std::size_t bodies = 0;                                    // bytes of all that are there
  std::set<MHD_Connection*> waiting;                         // for a check
  std::unique_ptr<Beside> beside = std::make_unique<Beside>([this] { eventfd_write(alarm, 1); });
};

CloudServer::CloudServer() = default;

std::unique_ptr<CloudServer> CloudServer::Start(const Cloud::Options& options, const std::string& address, int port,
                                                std::string& error) {
  sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
  if (inet_pton(AF_INET, address.c_str(), &place.sin_addr) != 1) return error = address + " is no address", nullptr;

  auto server = std::unique_ptr<CloudServer>(new CloudServer);
  Cloud::Options reached = options;
  reached.asksPasswords |= !address.starts_with("127.");
  server->cloud = Cloud::Open(reached, error);
  if (!server->cloud) return nullptr;
  server->sockets = std::make_unique<Sockets>(*server->cloud);
  // Clouds that share a store may also share a port of one machine, which gives each connection to one of them.
  const MHD_OPTION mayShare = server->cloud->IsOneOfMany() ? MHD_OPTION_LISTENING_ADDRESS_REUSE : MHD_OPTION_END;
  server->sockets->daemon = MHD_start_daemon(
      MHD_USE_EPOLL | MHD_ALLOW_SUSPEND_RESUME | MHD_USE_ITC, 0, nullptr, nullptr, &Sockets::Handle,
      server->sockets.get(), MHD_OPTION_SOCK_ADDR, &place, MHD_OPTION_CONNECTION_LIMIT, 50'000u,
      MHD_OPTION_CONNECTION_TIMEOUT, static_cast<unsigned>(Limits::toAsk.count()), MHD_OPTION_URI_LOG_CALLBACK,
      &Sockets::Arrive, server->sockets.get(), MHD_OPTION_NOTIFY_COMPLETED, &Sockets::Completed, server->sockets.get(),
      mayShare, 1u, MHD_OPTION_END);
  if (!server->sockets->daemon) {
    error = "port " + std::to_string(port) + " of " + address + " can't be opened";
    return nullptr;
  }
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

void CloudServer::Serve() {
  const int requests = MHD_get_daemon_info(sockets->daemon, MHD_DAEMON_INFO_EPOLL_FD)->epoll_fd;
  std::array<pollfd, 3> sources{{{requests, POLLIN, 0}, {sockets->hangUps, POLLIN, 0}, {sockets->alarm, POLLIN, 0}}};
  while (!shallStop) {
    MHD_UNSIGNED_LONG_LONG timeout = 0;
    const bool isWaiting = MHD_get_timeout(sockets->daemon, &timeout) == MHD_YES;
    // Compared without a sign, -1 is the longest.
    const unsigned pause = isWaiting ? static_cast<unsigned>(std::min<std::uint64_t>(timeout, 60'000)) : -1U;
    const unsigned untilWork = hasTimer ? static_cast<unsigned>(cloud->UntilDueWork()) : -1U;
    const auto untilMeeting = static_cast<unsigned>(cloud->UntilMeeting());
    poll(sources.data(), sources.size(), static_cast<int>(std::min({pause, untilWork, untilMeeting})));
    eventfd_t rung = 0;
    eventfd_read(sockets->alarm, &rung);
    sockets->beside->Finish();
    sockets->EndSlow();
    sockets->EndFlows();
    cloud->MeetOthers();
    if (hasTimer) cloud->DoDueWork();
    MHD_run(sockets->daemon);
    // What this run woke goes out in the next.
    while (std::exchange(sockets->hasWoken, false)) MHD_run(sockets->daemon);
  }
}
