/*
 * Answers the requests of games from one store, which holds the tree, accounts, files and
 * pictures, and does planned work between them. Respond sees to the password check, and Route
 * picks the operation by the first segment of the path. Requests that may write run inside Do, as
 * one step that is undone when something throws. `news` gathers what came of the step: other
 * clouds are told within it, streams here after it. GoOn and MeetOthers carry on streams, due work
 * and the exchange with other clouds apart from single requests.
 */
#include "cloud/Cloud.h"

#include <algorithm>
#include <chrono>
#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"
#include "cloud/EachDay.h"
#include "cloud/FunctionResult.h"
#include "cloud/Guesses.h"
#include "cloud/InvitationPage.h"
#include "cloud/Limits.h"
#include "cloud/MachineAddresses.h"
#include "cloud/OnFirstRead.h"
#include "cloud/Ordered.h"
#include "cloud/PageTexts.h"
#include "cloud/PasswordCheck.h"
#include "cloud/Publications.h"
#include "cloud/Refusal.h"
#include "cloud/Request.h"
#include "cloud/Rights.h"
#include "cloud/Store.h"
#include "cloud/StreamRequest.h"
#include "cloud/TreePath.h"
#include "cloud/functions/Contests.h"
#include "cloud/simulated/Neighbours.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Photo.h"
#include "engine/Vault.h"

// Which operation answers to the first segment of a path.
struct Cloud::Road {
  const char* name;
  Answer (Cloud::*run)(const Request& request);
};
const Cloud::Road Cloud::roads[] = {
    {"tree", &Cloud::OnTree},       {"accounts", &Cloud::OnAccounts},
    {"events", &Cloud::OnEvents},   {"functions", &Cloud::OnFunction},
    {"files", &Cloud::OnFile},      {"images", &Cloud::OnImage},
    {"content", &Cloud::OnContent}, {"config", &Cloud::OnConfig},
    {"api", &Cloud::OnBrand},       {"v1", &Cloud::OnShorten},
    {"l", &Cloud::OnLink},
};

namespace {

Answer ToAnswer(const nlohmann::json& json) {
  // Bytes that aren't valid UTF-8 are replaced; by default dump would throw on them.
  return {200, json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace)};
}

std::string TextOf(const nlohmann::json& body, const char* name) {
  // A body that is an array or a bare value is treated like an object without that name, so both
  // get the same refusal.
  const auto found = body.is_object() ? body.find(name) : body.end();
  if (found == body.end() || !found->is_string()) throw Refusal{400, std::string("there is no text \"") + name + "\""};
  return *found;
}

Refusal NoSuchThing() { return {404, "there is no such thing here"}; }

// The address by which is shared out what all see; empty for this machine, which has no limit.
std::string SharerOf(const Request& request) { return request.IsFromHere() ? std::string() : request.sender; }

// Parameters as the arguments of a function: a GET has no body.
nlohmann::json Arguments(const Request& request) {
  return request.method == "GET" ? nlohmann::json(request.parameters) : request.Json();
}

// Why something couldn't be done; none when it was.
std::optional<Refusal> FaultOf(const std::function<void()>& act) {
  try {
    act();
    return {};
  } catch (const Refusal& refusal) {
    return refusal;
  } catch (const std::exception& fault) {
    // Whatever isn't a Refusal becomes a 500 and so never looks like the 503 that means "later".
    // NeedsMore is no std::exception and passes through.
    return Refusal{500, fault.what()};
  }
}

// Ends a request that was to take little effort.
struct NeedsMore {};

// Nothing can be done now, but all of it later.
bool IsAway(const Refusal& fault) { return fault.status == 503; }

}  // namespace

Answer ToAnswer(const Refusal& refusal) {
  Answer answer = ToAnswer(nlohmann::json{
      {"error", refusal.reason}, {"errorCode", refusal.status}, {"message", refusal.reason}, {"success", false}});
  answer.status = refusal.status;
  return answer;
}

// --- Start

std::unique_ptr<Cloud> Cloud::Open(const Options& options, std::string& error) {
  std::unique_ptr<Store> store = Store::Open(options.data, error, options.replacesDamaged);
  if (!store) return nullptr;
  auto cloud = std::unique_ptr<Cloud>(new Cloud(options, std::move(store)));
  // The cloud doesn't open without this. Faults in the lists, the seeds and the calendar below are
  // only logged.
  if (const auto fault = FaultOf([&] { cloud->clouds.Join(); })) return error = fault->reason, nullptr;
  if (const auto fault = FaultOf([&] { Ordered::Complete(*cloud->store); }))
    Log::Error("[Cloud] Not all lists are in order: " + fault->reason);
  cloud->Plant(options.seeds, "seeds");
  cloud->Plant(options.content + "/seeds.json", "seeds of the content");
  Publications(*cloud->store, options.content + "/free_decor").Note(cloud->Now());
  if (const auto fault = FaultOf([&] { cloud->Do(&EachDay::Begin); }))
    Log::Error("[Cloud] The calendar can't be written: " + fault->reason);
  cloud->DoDueWork();
  return cloud;
}

Cloud::Cloud(const Options& options, std::unique_ptr<Store> opened)
    : options(options),
      store(std::move(opened)),
      tree(*store, [this] { return Now(); }),
      accounts(*store),
      agenda(*store),
      clouds(*store),
      book(*store),
      streams(tree, !options.now) {}

Cloud::~Cloud() = default;

// Nodes that come with the game replace their older form when the file has changed.
void Cloud::Plant(const std::string& file, const char* noted) {
  const auto text = Files::Read(file);
  if (!text) return;
  const auto fault = FaultOf([&] {
    // As long as the file is the same, its nodes aren't written again, and what has changed in
    // them since stays.
    if (store->Get(noted) == Vault::Sha256(*text)) return;
    Do([&](const Work& work) {
      const nlohmann::json seeds = ReadJson(*text);
      for (const auto& [path, node] : seeds.items()) work.Write({{TreePath::Clean(path), node}});
      // Noted after the nodes: if one of them throws, the next start tries the file again.
      store->Set(noted, Vault::Sha256(*text));
    });
  });
  if (fault) Log::Error("[Cloud] " + file + " can't be planted: " + fault->reason);
}

std::int64_t Cloud::Now() const {
  using namespace std::chrono;
  // A clock from the options is taken as it is, without the difference to other clouds. With it,
  // Respond does due work before each answer, and Tell hands out all news at once.
  if (options.now) return options.now();
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() - clouds.Ahead();
}

// --- Every request

Work Cloud::Here() { return {tree, agenda, news, *store, Now()}; }

void Cloud::Do(const std::function<void(const Work&)>& act) {
  if (clouds.IsLate()) MeetOthers();
  // Cleared out here as well as in the step: should the store refuse before `act` runs, HearLater
  // must not get the news of the step before.
  news = {};
  try {
    store->Do([&] {
      news = {};
      act(Here());
      // After `act` and still in the step, so that others hear nothing of a change that failed.
      clouds.Tell(news);
    });
  } catch (const Refusal& fault) {
    if (IsAway(fault)) clouds.HearLater(news);
    throw;
  }
  // Only now is it certain what was written and planned. An exception leaves before this point,
  // and nobody here is told.
  NoteDueWork();
  Tell(news);
}

// All games that listen here.
void Cloud::Tell(const News& told) {
  // The request for a stream may have come to another cloud than the one where it's open. Its
  // wishes travel with the news and take effect where the stream is found.
  if (Streams::Stream* stream = streams.Find(told.stream)) {
    const StreamRequest request(ReadJson(told.wishes));
    // Forgetting comes first, so a request that gives up a name and asks for it anew ends up
    // listening.
    for (const std::string& name : request.forget) streams.Forget(*stream, name);
    streams.Listen(*stream, told.player, request.listen);
  }
  streams.Changed(told.written);
  while (options.now && streams.HasNews()) streams.TellSome(std::chrono::seconds(1));
}

std::optional<Answer> Cloud::Respond(const Request& request, std::size_t effort) {
  constexpr std::size_t bytes = 5;  // of a body may be a value
  // No answer means that the request needs a greater effort. A body of 5000 bytes may hold 1000
  // values, so with an effort of 900 it isn't even begun, unless Limits::request is 900 or less.
  if (effort < std::min(Limits::request, request.body.size() / bytes)) return {};
  Answer answer;
  if (options.now)
    DoDueWork();
  else if (streams.IsEmpty() && !IsOneOfMany())
    DoDueWork(std::chrono::milliseconds(50));  // the rest comes between the answers
  try {
    // Who calls may bring a check that has run already. Otherwise it runs here and holds up this
    // thread, and then a copy of the request that carries it starts over; that one doesn't come in
    // here again.
    if (!request.check)
      if (const auto check = CheckFor(request)) {
        Request checked = request;
        (checked.check = check)->Run();
        return Respond(checked, effort);
      }
    if (request.check && request.check->lacksMemory) throw Refusal{503, "no password can be checked now: try again"};
    // Of many guesses at once only the first are answered.
    if (request.check) Guesses::Check(tree, request.sender, WayIn(request).Person(), Now());
    // In a step of its own, because SignIn or Link will throw for this request, and a note made in
    // their step would be undone with it.
    if (request.check && !request.check->isRight)
      Do([&](const Work& work) { Guesses::NoteFailure(work, request.sender, WayIn(request).Person()); });
    // Functions write, however they are called.
    const bool onlyReads = request.method == "GET" && !request.PathFrom(0).starts_with("functions/");
    if (onlyReads)
      answer = Route(request, effort);
    else
      Do([&](const Work& work) {
        // Taken in the same step as the request's changes: either both are kept or neither is.
        if (request.turn) book.TakeTurn(request.stream, request.turn);
        const std::int64_t before = store->BytesTaken();
        answer = Route(request, effort);
        // Reached only when the operation didn't throw, so a refused request isn't charged. The
        // difference can be negative when something was deleted.
        if (const std::int64_t grown = store->BytesTaken() - before; grown && !request.IsFromHere())
          growth.Add(request.sender, grown, store->BytesLeft(), work.now);
      });
    if (!options.key.empty()) store->Sync();  // nobody else may have that game
  } catch (const Refusal& refusal) {
    answer = ToAnswer(refusal);
  } catch (const NeedsMore&) {
    // The exception has gone through Do, so nothing of the attempt is left, and the whole request
    // can run again with more effort.
    return {};
  } catch (const nlohmann::json::type_error& fault) {
    answer = ToAnswer(Refusal{400, fault.what()});  // an argument of the wrong kind
  }
  // Refused requests come here, too, so their answers also bring what the stream has to tell.
  if (Streams::Stream* stream = streams.Find(request.stream)) {
    streams.TellNow(*stream);
    answer.events = stream->events;
  }
  return answer;
}

Answer Cloud::Route(const Request& request, std::size_t effort) {
  // Counts what the operation takes from the tree as long as this object lives, so it has to stand
  // before the operation is run.
  const Tree::Limit limit(tree, effort);
  // A browser that is given the cloud's plain address shows how to play there.
  const std::string name = request.path.empty() ? "l" : request.path[0];
  const auto* road = std::ranges::find_if(roads, [&name](const Road& each) { return name == each.name; });
  if (road == std::end(roads)) throw NoSuchThing();
  try {
    Answer answer = (this->*road->run)(request);
    answer.effort = limit.Taken();
    return answer;
  } catch (const Refusal& refusal) {
    // With a small effort a 413 may only mean that it didn't suffice. At Limits::request it's
    // final, and the game gets it.
    if (refusal.status == 413 && effort < Limits::request) throw NeedsMore();
    throw;
  }
}

void Cloud::NoteDueWork() {
  // If the agenda can't be read, it's tried again in a minute; without a time, the work would be
  // forgotten until the next change.
  if (FaultOf([this] { nextDueWork = agenda.First().time; })) nextDueWork = Now() + 60'000;
}

void Cloud::DoDueWork(std::chrono::milliseconds time) {
  const std::int64_t now = Now();
  // The time limits when another entry may begin, not how long it takes: the first is tried even
  // with a time of 0, and one that takes two seconds is finished.
  const auto end = std::chrono::steady_clock::now() + time;
  // The clock may be put back meanwhile: what follows by the new time isn't due.
  while (DoNextDueWork(std::min(now, Now())) && std::chrono::steady_clock::now() < end) continue;
}

// In a step of its own: what fails holds up no other. While the store can't write, all waits.
bool Cloud::DoNextDueWork(std::int64_t until) {
  LookAtClock();
  // False ends the loops of the callers: nothing is due, or all has to wait. True means that this
  // entry is settled, whether it was done, put off or left to another cloud.
  if (nextDueWork > until) return false;
  Agenda::Entry entry;
  const auto fault = FaultOf([&] {
    Do([&](const Work& work) {
      agenda.LookAnew();
      entry = agenda.First();
      if (entry.time > until) return;  // another cloud has done it
      // Removed before it's done, so that work which plans itself again under the same name keeps
      // its new entry.
      agenda.Remove(entry.name);
      DueWork::Do(work, entry);
    });
  });
  if (!fault || (!IsAway(*fault) && PutOff(entry, *fault))) return true;
  constexpr std::int64_t pause = 1000;
  // The failed step didn't renew this time. Without the pause the same entry would be due again at
  // once, over and over.
  nextDueWork = Now() + pause;
  return false;
}

// What was planned by a clock that was ahead would wait until that day.
void Cloud::LookAtClock() {
  constexpr std::int64_t much = 3'600'000;
  const std::int64_t now = Now();
  // If it was 15:00 and is now 13:30, the calendar is begun anew; at 14:30 it isn't. When that
  // fails, lastTime stays, and the next call tries again.
  if (lastTime > now + much && FaultOf([this] { Do(&EachDay::Begin); })) return;
  lastTime = now;
}

// The day's work and other chains would end for good with one value that can't be read for a moment.
bool Cloud::PutOff(const Agenda::Entry& entry, const Refusal& fault) {
  constexpr std::int64_t anHour = 3'600'000;
  constexpr int unknown = 501;
  Log::Error("[Cloud] " + entry.name + " failed: " + fault.reason);
  // False only when putting off couldn't be written either; then DoNextDueWork makes a pause.
  return !FaultOf([&] {
    Do([&](const Work& work) {
      agenda.LookAnew();
      // The failed step was undone, so the entry should be the first again, with the same time and
      // details.
      if (agenda.First() != entry) return;  // another cloud has done it
      agenda.Remove(entry.name);
      // With a 501 the entry is dropped for good. With other faults it comes again in an hour,
      // with the same details.
      if (fault.status != unknown) agenda.Set({entry.name, work.now + anHour, entry.details});
    });
  });
}

void Cloud::GoOn(std::chrono::milliseconds time) {
  using Clock = std::chrono::steady_clock;
  streams.TellSome(time);
  const auto start = Clock::now();
  // With a clock from the options Respond does the due work, and among several clouds it's left to
  // the first.
  if (options.now || !clouds.IsFirst() || start < nextTurn) return;
  while (DoNextDueWork(Now()) && Clock::now() < start + time) continue;
  const auto end = Clock::now();
  // After 10 ms of work there is none for the next 20, so it takes about a third of the time at
  // most while games wait.
  nextTurn = end + 2 * (end - start);
}

int Cloud::UntilDueWork() const {
  using namespace std::chrono;
  // -1 stands for no time to wait for: nothing is planned, no stream is open here, or the work is
  // another cloud's.
  if (nextDueWork == Agenda::never || streams.IsEmpty() || !clouds.IsFirst()) return -1;
  // Rounded up, since a waiter who comes a fraction too early would find that it isn't time yet.
  const std::int64_t turn = ceil<milliseconds>(nextTurn - steady_clock::now()).count();
  // The later of the two counts, as both must have come. The bounds, 0 and an hour, also make it
  // fit into an int.
  return static_cast<int>(std::clamp<std::int64_t>(std::max(nextDueWork - Now(), turn), 0, 3'600'000));
}

std::string Cloud::Caller(const Request& request) const {
  return request.token.empty() ? std::string() : accounts.WhoHas(request.token, Now());
}

std::size_t Cloud::LargestBody(const Request& head) const {
  // Accounts come before the test of the token, so that a game whose token has ended can still
  // renew it.
  if (head.token.empty() || head.PathFrom(0).starts_with("accounts/")) return Limits::strangersBody;
  // A game gets a new token then, and sends it again.
  if (Caller(head).empty()) throw Refusal{401, "the token isn't known or has ended"};
  return Limits::body;
}

// --- Accounts

Answer Cloud::OnAccounts(const Request& request) {
  const std::string act = request.PathFrom(1);
  const nlohmann::json body = request.Json();
  if (request.method != "POST") throw Refusal{405, "accounts take POST"};
  if (act == "new") return ToAnswer(accounts.SignUp(Now()));
  if (act == "renew") return ToAnswer(accounts.Renew(TextOf(body, "secret"), Now()));
  if (act == "signout") return accounts.SignOut(TextOf(body, "secret")), ToAnswer(nlohmann::json::object());
  if (act == "known") {
    // Anything but a list of texts throws a type_error here, which Respond turns into a 400.
    const std::vector<std::string> beginnings = body.value("secrets", nlohmann::json::array());
    return ToAnswer(nlohmann::json{{"proofs", accounts.Prove(beginnings, TextOf(body, "word"), request.place)}});
  }
  if (act != "signin" && act != "email" && act != "link") throw NoSuchThing();

  if (act != "link") {
    const nlohmann::json account = accounts.SignIn(WayIn(request), request.check.get(), request.IsFromHere(), Now());
    // SignIn throws for a wrong password, so this is reached only with the right one.
    if (request.check) Guesses::NoteSuccess(Here(), request.sender, WayIn(request).Person());
    return ToAnswer(account);
  }
  const std::string caller = Caller(request);
  if (caller.empty()) throw Refusal{401, "nobody is signed in"};
  return ToAnswer(accounts.Link(caller, WayIn(request), request.check.get()));
}

Accounts::Way Cloud::WayIn(const Request& request) const {
  const nlohmann::json body = request.Json();
  return request.PathFrom(1) == "email" ? accounts.OfEmail(TextOf(body, "email"))
                                        : Accounts::OfProvider(TextOf(body, "provider"), TextOf(body, "account"));
}

std::shared_ptr<PasswordCheck> Cloud::CheckFor(const Request& request) const {
  if (request.path.empty() || request.path[0] != "accounts") return nullptr;
  const std::string path = request.PathFrom(0);
  const std::pair<const std::string, std::string> key("key", options.key);
  if (!options.key.empty() && !std::ranges::count(request.parameters, key))
    throw Refusal{403, "this cloud is another game's own"};
  const bool isByProvider = path == "accounts/signin" || path == "accounts/link";
  // Null means that no password is asked. By e-mail there is always one; with a provider it
  // depends on the options and on whether the request came by a proxy.
  if (path != "accounts/email" && !(isByProvider && (options.asksPasswords || request.isByProxy))) return nullptr;
  const Accounts::Way way = WayIn(request);
  // Asked before the check runs, and again by Respond after it, because other guesses may have
  // failed meanwhile.
  Guesses::Check(tree, request.sender, way.Person(), Now());
  return std::make_shared<PasswordCheck>(accounts.CheckFor(way, TextOf(request.Json(), "password")));
}

// --- The tree

Answer Cloud::OnTree(const Request& request) {
  std::string path = request.PathFrom(1);
  // "users/a.json" and "users/a" are the same node.
  if (path.ends_with(".json")) path.resize(path.size() - 5);
  path = TreePath::Clean(path);
  const std::string caller = Caller(request);
  if (request.method == "GET") {
    Rights::CheckRead(caller, tree, path);
    if (const OnFirstRead* first = OnFirstRead::Find(tree, path)) {
      const Tree::Limit none(tree, SIZE_MAX);  // it isn't the player's work
      // Respond runs a GET outside of Do, so what the first read has to write needs a step of its
      // own, before the node is read below.
      Do([first](const Work& work) { first->Do(work); });
    }
    const Query query(request.parameters);
    return query.IsEmpty() ? ToAnswer(tree.Read(path)) : Answer{200, tree.Read(path, query).dump()};
  }

  // The writing methods all become values by path, with null for a node that goes, so that
  // WriteFor gets them together in one call.
  Tree::Values values;
  if (request.method == "PUT")
    values[path] = request.Json();
  else if (request.method == "DELETE")
    values[path] = nullptr;
  else if (request.method == "PATCH") {
    const nlohmann::json nodes = request.Json();
    if (!nodes.is_object()) throw Refusal{400, "a PATCH takes an object of nodes by path"};
    if (nodes.size() > Limits::places) throw Refusal{413, "these are too many places"};
    for (const auto& [below, value] : nodes.items()) values[TreePath::Clean(path + "/" + below)] = value;
  } else
    throw Refusal{405, "the tree takes GET, PUT, PATCH and DELETE"};
  Here().WriteFor(caller, values);
  return ToAnswer(nlohmann::json::object());
}

// --- Changes

// Nobody may have noticed yet that the former one has ended. What still comes of it must not undo anything.
std::shared_ptr<Streams::Stream> Cloud::OpenStream(const std::string& former, bool isByProxy) {
  if (!former.empty()) CloseStream(former);
  // The cloud's id takes the place of as many random letters, so the stream's id keeps its length
  // and shows which cloud opened it.
  const std::string id = clouds.Id() + Vault::RandomId().substr(clouds.Id().size());
  // Comes before the stream itself: if it can't be written, no stream is open that the book
  // doesn't know.
  Do([&](const Work&) { book.Open(id); });
  return streams.Open(id, Now(), options.asksPasswords || isByProxy);
}

void Cloud::CloseStream(const std::string& id) {
  streams.Close(id);
  // Those that wait in `ended` are tried again by EndSomeStreams.
  if (!EndStream(id)) ended.insert(id);
}

// What its game left to be done at its end is done in its name. False while nothing can be written.
bool Cloud::EndStream(const std::string& id) {
  const auto fault = FaultOf([&] {
    constexpr std::size_t mostValues = 5000;  // others wait meanwhile
    Do([&](const Work& work) {
      const Tree::Limit limit(tree, mostValues);
      // Closing and writing are one step, so what was left is neither lost when the store is away
      // nor written twice.
      if (const auto will = book.Close(id)) work.WriteFor(will->player, will->values);
    });
  });
  if (!fault) return true;
  if (IsAway(*fault)) return false;
  Log::Warning("[Cloud] What a player left to be written: " + fault->reason);
  // The failed step took back the closing, too. It's closed once more without the values, which
  // would only fail again.
  FaultOf([&] { Do([&](const Work&) { book.Close(id); }); });
  return true;
}

// Those that couldn't be ended in time. There may be thousands, and players wait meanwhile.
void Cloud::EndSomeStreams() {
  constexpr std::chrono::milliseconds atOnce(5);
  const auto end = std::chrono::steady_clock::now() + atOnce;
  // The first one that can't be ended stops the loop and stays in the list: the store can't write
  // then, and the others would fail alike.
  while (!ended.empty() && std::chrono::steady_clock::now() < end && EndStream(*ended.begin()))
    ended.erase(ended.begin());
}

Answer Cloud::OnEvents(const Request& request) {
  const std::string caller = Caller(request), stream = request.PathFrom(1);
  if (!book.IsOpen(stream)) throw Refusal{404, "there is no such stream"};
  if (request.body.size() > Limits::wishes) throw Refusal{413, "nobody listens to so much"};
  const StreamRequest asked(request.Json());
  // All places are checked before anything is noted, so one that isn't allowed refuses the whole
  // request.
  for (const auto& [name, wish] : asked.listen) Rights::CheckListen(caller, wish.first);
  book.Leave(stream, {caller, asked.atEnd});
  // Only noted here. Tell starts the listening after the step, at whichever cloud has the stream.
  if (!asked.listen.empty() || !asked.forget.empty())
    news.stream = stream, news.player = caller, news.wishes = request.body;
  return ToAnswer(nlohmann::json::object());
}

// --- Other clouds

bool Cloud::IsOneOfMany() const { return store->IsShared(); }

// They may have written what games listen to here, or planned work; and some may have ended.
void Cloud::MeetOthers() {
  // Who was late meets them at once, and streams whose end couldn't be written wait for nobody.
  if (!clouds.IsTimeToMeet() && !clouds.IsLate()) return EndSomeStreams();
  const auto fault = FaultOf([this] {
    if (!clouds.ShowUp()) streams.CutOffAll();
    // Each piece of news is told by itself, so that one with a fault doesn't hold back the rest.
    for (const News& told : clouds.Hear())
      if (const auto fault = FaultOf([&] { Tell(told); })) Log::Warning("[Cloud] " + fault->reason);
    agenda.LookAnew();
    NoteDueWork();
    for (const std::string& cloud : clouds.Ended()) {
      constexpr std::size_t atOnce = 20;
      if (ended.size() >= atOnce) break;
      // At most 20 streams are fetched at a time. The ended cloud is forgotten only once a search
      // finds none left, so whatever couldn't be ended yet is found again later.
      const std::vector<std::string> left = book.OfCloud(cloud, atOnce);
      ended.insert(left.begin(), left.end());
      if (left.empty()) clouds.Forget(cloud);
    }
    EndSomeStreams();
  });
  if (fault && !IsAway(*fault)) Log::Error("[Cloud] " + fault->reason);
}

// --- Functions

Answer Cloud::OnFunction(const Request& request) {
  const std::string caller = Caller(request);
  if (caller.empty()) throw Refusal{401, "nobody is signed in"};
  const Function::Run run = Function::Find(request.PathFrom(1));
  if (!run) throw NoSuchThing();
  // This runs in the step that Respond began: a function that throws a Refusal leaves nothing of
  // what it wrote.
  const Function::Result result = run({Here(), request.PathFrom(1), caller, SharerOf(request), Arguments(request)});
  return ToAnswer(nlohmann::json{{"message", result.message}, {"success", true}, {"data", result.data}});
}

// --- Files and pictures

Answer Cloud::OnFile(const Request& request) {
  const std::string caller = Caller(request);
  if (caller.empty()) throw Refusal{401, "nobody is signed in"};
  // The path is files/playerdata/ID/NAME, so with fewer than four segments no file is named.
  if (request.path.size() < 4 || request.path[1] != "playerdata" || request.path[2] != caller)
    throw Refusal{403, "this is not yours"};
  const std::string key = "file/" + TreePath::Clean(request.PathFrom(1));
  if (request.method == "PUT") return store->Set(key, request.body), ToAnswer(nlohmann::json::object());
  const auto file = store->Get(key);
  if (!file) throw NoSuchThing();
  return {200, *file, "application/octet-stream"};
}

Answer Cloud::Picture(const std::string& name) const {
  // A picture in the store comes before one of the designs that belong to the content, which are
  // only looked for when there is none.
  auto picture = store->Get("image/" + TreePath::Clean(name));
  if (const std::string room = picture ? "" : Contests::PaintedRoom(TreePath::Clean(name)); !room.empty())
    picture = Files::Read(options.content + "/designs/" + room + ".jpg");
  // Some were put in before anybody looked at them.
  if (!picture || !Photo::FaultOf(*picture).empty()) throw NoSuchThing();
  return {200, *picture, "image/jpeg"};
}

Answer Cloud::LastWinner(const std::string& file) {
  // Everybody asks for it without an account, and finding it takes a while.
  constexpr std::int64_t kept = 60'000;
  // The answer is kept for a minute, even when it's null, so a missing winner isn't searched for
  // each time. If the clock was put back, it's found anew instead of being kept until that time
  // comes again.
  if (const std::int64_t now = Now(); now >= winnerTime + kept || now < winnerTime)
    lastWinner = Contests::LastWinner(tree, now).value_or(nlohmann::json()).dump(), winnerTime = now;
  const nlohmann::json winner = nlohmann::json::parse(lastWinner);
  if (winner.is_null()) throw NoSuchThing();
  const std::string contest = winner["votingId"], player = winner["playerId"];
  if (file == "player_data.json") return ToAnswer(winner);
  if (file == "splash.jpg") return Picture("voting_submissions/" + player + "/" + contest + ".jpg");
  if (file != "increment.txt") throw NoSuchThing();
  // Year and week, as in "beach_2027_9".
  const std::size_t week = contest.rfind('_'), year = contest.rfind('_', week - 1);
  // stoi stops at the "_", so "2027_9" reads as 2027, and the number is 202709. A later week or
  // year gives a greater one.
  const int number = 100 * std::stoi(contest.substr(year + 1)) + std::stoi(contest.substr(week + 1));
  return {200, std::to_string(number), "text/plain"};
}

Answer Cloud::OnImage(const Request& request) {
  const std::string name = request.PathFrom(1);
  if (request.method == "GET") return Picture(name);
  const std::string caller = Caller(request);
  if (caller.empty()) throw Refusal{401, "nobody is signed in"};
  const nlohmann::json body = request.Json();
  const auto picture = Vault::FromBase64(TextOf(body, "imagebinary"));
  if (!picture) throw Refusal{400, "the picture is no Base64"};
  if (const std::string_view fault = Photo::FaultOf(*picture); !fault.empty())
    throw Refusal{400, "this is no photo: " + std::string(fault)};
  const std::string owner = TextOf(body, "userid");
  std::string place;
  if (name == "user/upload_visit_image" && owner == "_v2/" + caller) {
    place = "free_decor_screenshot/" + owner + "/free_decor_visit_image.jpg";
  } else if (name == "user/submit_voting" && owner == caller) {
    place = "voting_submissions/" + owner + "/" + TextOf(body, "votingid") + ".jpg";
    // Comes before the picture is stored: a contest that refuses the entry gets no picture.
    Contests::Enter(Here(), caller, SharerOf(request), TextOf(body, "votingid"));
  } else {
    throw Refusal{403, "this is no place for your pictures"};
  }
  store->Set("image/" + TreePath::Clean(place), *picture);
  return ToAnswer(nlohmann::json{{"message", "success"}, {"success", true}, {"data", nullptr}});
}

// --- What everybody gets

// Packages are the same for every platform, and for testers, whose folders end in "Test". Each folder's manifest is
// named like the platform. Free decoration has a list by time instead.
Answer Cloud::OnContent(const Request& request) {
  if (request.path.size() < 3 || options.content.empty()) throw NoSuchThing();
  if (request.path[1] == "splash") return LastWinner(request.path[2]);
  std::string name = request.PathFrom(2);
  // "content/a/a" and "content/aTest/a" both lead to the file "manifest".
  if (request.path[1] == name || request.path[1] == name + "Test") name = "manifest";
  if (request.path[1] == "free_decor") {
    if (name == "production.json" || name == "prototype.json")
      return {200, Publications(*store, options.content + "/free_decor").List()};
    // Only the last segment counts, whatever folders the path has in between.
    name = "free_decor/" + request.path.back();
  }
  const std::string file = Files::Below(options.content, name);
  auto package = file.empty() ? nullptr : packages.Read(file);
  if (!package) throw NoSuchThing();
  return {.type = "application/octet-stream", .package = std::move(package)};
}

Answer Cloud::OnConfig(const Request&) { return ToAnswer(tree.Read("remoteConfiguration")); }

// Stands for the service of a brand: one link a day, to a page of its own. What games count is taken and not kept.
Answer Cloud::OnBrand(const Request& request) {
  const std::string place = request.PathFrom(1);
  if (request.method == "POST" && place == "trackData") return ToAnswer(nlohmann::json::object());
  if (request.method == "GET" && place == "page") {
    const PageTexts texts(request.languages);
    return {200, texts.Page(texts.Of("page_thanks"), texts.Paragraph("page_gift")), "text/html"};
  }
  if (request.method != "GET" || !place.ends_with("/dynamicGameInfo")) throw NoSuchThing();
  return ToAnswer(nlohmann::json{{"bidReqThresh", 0}, {"clickthroughLinks", {"/api/page"}}});
}

Answer Cloud::OnShorten(const Request& request) {
  // The body is written like the parameters of an address, so a made-up request takes it apart.
  const Request form("POST", "/?" + request.body);
  const auto link = form.parameters.find("longDynamicLink");
  if (request.method != "POST" || request.PathFrom(1) != "shortLinks" || link == form.parameters.end())
    throw NoSuchThing();
  // Made from the link itself: shortening the same one again gives the same id and no second
  // entry.
  const std::string id = Vault::Sha256(link->second).substr(0, 12);
  store->Set("link/" + id, link->second);
  // The long link carries another one in its parameter "link", and who invites stands in that
  // one's parameters.
  Neighbours::Invite(Here(), ParameterOf(ParameterOf(link->second, "link"), "invitedby"));
  const std::string host = HostForFriends(request);
  // When the host stays the same, a path without it is enough.
  return ToAnswer(nlohmann::json{{"shortLink", (host == request.host ? "" : request.scheme + host) + "/l/" + id}});
}

// Who plays on the cloud's machine may know it by an address that leads friends to their own.
std::string Cloud::HostForFriends(const Request& request) const {
  return options.isForOthers ? MachineAddresses::ForOthers(request.host) : request.host;
}

Answer Cloud::OnLink(const Request& request) {
  if (request.path.size() <= 1)
    return {200, InvitationPage(tree, request, HostForFriends(request), options.game), "text/html"};
  const auto link = store->Get("link/" + request.PathFrom(1));
  if (!link) throw NoSuchThing();
  // Anybody makes one, and people trust them.
  return {302, {}, "text/plain", "/l/" + link->substr(std::min(link->find('?'), link->size()))};
}
