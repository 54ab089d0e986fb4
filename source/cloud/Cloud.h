#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "cloud/Accounts.h"
#include "cloud/Agenda.h"
#include "cloud/Clouds.h"
#include "cloud/Growth.h"
#include "cloud/Limits.h"
#include "cloud/News.h"
#include "cloud/Packages.h"
#include "cloud/StreamBook.h"
#include "cloud/Streams.h"
#include "cloud/Tree.h"
#include "cloud/Work.h"

class Store;
struct PasswordCheck;
struct Refusal;
struct Request;

// What the cloud answers to a request.
struct Answer {
  int status = 200;
  std::string body;
  std::string type = "application/json";
  std::string location = {};
  int events = -1;                                  // sent to the caller's stream so far
  std::size_t effort = 0;                           // that it took, in values of the tree
  std::shared_ptr<const std::string> package = {};  // in place of a body
};
Answer ToAnswer(const Refusal& refusal);

// All that players share: accounts, a tree of JSON values, functions, files and packages. It answers one
// request after the other and knows nothing of sockets, which are CloudServer's. Several clouds may share a store,
// and a game may meet any of them (Clouds.h).
//
// The protocol is plain HTTP with bodies in JSON. Who asks is known by the token alone, which comes as
// "Authorization: Bearer TOKEN" or as "?auth=TOKEN". A refusal has an HTTP status of 400 or above and
//   {"error": WHY, "errorCode": STATUS, "message": WHY, "success": false}
//
// Accounts. All but the last two answer {"id", "name", "providers": [], "secret", "token", "seconds"}: the
// secret is kept by the game and renews the token, which ends after that many seconds.
//   POST /accounts/new                                   a new account without a name
//   POST /accounts/signin  {"provider", "account"}       with a provider's account, new or known; a cloud
//                                                        that others reach wants a "password", too
//   POST /accounts/email   {"email", "password"}         the same with an e-mail address
//   POST /accounts/renew   {"secret"}                    a new token (and no secret)
//   POST /accounts/link    {"provider", "account"}       to the caller's; 409 when it belongs to another
//   POST /accounts/signout {"secret"}                    the secret ends
//   POST /accounts/known   {"word", "secrets"}           {"proofs"} that the cloud knows them (SecretProof.h)
// The cloud of a single game wants its key with each of them, as "?key=KEY".
//
// The tree. Empty segments of a path don't count, a missing node is null, whole numbers keep 64 bits,
// children "0", "1", ... read back as a list, {".sv": "timestamp"} becomes the time in milliseconds.
//   GET /tree/PATH.json    the node; with orderBy="$key", "$value" or a child's path, and with equalTo,
//                          startAt, endAt, limitToFirst, limitToLast (all as JSON) chosen children
//   PUT /tree/PATH.json    replaces the node, DELETE removes it
//   PATCH /tree/PATH.json  {"a/b": value, ...} replaces these nodes below it, all or none
// Who may do what stands in Rights.cpp.
//
// Changes. A game holds one stream for all that it listens to, and registers there by requests:
//   GET /events                     needs no token, and ends the game's former stream, if "Stream: ID" names
//                                   one; server-sent events: "open" {"stream", "time", "asksPasswords"}, then
//                                   "value" {"listener", "value"} at first and whenever it changes
//   POST /events/STREAM             {"listen": {NAME: {"path", "orderBy", ...}}, "forget": [NAME, ...],
//                                   "atEnd": {PATH: value}}   atEnd is written when the stream ends
// A request with the header "Stream: ID" is answered with "Events: N", the number of events that this
// stream had by then: who waits for them has seen all effects of the request. A write may add "Turn: N",
// counted up within the stream: one that comes after a newer one is refused with 409, and with 410 when
// its stream has ended.
//
// The rest.
//   POST /functions/NAME            any arguments; answers {"message", "success": true, "data"}
//   GET, PUT /files/playerdata/ID/...   a player's own files; of any type
//   POST /images/user/upload_visit_image, /images/user/submit_voting   {"imagebinary", "userid", ...}
//                                   in Base64, and nothing but a Photo
//   GET /images/...                 pictures that players put in, for everybody
//   GET /content/FOLDER/NAME        packages and their manifest, which is named like the folder
//   GET /content/free_decor/production.json   when each package of the free decoration was first served
//   GET /content/free_decor/.../NAME          such a package
//   GET /content/splash/...         who won the last design contest: splash.jpg, player_data.json, and increment.txt,
//                                   a number that changes with it
//   GET /config                     remote configuration by key, without a token
//   GET /api/GAME/dynamicGameInfo   the day's links to a brand's page; POST /api/trackData takes what was counted
//   POST /v1/shortLinks             longDynamicLink=LINK; answers {"shortLink"}; GET /l/ID leads to a page of this
//                                   cloud, GET /l/ or just GET /, with the parameters of LINK
class Cloud {
 public:
  struct Options {
    std::string data;                   // a folder, or a database that clouds share (Store.h)
    std::string content;                // the folder of packages; may be empty
    std::string seeds;                  // the file of nodes that a new cloud has; may be empty
    std::function<std::int64_t()> now;  // milliseconds since 1970; the machine's clock if there is none
    bool replacesDamaged = false;       // a damaged file: its players bring back what they have
    // Also for accounts of providers, which otherwise need only a name. Whoever comes through a proxy needs one anyway.
    bool asksPasswords = false;
    std::string key = {};      // to the accounts of a single game's own cloud; empty: nobody needs one
    bool isForOthers = false;  // than the players of this machine
    std::string game = {};     // the address where the game is to be had; may be empty
  };
  // None, with the reason, when its file can't be used.
  static std::unique_ptr<Cloud> Open(const Options& options, std::string& error);
  ~Cloud();

  Answer Respond(const Request& request) { return *Respond(request, Limits::request); }
  // The same if that effort is enough for it, in values of the tree. Otherwise none, and nothing has changed.
  std::optional<Answer> Respond(const Request& request, std::size_t effort);
  // A check that has to run before the answer, which may be done beside the cloud's thread; none for most.
  std::shared_ptr<PasswordCheck> CheckFor(const Request& request) const;
  // How large a body may be, by what came before it.
  std::size_t LargestBody(const Request& head) const;

  // Whatever is due by now, as far as that time allows. With a clock of its own, and while nobody listens, the cloud
  // does it before each answer.
  void DoDueWork(std::chrono::milliseconds time = std::chrono::hours(1));
  // Otherwise it tells its news and does what is due little by little, while others are answered: somebody has to call
  // this as long as there's more. Two thirds of the time are left to players.
  void GoOn(std::chrono::milliseconds time);
  bool HasNews() const { return streams.HasNews(); }
  int UntilNews() const { return streams.UntilNews(); }          // milliseconds; -1 when there are none
  std::size_t BytesTold() const { return streams.BytesTold(); }  // to all streams, ever
  // When there is such work next, in milliseconds since 1970. Any thread may ask.
  std::int64_t NextDueWork() const { return nextDueWork; }
  // Milliseconds until then; -1 when there is none, or nobody listens.
  int UntilDueWork() const;

  // The stream for "GET /events", in the place of the game's former one.
  std::shared_ptr<Streams::Stream> OpenStream(const std::string& former = {}, bool isByProxy = false);
  void CloseStream(const std::string& id);
  bool HasStream(const std::string& id) const { return streams.Has(id); }

  bool IsOneOfMany() const;
  // Hears what other clouds with the same store have done. Somebody has to call it many times a second.
  void MeetOthers();
  int UntilMeeting() const { return clouds.UntilMeeting(); }  // milliseconds; -1 when there is nobody

 private:
  struct Road;
  static const Road roads[];

  Cloud(const Options& options, std::unique_ptr<Store> store);
  void Plant(const std::string& file, const char* noted);
  std::int64_t Now() const;
  std::string Caller(const Request& request) const;
  // Runs in one step of the store and then tells all who listen. Throws a Refusal when nothing of it stays.
  void Do(const std::function<void(const Work&)>& act);
  Work Here();
  void Tell(const News& told);
  void NoteDueWork();
  bool DoNextDueWork(std::int64_t until);
  void LookAtClock();
  bool PutOff(const Agenda::Entry& entry, const Refusal& fault);
  bool EndStream(const std::string& id);
  void EndSomeStreams();

  Answer Route(const Request& request, std::size_t effort);
  Answer OnAccounts(const Request& request);
  Accounts::Way WayIn(const Request& request) const;
  Answer OnTree(const Request& request);
  Answer OnEvents(const Request& request);
  Answer OnFunction(const Request& request);
  Answer OnFile(const Request& request);
  Answer OnImage(const Request& request);
  Answer OnContent(const Request& request);
  Answer Picture(const std::string& name) const;
  Answer LastWinner(const std::string& file);
  Answer OnConfig(const Request& request);
  Answer OnBrand(const Request& request);
  Answer OnShorten(const Request& request);
  Answer OnLink(const Request& request);
  std::string HostForFriends(const Request& request) const;

  const Options options;
  const std::unique_ptr<Store> store;
  Tree tree;
  Accounts accounts;
  Agenda agenda;
  Clouds clouds;
  StreamBook book;
  Streams streams;
  Growth growth;
  Packages packages;
  std::set<std::string> ended;  // streams whose last writes are still to be done
  News news;                    // of the running step
  std::string lastWinner;       // of a design contest, as it was at that time
  std::int64_t winnerTime = 0;
  std::int64_t lastTime = 0;  // at which it looked for due work
  std::atomic<std::int64_t> nextDueWork = Agenda::never;
  std::chrono::steady_clock::time_point nextTurn = {};  // of such work
};
