/*
 * Carries HTTP requests on one curl multi handle, driven from the frame. Send puts a Transfer into
 * a list, Perform starts it when its turn has come and moves the data, TakeResults notes how it
 * ended, and Deliver calls back in a later frame. The event stream shares the multi handle but is
 * kept outside the list: its text gathers in `unread`, ReadEvents cuts it into events, and
 * DeliverEvents hands them out ahead of the answers. All of this state lies in State.
 */
#include "backend/http/HttpClient.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>
#include <deque>
#include <limits>
#include <list>
#include <utility>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/WhileHidden.h"

template struct Registered<HttpClient>;

RunState<std::function<HttpClient::Trouble(const HttpRequest&)>> HttpClient::trouble;

// Valid JSON of another kind, such as "[1]", gives false.
bool HttpAnswer::HoldsObject() const { return types::Trim(body).starts_with('{') && Json::IsValid(body); }

std::string EscapeForAddress(std::string_view text) {
  char* escaped = curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size()));
  // curl takes a length of 0 as a request to measure the text itself, so its result isn't used for
  // an empty view.
  const std::string result = text.empty() || !escaped ? "" : escaped;
  curl_free(escaped);
  return result;
}

// One request on its way.
struct HttpClient::Transfer {
  HttpRequest request;
  Callback<const HttpAnswer&> onAnswer;
  HttpAnswer answer;
  Trouble trouble;
  // When it was sent; Deliver holds the answer until a later frame.
  std::int64_t frame = Clock::Frame();
  double start = Clock::RealTime();  // of the wait for its turn, then for its answer
  // Null until Start. A transfer that was lost on purpose is done without ever having one.
  CURL* handle = nullptr;
  curl_slist* headers = nullptr;
  bool isDone = false;
  int events = 0;  // that the stream had when the server answered
  bool isStream = false;
  std::size_t arrived = 0;  // of a download
  double lastArrival = 0;

  ~Transfer() {
    // The handle goes first because it uses the header list. Whoever destroys a running transfer
    // must have taken it out of the multi handle before.
    curl_easy_cleanup(handle);
    curl_slist_free_all(headers);
  }
  void Fail(std::string why) {
    // Replaces the whole answer, so a part of the body that had arrived is dropped.
    answer = {.error = std::move(why)};
    isDone = true;
  }
  // However slow a download is: while it moves it isn't late.
  void TellProgress() {
    curl_off_t size = 0;
    curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
    // exchange stores the new size and gives the old one, so the time moves only when bytes were
    // added.
    if (std::exchange(arrived, answer.body.size()) != answer.body.size()) lastArrival = Clock::RealTime();
    // curl reports -1 for an unknown size, which is told as 0. With 50 of 200 bytes it's 0.25.
    request.onProgress(size > 0 ? static_cast<float>(arrived) / static_cast<float>(size) : 0);
  }
  bool IsHeldBack() const { return Clock::RealTime() < start + trouble.delay; }
  bool IsAnswered() const { return isDone && !IsHeldBack(); }
  bool IsWaitingForTurn() const { return !handle && !isDone; }
};

struct HttpClient::State {
  CURLM* const multi = curl_multi_init();
  // A list, because curl holds pointers into each Transfer from Start on and its elements never
  // move.
  std::list<Transfer> transfers;
  std::string streamId, formerStream;
  // The highest count that an answer has named, and the number of events read from the stream.
  // HasToWait compares them.
  int eventsDue = 0, eventsSeen = 0;
  int turn = 0;                                  // of the last write, so that the server can tell a late one
  std::chrono::steady_clock::duration waited{};  // since all had come that was due
  std::unique_ptr<Transfer> stream;
  Callback<std::string, std::string> onEvent;
  Callback<> onEnd;
  std::string unread;     // of the stream
  std::string lastFault;  // of a stream, which is told once
  bool hasAnswered = false;
  std::deque<std::pair<std::string, std::string>> events;

  ~State() {
    // curl wants this order: running handles leave the multi handle, then they are cleaned up, and
    // the multi handle goes last.
    for (Transfer& transfer : transfers)
      if (transfer.handle) curl_multi_remove_handle(multi, transfer.handle);
    if (stream) curl_multi_remove_handle(multi, stream->handle);
    transfers.clear();
    stream.reset();
    curl_multi_cleanup(multi);
  }
};

HttpClient::HttpClient() : state(std::make_unique<State>()) {}
HttpClient::~HttpClient() = default;

namespace {

constexpr long connectMilliseconds = 3000;
// A server that hangs must not stop a script for good.
constexpr std::chrono::seconds longestWait(15);

// Ends the transfer when it's more than any server has to say at once: the largest package has a few megabytes.
std::size_t TakeBody(char* data, std::size_t, std::size_t count, void* taken) {
  constexpr std::size_t most = 64 << 20;
  std::string& body = *static_cast<std::string*>(taken);
  // Taking fewer bytes than were offered makes curl end the transfer with an error. For the stream
  // only the text that ReadEvents hasn't cut off yet counts.
  if (body.size() + count > most) return 0;
  body.append(data, count);
  return count;
}

std::size_t TakeHeader(char* data, std::size_t, std::size_t count, void* events) {
  const std::string_view line(data, count);
  // The line has no zero at its end, hence the copy for atoi. "Events: 3" gives 3.
  if (line.starts_with("Events: ")) *static_cast<int*>(events) = std::atoi(std::string(line.substr(8)).c_str());
  return count;
}

}  // namespace

// --- Requests

void HttpClient::Send(HttpRequest request, Callback<const HttpAnswer&> onAnswer) {
  Transfer& transfer = state->transfers.emplace_back();
  // Asked before the request is moved away. A lost one never gets a handle, but is answered with
  // its error like the others.
  if (*trouble) transfer.trouble = (*trouble)(request);
  transfer.request = std::move(request);
  transfer.onAnswer = std::move(onAnswer);
  if (transfer.trouble.isLost)
    transfer.Fail("the request was lost");
  else
    Perform();
}

float HttpClient::NewestWait() const {
  double wait = std::numeric_limits<double>::infinity();
  // The smallest wait belongs to the newest: waits of 5 and 2 seconds give 2.
  for (const Transfer& transfer : state->transfers) wait = std::min(wait, Clock::RealTime() - transfer.start);
  return static_cast<float>(wait);
}

void HttpClient::Start(Transfer& transfer) {
  const HttpRequest& request = transfer.request;
  // The wait for the turn is over; the time limit and an artificial delay count from here.
  transfer.start = Clock::RealTime();
  const auto addHeader = [&transfer](const std::string& line) {
    transfer.headers = curl_slist_append(transfer.headers, line.c_str());
  };
  if (!request.token.empty()) addHeader("Authorization: Bearer " + request.token);
  // A header with nothing after its colon is left out by curl. Otherwise it would name its own
  // form type for a body, and might announce a large one with "Expect" and pause for the server's
  // consent.
  addHeader("Content-Type:" + (request.contentType.empty() ? "" : " " + request.contentType));
  addHeader("Expect:");
  // A new stream names the one before it, while other requests name the current one.
  const std::string& stream = transfer.isStream ? state->formerStream : state->streamId;
  if (!stream.empty()) addHeader("Stream: " + stream);
  // Numbered when started, not when sent. The first write after CloseStream gets 1 again.
  if (request.inOrder && !request.IsRead()) addHeader("Turn: " + std::to_string(++state->turn));

  CURL* handle = transfer.handle = curl_easy_init();
  curl_easy_setopt(handle, CURLOPT_URL, request.address.c_str());
  curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  // Without a certificate a name's address isn't looked up again: who answers there has proved to know the player
  // (KnownSession.h). Before the first answer it is, since a name that wasn't found may be there by now.
  if (state->hasAnswered && request.address.starts_with("http:"))
    curl_easy_setopt(handle, CURLOPT_DNS_CACHE_TIMEOUT, -1L);
  curl_easy_setopt(handle, CURLOPT_TCP_KEEPALIVE, 1L);
  curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS, connectMilliseconds);
  if (request.method != "GET") {
    // curl doesn't copy the body, so the request must stay unchanged while the handle runs. These
    // fields alone would make it a POST; CUSTOMREQUEST puts the real method in its place.
    curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.data());
    curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE, static_cast<long>(request.body.size()));
    curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, request.method.c_str());
  }
  curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.headers);
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, TakeBody);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.isStream ? &state->unread : &transfer.answer.body);
  curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, TakeHeader);
  curl_easy_setopt(handle, CURLOPT_HEADERDATA, &transfer.events);
  curl_easy_setopt(handle, CURLOPT_PRIVATE, &transfer);
  curl_multi_add_handle(state->multi, handle);
}

namespace {

std::string LocationOf(CURL* handle) {
  const char* location = nullptr;
  // Redirects aren't followed, as Start doesn't ask for it; curl only tells where one would lead,
  // or null.
  curl_easy_getinfo(handle, CURLINFO_REDIRECT_URL, &location);
  return location ? location : "";
}

std::string PlaceOf(CURL* handle) {
  const char* host = nullptr;
  long port = 0;
  curl_easy_getinfo(handle, CURLINFO_PRIMARY_IP, &host);
  curl_easy_getinfo(handle, CURLINFO_PRIMARY_PORT, &port);
  return (host ? host : "") + (":" + std::to_string(port));
}

DateTime DateOf(CURL* handle) {
  curl_header* date = nullptr;
  const bool isTold = curl_easy_header(handle, "date", 0, CURLH_HEADER, -1, &date) == CURLHE_OK;
  // Widened to 64 bits before the multiplication, since time_t may have just 32. Without the
  // header the date is a default one.
  return isTold ? DateTime::FromUnixMilliseconds(std::int64_t{curl_getdate(date->value, nullptr)} * 1000) : DateTime();
}

}  // namespace

// --- Each frame

static const WhileHidden transfers([] {
  if (HttpClient::Instance()) HttpClient::GoOn();
});

void HttpClient::OnFrame() {
  // Events go out before answers, so whoever gets an answer has already been told the events read
  // up to then.
  Perform();
  Wait();
  DeliverEvents();
  Deliver();
}

void HttpClient::Wait() {
  // Each poll lasts at most 10 milliseconds. The time adds up over calls while something is still
  // due, so a hanging server costs about 15 seconds in all and not in each frame.
  while (Clock::IsSimulated() && HasToWait() && state->waited < longestWait) {
    const auto start = std::chrono::steady_clock::now();
    curl_multi_poll(state->multi, nullptr, 0, 10, nullptr);
    Perform();
    state->waited += std::chrono::steady_clock::now() - start;
  }
  if (!HasToWait()) state->waited = {};
}

// Starts what may start, and lets all connections go on. Of those in order, what is read between two writes is asked
// for together: one after the other would take a distant server many times as long.
void HttpClient::Perform() {
  // Sent in order as read A, read B, write C, read D: A and B start together, C waits for both,
  // and D waits for C, even though C hasn't started itself.
  bool isReading = false, isWriting = false;
  for (Transfer& transfer : state->transfers) {
    // An answered one no longer blocks others, even before its callback has run; one that is held
    // back still does.
    if (transfer.IsAnswered()) continue;
    const bool isInOrder = transfer.request.inOrder, isRead = transfer.request.IsRead();
    const bool hasToWait = isInOrder && (isWriting || (isReading && !isRead));
    if (transfer.IsWaitingForTurn() && !hasToWait) Start(transfer);
    isReading |= isInOrder && isRead;
    isWriting |= isInOrder && !isRead;
  }
  int running = 0;
  curl_multi_perform(state->multi, &running);
  ReadEvents();
  TakeResults();
}

void HttpClient::TakeResults() {
  int left = 0;
  bool hasRoom = false;
  while (const CURLMsg* message = curl_multi_info_read(state->multi, &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    // Copied first, because the message is no longer valid once its handle has left the multi
    // handle.
    const CURLcode result = message->data.result;
    CURL* handle = message->easy_handle;
    Transfer* transfer = nullptr;
    curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    curl_multi_remove_handle(state->multi, handle);
    state->hasAnswered |= status > 0;
    // An HTTP error such as 404 is no failure here; it arrives as an answer with that status.
    if (result != CURLE_OK || transfer->trouble.answerIsLost)
      transfer->Fail(result == CURLE_OK ? "the answer was lost" : curl_easy_strerror(result));
    else if (transfer->trouble.answer)
      transfer->answer.body = *transfer->trouble.answer;
    // Set after Fail, which would wipe it, so a transfer that broke off can still tell its status
    // and place.
    transfer->answer.status = static_cast<int>(status);
    transfer->answer.location = LocationOf(handle);
    transfer->answer.date = DateOf(handle);
    transfer->answer.place = PlaceOf(handle);
    transfer->isDone = true;
    // Answers may come out of order: after 3 a count of 2 must not lower it.
    state->eventsDue = std::max(state->eventsDue, transfer->events);
    hasRoom |= transfer->request.inOrder;
  }
  // The end of one in order may let the next start, which then needn't wait for another frame.
  if (hasRoom) Perform();
}

bool HttpClient::HasToWait() const {
  const Transfer* stream = state->stream.get();
  // An open stream owes at least one event, even when no answer has announced any.
  if (stream && !stream->isDone && !stream->IsHeldBack() && state->eventsSeen < std::max(state->eventsDue, 1))
    return true;
  return std::any_of(state->transfers.begin(), state->transfers.end(), [](const Transfer& transfer) {
    return transfer.handle && !transfer.isDone && !transfer.IsHeldBack();
  });
}

void HttpClient::Deliver() {
  // Finished transfers move to a list of their own and are called after the loops, since a
  // callback may send again and so change the list in `state`.
  std::list<Transfer> ready;
  bool isOrderTaken = false, hasMoved = false;
  for (auto transfer = state->transfers.begin(); transfer != state->transfers.end();) {
    const auto next = std::next(transfer);
    const HttpRequest& request = transfer->request;
    if (request.onProgress && transfer->handle && !transfer->isDone) transfer->TellProgress();
    // With a limit of 15, a start at 10 and the last bytes at 30, a download is late after 45, not
    // after 25.
    const double since = std::max(transfer->start, transfer->lastArrival);
    const bool isLate = request.timeOut > 0 && Clock::RealTime() > since + request.timeOut;
    if (isLate && (!transfer->isDone || transfer->IsHeldBack())) {
      // Taken out here because the transfer is destroyed at the end of this call, and curl must
      // not go on with it.
      if (transfer->handle && !transfer->isDone) curl_multi_remove_handle(state->multi, transfer->handle);
      transfer->Fail("Request timeout");
      // Without this the delay could keep the failure from being delivered now.
      transfer->trouble.delay = 0;
    }
    const bool isReady =
        transfer->IsAnswered() && transfer->frame < Clock::Frame() && !(request.inOrder && isOrderTaken);
    // The first in order that isn't ready holds back all later ones in order, so their answers
    // come in the order of sending.
    isOrderTaken |= request.inOrder && !isReady;
    if (isReady) {
      // A timeout doesn't count as movement, so when the server is gone the waiting ones don't get
      // a new limit each time one fails.
      hasMoved |= request.inOrder && transfer->answer.error.empty();
      ready.splice(ready.end(), state->transfers, transfer);
    }
    transfer = next;
  }
  // Requests that wait for their turn don't time out as long as those before them are answered.
  for (Transfer& transfer : state->transfers)
    if (hasMoved && transfer.IsWaitingForTurn()) transfer.start = Clock::RealTime();
  for (Transfer& transfer : ready) transfer.onAnswer(transfer.answer);
}

// --- The stream

void HttpClient::OpenStream(HttpRequest request, Callback<std::string, std::string> onEvent, Callback<> onEnd) {
  // The former stream ends without its onEnd, and its id moves to formerStream, which Start sends
  // along.
  CloseStream();
  state->stream = std::make_unique<Transfer>();
  state->stream->request = std::move(request);
  // Must be set before Start, which chooses the stream header and the target of the data by it.
  state->stream->isStream = true;
  state->onEvent = std::move(onEvent);
  state->onEnd = std::move(onEnd);
  if (*trouble) state->stream->trouble = (*trouble)(state->stream->request);
  if (state->stream->trouble.isLost)
    state->stream->Fail("the request was lost");
  else
    Start(*state->stream);
  Perform();
}

void HttpClient::CloseStream() {
  if (state->stream && state->stream->handle && !state->stream->isDone)
    curl_multi_remove_handle(state->multi, state->stream->handle);
  state->stream.reset();
  state->unread.clear();
  state->events.clear();
  // A stream that never got an id leaves the former one in place, so the last known id is sent
  // again.
  if (!state->streamId.empty()) state->formerStream = std::exchange(state->streamId, {});
  state->eventsDue = state->eventsSeen = state->turn = 0;
}

void HttpClient::SetStreamId(std::string id) { state->streamId = std::move(id); }

void HttpClient::ReadEvents() {
  // A blank line ends an event; text after the last one stays until more arrives. "event: put", a
  // line break and "data: {}" become the name "put" and the data "{}".
  for (std::size_t end; (end = state->unread.find("\n\n")) != std::string::npos; state->unread.erase(0, end + 2)) {
    const std::string event = state->unread.substr(0, end);
    const std::size_t data = event.find("\ndata: ");
    // Blocks without a name or data count as seen too, though they aren't delivered.
    ++state->eventsSeen;
    if (event.starts_with("event: ") && data != std::string::npos)
      state->events.emplace_back(event.substr(7, data - 7), event.substr(data + 7));
  }
}

void HttpClient::DeliverEvents() {
  if (state->stream && state->stream->IsHeldBack()) return;
  while (!state->events.empty()) {
    // Taken out before the call, since the handler may close the stream. That also empties the
    // queue, so the loop ends without touching the stream that is gone.
    const auto [name, data] = std::move(state->events.front());
    state->events.pop_front();
    state->onEvent(name, state->stream->trouble.answer.value_or(data));
  }
  if (!state->stream || !state->stream->isDone) return;
  // The same fault in a row is logged once. A stream that ends without one clears the memory, so
  // the fault is told again later.
  if (const std::string& why = state->stream->answer.error; why != std::exchange(state->lastFault, why) && !why.empty())
    Log::Warning("[HttpClient] " + state->stream->request.address + ": " + why);
  // Copied, and the old stream closed first, because onEnd may open a new stream, which replaces
  // the stored callback and must not be closed here.
  const Callback<> onEnd = state->onEnd;
  CloseStream();
  onEnd();
}
