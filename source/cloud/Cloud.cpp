#include "cloud/Cloud.h"

#include <algorithm>
#include <chrono>
#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"
#include "cloud/EachDay.h"
#include "cloud/FunctionResult.h"
#include "cloud/Limits.h"
#include "cloud/OnFirstRead.h"
#include "cloud/PasswordCheck.h"
#include "cloud/Publications.h"
#include "cloud/Refusal.h"
#include "cloud/Request.h"
#include "cloud/Rights.h"
#include "cloud/Store.h"
#include "cloud/TreePath.h"
#include "cloud/functions/Contests.h"
#include "cloud/simulated/Neighbours.h"
#include "engine/Files.h"
#include "engine/Log.h"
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
  return {200, json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace)};
}

std::string TextOf(const nlohmann::json& body, const char* name) {
  const auto found = body.is_object() ? body.find(name) : body.end();
  if (found == body.end() || !found->is_string()) throw Refusal{400, std::string("there is no text \"") + name + "\""};
  return *found;
}

Refusal NoSuchThing() { return {404, "there is no such thing here"}; }

// Parameters as the arguments of a function: a GET has no body.
nlohmann::json Arguments(const Request& request) {
  return request.method == "GET" ? nlohmann::json(request.parameters) : request.Json();
}

// Why something couldn't be done; empty when it was.
std::string FaultOf(const std::function<void()>& act) {
  try {
    act();
    return {};
  } catch (const Refusal& refusal) {
    return refusal.reason;
  } catch (const std::exception& fault) {
    return fault.what();
  }
}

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
  cloud->Plant(options.seeds, "seeds");
  cloud->Plant(options.content + "/seeds.json", "seeds of the content");
  Publications(*cloud->store, options.content + "/free_decor").Note(cloud->Now());
  const std::string fault = FaultOf([&] { cloud->Do(&EachDay::Begin); });
  if (!fault.empty()) Log::Error("[Cloud] The calendar can't be written: " + fault);
  cloud->DoDueWork();
  return cloud;
}

Cloud::Cloud(const Options& options, std::unique_ptr<Store> opened)
    : options(options),
      store(std::move(opened)),
      tree(*store, [this] { return Now(); }),
      accounts(*store),
      agenda(*store),
      streams(tree) {}

Cloud::~Cloud() = default;

// Nodes that come with the game replace their older form when the file has changed.
void Cloud::Plant(const std::string& file, const char* noted) {
  const auto text = Files::Read(file);
  if (!text) return;
  const std::string fault = FaultOf([&] {
    if (store->Get(noted) == Vault::Sha256(*text)) return;
    Do([&](const Work& work) {
      const nlohmann::json seeds = ReadJson(*text);
      for (const auto& [path, node] : seeds.items()) work.Write({{TreePath::Clean(path), node}});
      store->Set(noted, Vault::Sha256(*text));
    });
  });
  if (!fault.empty()) Log::Error("[Cloud] " + file + " can't be planted: " + fault);
}

std::int64_t Cloud::Now() const {
  using namespace std::chrono;
  if (options.now) return options.now();
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

// --- Every request

Work Cloud::Here() { return {tree, agenda, written, Now()}; }

void Cloud::Do(const std::function<void(const Work&)>& act) {
  store->Do([&] {
    written.clear();
    act(Here());
  });
  if (!FaultOf([this] { nextDueWork = agenda.First().time; }).empty()) nextDueWork = Now() + 60'000;
  streams.Changed(written);
}

Answer Cloud::Respond(const Request& request) {
  Answer answer;
  DoDueWork();
  try {
    if (request.method == "GET")
      answer = Route(request);
    else
      Do([&](const Work&) {
        CheckTurn(request);
        answer = Route(request);
      });
  } catch (const Refusal& refusal) {
    answer = ToAnswer(refusal);
  } catch (const nlohmann::json::type_error& fault) {
    answer = ToAnswer(Refusal{400, fault.what()});  // an argument of the wrong kind
  }
  if (const Streams::Stream* stream = streams.Find(request.stream)) answer.events = stream->events;
  return answer;
}

Answer Cloud::Route(const Request& request) {
  for (const Road& road : roads)
    if (!request.path.empty() && request.path[0] == road.name) return (this->*road.run)(request);
  throw NoSuchThing();
}

// Each in a step of its own: what fails is left out and holds up no other. While the store can't write, all
// waits.
void Cloud::DoDueWork() {
  for (const std::int64_t now = Now(); nextDueWork <= now;) {
    Agenda::Entry entry;
    const std::string fault = FaultOf([&] {
      entry = agenda.First();
      Do([&](const Work& work) {
        agenda.Remove(entry.name);
        DueWork::Do(work, entry);
      });
    });
    if (fault.empty()) continue;
    Log::Error("[Cloud] " + entry.name + " failed: " + fault);
    if (!FaultOf([&] { Do([&](const Work&) { agenda.Remove(entry.name); }); }).empty()) return;
  }
}

int Cloud::UntilDueWork() const {
  if (nextDueWork == Agenda::never || streams.IsEmpty()) return -1;
  return static_cast<int>(std::clamp<std::int64_t>(nextDueWork - Now(), 0, 3'600'000));
}

std::string Cloud::Caller(const Request& request) const {
  return request.token.empty() ? std::string() : accounts.WhoHas(request.token, Now());
}

std::size_t Cloud::LargestBody(const Request& head) const {
  return Caller(head).empty() ? Limits::strangersBody : Limits::body;
}

// --- Accounts

Answer Cloud::OnAccounts(const Request& request) {
  const std::string act = request.PathFrom(1);
  const nlohmann::json body = request.Json();
  if (request.method != "POST") throw Refusal{405, "accounts take POST"};
  if (act == "new") return ToAnswer(accounts.SignUp(Now()));
  if (act == "renew") return ToAnswer(accounts.Renew(TextOf(body, "secret"), Now()));
  if (act == "signout") return accounts.SignOut(TextOf(body, "secret")), ToAnswer(nlohmann::json::object());
  if (act != "signin" && act != "email" && act != "link") throw NoSuchThing();

  std::shared_ptr<PasswordCheck> check = request.check;
  if (!check && (check = CheckFor(request))) check->Run();
  if (check && !check->isRight) guesses.NoteFailure(request.sender, Now());
  if (act != "link") return ToAnswer(accounts.SignIn(WayIn(request), check.get(), Now()));
  const std::string caller = Caller(request);
  if (caller.empty()) throw Refusal{401, "nobody is signed in"};
  return ToAnswer(accounts.Link(caller, WayIn(request), check.get()));
}

Accounts::Way Cloud::WayIn(const Request& request) const {
  const nlohmann::json body = request.Json();
  return request.PathFrom(1) == "email" ? accounts.OfEmail(TextOf(body, "email"))
                                        : Accounts::OfProvider(TextOf(body, "provider"), TextOf(body, "account"));
}

std::shared_ptr<PasswordCheck> Cloud::CheckFor(const Request& request) const {
  const std::string path = request.PathFrom(0);
  const bool isByProvider = path == "accounts/signin" || path == "accounts/link";
  if (path != "accounts/email" && !(isByProvider && options.asksPasswords)) return nullptr;
  guesses.Check(request.sender, Now());
  return std::make_shared<PasswordCheck>(accounts.CheckFor(WayIn(request), TextOf(request.Json(), "password")));
}

// --- The tree

Answer Cloud::OnTree(const Request& request) {
  std::string path = request.PathFrom(1);
  if (path.ends_with(".json")) path.resize(path.size() - 5);
  path = TreePath::Clean(path);
  const std::string caller = Caller(request);
  if (request.method == "GET") {
    Rights::CheckRead(caller, path);
    if (const OnFirstRead* first = OnFirstRead::Find(tree, path)) Do([first](const Work& work) { first->Do(work); });
    const Query query(request.parameters);
    const nlohmann::json node = tree.Read(path);
    if (query.IsEmpty()) return ToAnswer(node);
    return {200, query.Choose(node).dump()};
  }

  Tree::Values values;
  if (request.method == "PUT")
    values[path] = request.Json();
  else if (request.method == "DELETE")
    values[path] = nullptr;
  else if (request.method == "PATCH") {
    const nlohmann::json nodes = request.Json();
    if (!nodes.is_object()) throw Refusal{400, "a PATCH takes an object of nodes by path"};
    for (const auto& [below, value] : nodes.items()) values[TreePath::Clean(path + "/" + below)] = value;
  } else
    throw Refusal{405, "the tree takes GET, PUT, PATCH and DELETE"};
  Here().WriteFor(caller, values);
  return ToAnswer(nlohmann::json::object());
}

// --- Changes

std::shared_ptr<Streams::Stream> Cloud::OpenStream() { return streams.Open(Now(), options.asksPasswords); }

// A write that was held up on its way must not undo a newer one.
void Cloud::CheckTurn(const Request& request) {
  if (!request.turn) return;
  Streams::Stream* stream = streams.Find(request.stream);
  if (!stream) throw Refusal{410, "the game that wrote this has gone"};
  if (request.turn <= stream->turn) throw Refusal{409, "a newer write came before this one"};
  stream->turn = request.turn;
}

// What the game left to be done at its end is done in its name.
void Cloud::CloseStream(const Streams::Stream& stream) {
  const Tree::Values atEnd = stream.atEnd;
  const std::string owner = stream.owner;
  streams.Close(stream.id);
  if (atEnd.empty()) return;
  const std::string fault = FaultOf([&] { Do([&](const Work& work) { work.WriteFor(owner, atEnd); }); });
  if (!fault.empty()) Log::Warning("[Cloud] What a player left to be written: " + fault);
}

Answer Cloud::OnEvents(const Request& request) {
  const std::string caller = Caller(request);
  Streams::Stream* stream = request.path.size() == 2 ? streams.Find(request.path[1]) : nullptr;
  if (!stream) throw Refusal{404, "there is no such stream"};
  stream->owner = caller;
  const nlohmann::json body = request.Json();
  const auto part = [&body](const char* name) -> const nlohmann::json& {
    static const nlohmann::json none;
    const auto found = body.is_object() ? body.find(name) : body.end();
    return found == body.end() ? none : *found;
  };
  for (const nlohmann::json& name : part("forget"))
    if (name.is_string()) streams.Forget(*stream, name);
  for (const auto& [path, value] : part("atEnd").items()) {
    stream->atEnd[TreePath::Clean(path)] = value;
    if (stream->atEnd.size() > Limits::registered || value.dump().size() > Limits::name)
      throw Refusal{413, "nobody leaves so much to be written"};
  }
  Streams::Wishes wishes;
  for (const auto& [name, wish] : part("listen").items()) {
    const std::string path = TreePath::Clean(TextOf(wish, "path"));
    Rights::CheckRead(caller, path);
    std::map<std::string, std::string> parameters;
    for (const auto& [key, value] : wish.items()) parameters[key] = value.dump();
    wishes[name] = {path, Query(parameters)};
  }
  streams.Listen(*stream, wishes);
  return ToAnswer(nlohmann::json::object());
}

// --- Functions

Answer Cloud::OnFunction(const Request& request) {
  const std::string caller = Caller(request);
  if (caller.empty()) throw Refusal{401, "nobody is signed in"};
  const Function::Run run = Function::Find(request.PathFrom(1));
  if (!run) throw NoSuchThing();
  const Function::Result result = run({Here(), request.PathFrom(1), caller, Arguments(request)});
  return ToAnswer(nlohmann::json{{"message", result.message}, {"success", true}, {"data", result.data}});
}

// --- Files and pictures

Answer Cloud::OnFile(const Request& request) {
  const std::string caller = Caller(request);
  if (caller.empty()) throw Refusal{401, "nobody is signed in"};
  if (request.path.size() < 4 || request.path[1] != "playerdata" || request.path[2] != caller)
    throw Refusal{403, "this is not yours"};
  const std::string key = "file/" + TreePath::Clean(request.PathFrom(1));
  if (request.method == "PUT") return store->Set(key, request.body), ToAnswer(nlohmann::json::object());
  const auto file = store->Get(key);
  if (!file) throw NoSuchThing();
  return {200, *file, "application/octet-stream"};
}

Answer Cloud::Picture(const std::string& name) const {
  auto picture = store->Get("image/" + TreePath::Clean(name));
  if (const std::string room = picture ? "" : Contests::PaintedRoom(TreePath::Clean(name)); !room.empty())
    picture = Files::Read(options.content + "/designs/" + room + ".jpg");
  if (!picture) throw NoSuchThing();
  return {200, *picture, "image/jpeg"};
}

Answer Cloud::LastWinner(const std::string& file) const {
  const auto winner = Contests::LastWinner(tree, Now());
  if (!winner) throw NoSuchThing();
  const std::string contest = (*winner)["votingId"], player = (*winner)["playerId"];
  if (file == "player_data.json") return ToAnswer(*winner);
  if (file == "splash.jpg") return Picture("voting_submissions/" + player + "/" + contest + ".jpg");
  if (file != "increment.txt") throw NoSuchThing();
  // Year and week, as in "beach_2027_9".
  const std::size_t week = contest.rfind('_'), year = contest.rfind('_', week - 1);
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
  const std::string owner = TextOf(body, "userid");
  std::string place;
  if (name == "user/upload_visit_image" && owner == "_v2/" + caller) {
    place = "free_decor_screenshot/" + owner + "/free_decor_visit_image.jpg";
  } else if (name == "user/submit_voting" && owner == caller) {
    place = "voting_submissions/" + owner + "/" + TextOf(body, "votingid") + ".jpg";
    Contests::Enter(Here(), caller, TextOf(body, "votingid"));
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
  if (request.path[1] == name || request.path[1] == name + "Test") name = "manifest";
  if (request.path[1] == "free_decor") {
    if (name == "production.json" || name == "prototype.json")
      return {200, Publications(*store, options.content + "/free_decor").List()};
    name = "free_decor/" + request.path.back();
  }
  const std::string file = Files::Below(options.content, name);
  auto content = file.empty() ? std::nullopt : Files::Read(file);
  if (!content) throw NoSuchThing();
  return {200, std::move(*content), "application/octet-stream"};
}

Answer Cloud::OnConfig(const Request&) { return ToAnswer(tree.Read("remoteConfiguration")); }

// Stands for the service of a brand: one link a day, to a page of its own. What games count is taken and not kept.
Answer Cloud::OnBrand(const Request& request) {
  const std::string place = request.PathFrom(1);
  if (request.method == "POST" && place == "trackData") return ToAnswer(nlohmann::json::object());
  if (request.method == "GET" && place == "page")
    return {200, "<!doctype html><title>Lorvane</title><p>Thank you for coming by. Your gift waits in the game.",
            "text/html"};
  if (request.method != "GET" || !place.ends_with("/dynamicGameInfo")) throw NoSuchThing();
  return ToAnswer(nlohmann::json{{"bidReqThresh", 0}, {"clickthroughLinks", {"/api/page"}}});
}

Answer Cloud::OnShorten(const Request& request) {
  const Request form("POST", "/?" + request.body);
  const auto link = form.parameters.find("longDynamicLink");
  if (request.method != "POST" || request.PathFrom(1) != "shortLinks" || link == form.parameters.end())
    throw NoSuchThing();
  const std::string id = Vault::Sha256(link->second).substr(0, 12);
  store->Set("link/" + id, link->second);
  Neighbours::Invite(Here(), ParameterOf(ParameterOf(link->second, "link"), "invitedby"));
  return ToAnswer(nlohmann::json{{"shortLink", "/l/" + id}});
}

Answer Cloud::OnLink(const Request& request) {
  const auto link = store->Get("link/" + request.PathFrom(1));
  if (!link) throw NoSuchThing();
  return {302, {}, "text/plain", *link};
}
