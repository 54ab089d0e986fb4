#include <signal.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <ctime>
#include <nlohmann/json.hpp>
#include <random>
#include <thread>

#include "DatabaseServer.h"
#include "Folder.h"
#include "Testing.h"
#include "cloud/Database.h"
#include "cloud/Refusal.h"
#include "cloud/Store.h"
#include "cloud/Tree.h"

namespace {

std::unique_ptr<Store> Open(const std::string& place) {
  std::string error;
  std::unique_ptr<Store> store = Store::Open(place, error);
  INFO(error);
  REQUIRE(store);
  return store;
}

std::string KeysOf(Store& store, std::string_view from, std::string_view before, std::size_t atMost = 100) {
  std::string keys;
  store.ForEach(from, before, atMost, [&](std::string_view key, std::string_view) { keys.append(key) += ' '; });
  return keys;
}

std::string NodeOf(Store& store, std::string_view key, std::size_t atMost = 100) {
  std::string node;
  store.ForNode(std::string(key), atMost, [&](std::string_view part, std::string_view value) {
    node.append(part.substr(key.size())).append("=").append(value) += ' ';
  });
  return node;
}

// Ends all connections but this one.
void CutOthers(Database& database) {
  database.Prepare("",
                   "SELECT pg_terminate_backend(pid) FROM pg_stat_activity "
                   "WHERE backend_type = 'client backend' AND pid <> pg_backend_pid()");
  database.Ask("", {});
}

}  // namespace

TEST_CASE("What a cloud keeps is for its owner only, also from before") {
  using std::filesystem::perms;
  const Folder folder;
  const auto areOthersOut = [&folder] {
    return std::ranges::all_of(std::filesystem::directory_iterator(folder.path), [](const auto& file) {
      return (file.status().permissions() & (perms::group_all | perms::others_all)) == perms::none;
    });
  };
  const auto store = Open(folder.path);
  store->Set("a", "b");
  CHECK(areOthersOut());
  for (const auto& file : std::filesystem::directory_iterator(folder.path))
    std::filesystem::permissions(file, perms::group_read | perms::others_read, std::filesystem::perm_options::add);
  CHECK_FALSE(areOthersOut());
  const auto again = Open(folder.path);
  CHECK(areOthersOut());
}

TEST_CASE("A file and a database keep the same, in the same order") {
  const Folder folder;
  std::filesystem::create_directories(folder.path);
  for (const std::string& place : {folder.path, DatabaseServer::NewDatabase()}) {
    CAPTURE(place);
    const auto store = Open(place);
    for (const char* key : {"b", "a/x", "a-", "a0", "B", "a/\xC3\xBC", "a/y/z", "\xC3\xBC"}) store->Set(key, key);
    CHECK(KeysOf(*store, "", "\xFF") == "B a- a/x a/y/z a/\xC3\xBC a0 b \xC3\xBC ");
    CHECK(KeysOf(*store, "a-", "b", 2) == "a- a/x ");
    CHECK(store->First("a1", "c")->first == "b");
    CHECK_FALSE(store->First("a1", "b"));
    CHECK(NodeOf(*store, "a-") == "=a- ");
    for (const char* key : {"a", "a-", "a/y"}) CHECK(store->Has(key));
    for (const char* key : {"a/", "a/y/", "a/xx", "c"}) CHECK_FALSE(store->Has(key));
    CHECK(NodeOf(*store, "a", 2) == "/x=a/x /y/z=a/y/z ");
    // Very many at once.
    std::vector<std::string> nodes(1200, "b");
    nodes[1] = "none", nodes[700] = "a";
    std::string found;
    store->ForNodes(nodes, 1, [&](std::size_t place, std::string_view key, std::string_view) {
      if (place < 3 || (place > 698 && place < 702) || place == 1199) found += std::to_string(place).append(key) += ' ';
    });
    CHECK(found == "0b 2b 699b 700a/x 701b 1199b ");
    // Who names a full node and many above it would have it counted again and again.
    CHECK(store->CountToRemove({"a", "a/y", "b"}, 100) == 4);
    CHECK(store->CountToRemove({"a", "a", "a", "a/y"}, 5) == 5);
    store->DeleteRange("a/", "a/y0");
    CHECK(KeysOf(*store, "a", "b") == "a- a/\xC3\xBC a0 ");

    const std::string bytes("'; DROP TABLE entries; --\0\xFF\\x00", 32);
    store->Set(bytes.substr(0, 20), bytes);
    CHECK(store->Get(bytes.substr(0, 20)) == bytes);
    store->Set("empty", {});
    CHECK(store->Get("empty") == "");
    store->Set("long", std::string(101, 'x'));
    CHECK(store->GetAll({"b", "long", "none", "empty", "b"}, 100) ==
          std::vector<std::optional<std::string>>{"b", {}, {}, "", "b"});

    CHECK_THROWS_AS(store->Do([&] {
      store->Set("b", "changed");
      store->Delete("a0");
      CHECK(store->Get("b") == "changed");
      throw Refusal{403, "no"};
    }),
                    Refusal);
    CHECK(store->Get("b") == "b");
    CHECK(store->Get("a0") == "a0");
  }
}

// Players may write megabytes where others' games look for a name.
TEST_CASE("What is too long to be asked for isn't read") {
  const Folder folder;
  const auto store = Open(folder.path);
  store->Set("long", std::string(2'000'000, 'x'));
  const auto workOf = [](const auto& act) {
    const std::clock_t before = std::clock();
    act();
    return std::clock() - before;
  };
  const std::clock_t ofReading = workOf([&] {
    for (int i = 0; i < 50; ++i) CHECK(store->Get("long"));
  });
  CHECK(workOf([&] { store->GetAll(std::vector<std::string>(1000, "long"), 1000); }) < ofReading);
  CHECK(workOf([&] {
          for (int i = 0; i < 1000; ++i) store->Has("long");
        }) < ofReading);
}

// A database hears of changes late and together.
TEST_CASE("Whatever a step writes and removes, and in which order, a file and a database keep the same") {
  const Folder folder;
  std::filesystem::create_directories(folder.path);
  const std::array stores{Open(folder.path), Open(DatabaseServer::NewDatabase())};
  std::minstd_rand random(7);
  for (int step = 0; step < 200; ++step) {
    const auto seed = random();
    std::array<std::string, 2> seen;
    for (std::size_t i = 0; i < stores.size(); ++i)
      stores[i]->Do([&] {
        std::minstd_rand chance(seed);
        const auto name = [&chance] { return std::to_string(chance() % 4); };
        for (int change = 0; change < 12; ++change) {
          const std::string node = "n/" + name(), key = node + "/" + name(), end = node + "/" + name();
          switch (chance() % 10) {
            case 0: stores[i]->Delete(key); break;
            case 1: stores[i]->DeleteRange(std::min(key, end), std::max(key, end)); break;
            case 2: stores[i]->DeleteRange(node + "/", node + "0"); break;
            case 3: seen[i] += stores[i]->Get(key).value_or("none") + " "; break;
            case 4: seen[i] += NodeOf(*stores[i], node, 1 + chance() % 4) + "of node "; break;
            case 5: seen[i] += KeysOf(*stores[i], std::min(key, end), std::max(key, end), 2) + "of range "; break;
            case 6:
              seen[i] += std::to_string(std::min<std::size_t>(stores[i]->CountToRemove({node, key}, 3), 3)) + " below ";
              break;
            case 7: stores[i]->Foresee({node, "n/" + name(), key}); break;
            default:
              stores[i]->Set(key, std::to_string(step * 100 + change) + std::string(chance() % 8 ? 0 : 2000, 'x'));
          }
        }
      });
    for (std::size_t i = 0; i < stores.size(); ++i) seen[i] += NodeOf(*stores[i], "n");
    REQUIRE(seen[0] == seen[1]);
  }
}

// Its connection is cut before the first of them: any other question would end the step.
TEST_CASE("A database is asked once for all nodes that a step acts on") {
  const std::string place = DatabaseServer::NewDatabase();
  const auto store = Open(place);
  Database database(place);
  Tree tree(*store, [] { return 0; });
  const std::set<std::string> paths{"list/a", "list/b", "list/c", "value"};
  tree.Write({{"list", {{"a", {{"x", 1}}}, {"c", {{"x", 3}, {"y", 4}}}}}, {"value", 5}}, 0);
  std::string seen;
  const auto step = [&] {
    tree.ForEach(paths, [&](const std::string& path) {
      if (seen.empty()) CutOthers(database);
      seen += tree.ReadStored(path).dump();
      tree.Write({{path, nullptr}}, 0);
      seen += tree.Has(path) ? " there " : " gone ";
    });
  };
  CHECK_THROWS_AS(store->Do(step), Refusal);  // what it wrote is lost with the connection
  CHECK(seen == R"({"x":1} gone null gone {"x":3,"y":4} gone 5 gone )");
  CHECK(tree.Read("list").size() == 2);
}

// Or who filled a mailbox could stop all that goes to it together with others.
TEST_CASE("What takes too long to be looked through is told from what is empty") {
  const Folder folder;
  const auto store = Open(folder.path);
  Tree tree(*store, [] { return 0; });
  tree.Write({{"box/letter", {{"from", "Mira"}, {"text", std::string(100'000, 'x')}}}}, 0);
  CHECK(tree.ReadFields("box", {"from"}) == nlohmann::json{{"letter", {{"from", "Mira"}}}});
  CHECK(tree.ReadFields("other", {"from"}) == nlohmann::json::object());
  const Tree::Limit little(tree, 10);
  CHECK(tree.ReadFields("box", {"from"}).is_null());
}

// What a player piles up bit by bit and then reads at once would fill the cloud's memory.
TEST_CASE("A database never sends very much at once") {
  const auto store = Open(DatabaseServer::NewDatabase());
  for (int part = 0; part < 20; ++part) store->Set("large/" + std::to_string(part), std::string(2'000'000, 'x'));
  CHECK_THROWS_AS(NodeOf(*store, "large"), Refusal);
  store->Do([&] {
    store->Foresee({"large", "small"});
    CHECK(NodeOf(*store, "large/1").size() > 2'000'000);
    CHECK(store->Get("large/9"));
  });
}

// Or each of many guests could hold up all others for as long as it takes to read all of what they piled up.
TEST_CASE("A request that may read little costs a database little") {
  const auto store = Open(DatabaseServer::NewDatabase());
  Tree tree(*store, [] { return 0; });
  for (int part = 0; part < 40; ++part) tree.Write({{"large/" + std::to_string(part), std::string(500'000, 'x')}}, 0);
  const auto timeOf = [](const auto& act) {
    const auto start = std::chrono::steady_clock::now();
    for (int reader = 0; reader < 20; ++reader) act();
    return std::chrono::steady_clock::now() - start;
  };
  const auto ofOnePart = timeOf([&] { CHECK(store->Get("tree/large/0")); });
  const auto ofAll = timeOf([&] {
    const Tree::Limit little(tree, 1000);
    CHECK_THROWS_AS(tree.Read("large"), Refusal);
  });
  CHECK(ofAll.count() < 8 * ofOnePart.count());
}

// Each counts in an entry that it reads before, and leaves a trace of its own.
TEST_CASE("Steps of several clouds on one database are as if one came after the other") {
  const std::string place = DatabaseServer::NewDatabase();
  constexpr int clouds = 4, steps = 50;
  std::vector<std::thread> threads;
  for (int cloud = 0; cloud < clouds; ++cloud)
    threads.emplace_back([cloud, store = std::shared_ptr<Store>(Open(place))] {
      for (int step = 0; step < steps; ++step)
        store->Do([&] {
          const int count = std::stoi(store->Get("count").value_or("0")) + 1;
          store->Set("count", std::to_string(count));
          store->Set("trace/" + std::to_string(count), std::to_string(cloud));
        });
    });
  for (std::thread& thread : threads) thread.join();
  const auto store = Open(place);
  CHECK(store->Get("count") == std::to_string(clouds * steps));
  int traces = 0;
  store->ForNode("trace", 1000, [&](std::string_view, std::string_view) { ++traces; });
  CHECK(traces == clouds * steps);
}

TEST_CASE("A cloud that has lost its database gets a new connection, and does each step once") {
  const std::string place = DatabaseServer::NewDatabase();
  const auto store = Open(place);
  Database other(place);
  const auto cut = [&] { CutOthers(other); };
  int runs = 0;
  store->Do([&] {
    if (++runs == 1) cut();
    store->Set("a", store->Get("a").value_or("") + "x");
  });
  CHECK(runs == 2);
  CHECK(store->Get("a") == "x");
  // Whether a step that had already ended was done isn't known: it doesn't run again.
  CHECK_THROWS_AS(store->Do([&] {
    store->Set("b", store->Get("b").value_or("") + "x");
    cut();
  }),
                  Refusal);
  CHECK(store->Get("a") == "x");
}

TEST_CASE("A cloud that is held up within a step doesn't hold up the others") {
  const auto asks = [](Store& store) { store.Get("b"); };
  // Part of what it sends is on its way by then.
  const auto writes = [](Store& store) {
    for (int i = 0; i < 400; ++i) store.DeleteRange("b", "b" + std::string(300, 'x'));
  };
  for (void (*act)(Store&) : {+asks, +writes}) {
    const std::string place = DatabaseServer::NewDatabase();
    const auto heldUp = Open(place), other = Open(place);
    heldUp->Set("a", "0");
    int runs = 0;
    heldUp->Do([&] {
      heldUp->DeleteRange("a", "b");
      heldUp->Set("a", "1");
      act(*heldUp);
      if (++runs == 1) other->Set("a", "2");
    });
    CHECK(runs > 1);
    CHECK(other->Get("a") == "1");
  }
}

TEST_CASE("A database that has stopped is soon given up, also when it still takes connections") {
  const std::string place = DatabaseServer::NewDatabase();
  const auto store = Open(place);
  Database database(place);
  // The server's first process takes new connections, others serve those that are there.
  database.Prepare("",
                   "SELECT split_part(pg_read_file('postmaster.pid'), E'\\n', 1) UNION ALL SELECT pid::text "
                   "FROM pg_stat_activity WHERE backend_type = 'client backend' AND pid <> pg_backend_pid()");
  const Database::Rows processes = database.Ask("", {});
  const auto tellAll = [&processes](int signal) {
    for (std::size_t row = 0; row < processes.Count(); ++row)
      kill(std::stoi(std::string(processes.At(row, 0))), signal);
  };
  tellAll(SIGSTOP);
  const auto start = std::chrono::steady_clock::now();
  CHECK_THROWS_AS(store->Get("a"), Refusal);
  CHECK(std::chrono::steady_clock::now() - start < std::chrono::seconds(90));
  tellAll(SIGCONT);
}

TEST_CASE("A step that can't begin isn't done in part") {
  const Folder folder;
  const auto store = Open(folder.path), other = Open(folder.path);
  bool hasRun = false;
  other->Do([&] { CHECK_THROWS_AS(store->Do([&] { hasRun = true; }), Refusal); });
  CHECK_FALSE(hasRun);
}

TEST_CASE("A file knows at once how much a step adds to it") {
  const Folder folder;
  const auto store = Open(folder.path);
  const std::int64_t empty = store->BytesTaken();
  store->Do([&] {
    store->Set("large", std::string(1'000'000, 'x'));
    CHECK(store->BytesTaken() > empty + 900'000);
  });
  store->Do([&] { store->Delete("large"); });
  CHECK(store->BytesTaken() < empty + 10'000);
  CHECK(store->BytesLeft() > 999'999);  // what was deleted is room for others
}

TEST_CASE("What steps have changed doesn't pile up beside the file, however much they write") {
  const Folder folder;
  const auto store = Open(folder.path);
  std::uintmax_t written = 0, kept = 1;
  while (written < 2 * kept && written < 1'000'000'000) {
    written += 1'000'000;
    store->Do([&] { store->Set("large", std::string(1'000'000, static_cast<char>('a' + written / 1'000'000 % 26))); });
    kept = std::filesystem::file_size(folder.path + "/cloud.db-wal");
  }
  CHECK(written >= 2 * kept);
}

TEST_CASE("An address that can't be used is refused without telling its password") {
  for (const char* address : {"postgresql://mira:se@cret@127.0.0.1:1/x", "postgresql://mira:se/cret@127.0.0.1/x",
                              "postgresql://mira:secret", "postgresql://mira:%secret@127.0.0.1:1/x",
                              "postgresql:/mira:secret@127.0.0.1/x", "PostgreSQL://mira:secret@127.0.0.1:1/x",
                              "postgresql://mira:secret@[127.0.0.1/x", "postgresql://mira:secret@127.0.0.1:1/x"}) {
    std::string error;
    CHECK_FALSE(Store::Open(address, error));
    CHECK_MESSAGE(error.find("cret") == error.npos, error);
    CHECK(error.size() > 30);
  }
}
