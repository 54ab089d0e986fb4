/*
 * Opens the right kind of store for a place and builds shared lookups out of the calls that each
 * kind supplies, such as Get, ForEach and ForKeys. What lies below a key is the range from key +
 * "/" up to key + "0", which leaves out neighbours like "ab" next to "a". GetAll, ForNodes and
 * CountToRemove go key by key here; a subclass may override them to ask for all at once.
 */
#include "cloud/Store.h"

#include <filesystem>

#include "cloud/DatabaseStore.h"
#include "cloud/FileStore.h"

std::unique_ptr<Store> Store::Open(const std::string& place, std::string& error, bool replacesDamaged) {
  if (place.starts_with("postgresql://") || place.starts_with("postgres://")) return DatabaseStore::Open(place, error);
  // A folder of that name would hold a cloud of its own, and the password.
  if (place.find(":/") != place.npos) {
    error = "the address of a database begins with postgresql://, and a folder's name holds no :/";
    return nullptr;
  }
  std::error_code ignored;  // the file tells of it
  std::filesystem::create_directories(place, ignored);
  return FileStore::Open(place + "/cloud.db", error, replacesDamaged);
}

std::optional<std::pair<std::string, std::string>> Store::First(std::string_view from, std::string_view before) {
  std::optional<std::pair<std::string, std::string>> first;
  ForEach(from, before, 1, [&first](std::string_view key, std::string_view value) { first.emplace(key, value); });
  return first;
}

std::vector<std::string> Store::NamesBelow(const std::string& key) {
  constexpr std::size_t atOnce = 1000;  // most names have little below them
  std::vector<std::string> names;
  const std::string place = key + "/", behind = key + "0";  // '0' follows '/'
  std::string from = place;
  // A full batch means that more may follow; a shorter one ends the loop.
  for (std::size_t found = atOnce; found == atOnce;) {
    found = 0;
    ForKeys(from, behind, atOnce, [&](std::string_view each) {
      ++found;
      const std::size_t slash = each.find('/', place.size());
      // Without a further slash the length is huge, and substr stops at the end of the key.
      const std::string_view name = each.substr(place.size(), slash - place.size());
      if (names.empty() || name != names.back()) names.emplace_back(name);
      // The next batch starts here. After "a/b/c" it is "a/b0", past all below b; after a leaf
      // "a/b" it is that key with a byte 1 added, just behind it.
      from = slash == each.npos ? std::string(each) + '\x01' : std::string(each.substr(0, slash)) + "0";
    });
  }
  return names;
}

std::vector<std::optional<std::string>> Store::GetAll(const std::vector<std::string>& keys, std::size_t longest) {
  std::vector<std::optional<std::string>> values;
  for (const std::string& key : keys) {
    values.push_back(Get(key));
    // A value that is too long looks like a missing one; exactly `longest` bytes still pass.
    if (values.back() && values.back()->size() > longest) values.back().reset();
  }
  return values;
}

void Store::ForNodes(const std::vector<std::string>& keys, std::size_t atMost, const VisitOf& visit, std::size_t) {
  // The limit holds for each key by itself, and place tells the visitor which key a value belongs
  // to.
  for (std::size_t place = 0; place < keys.size(); ++place) {
    const std::string& node = keys[place];
    if (const auto value = Get(node))
      visit(place, node, *value);
    else  // '0' follows '/'
      ForEach(node + "/", node + "0", atMost,
              [&](std::string_view key, std::string_view leaf) { visit(place, key, leaf); });
  }
}

std::size_t Store::CountToRemove(const std::vector<std::string>& keys, std::size_t atMost) {
  std::size_t count = 0;
  // One effort can carry the sum past the limit; the check then keeps atMost - count from wrapping
  // around.
  for (const std::string& node : keys)
    if (count < atMost)
      ForEfforts(node + "/", node + "0", atMost - count,
                 [&count](std::string_view, std::size_t effort) { count += effort; });
  return count;
}

void Store::Foresee(const std::vector<std::string>&, std::size_t) {}

void Store::ForNode(const std::string& key, std::size_t atMost, const Visit& visit, std::size_t bytes) {
  ForNodes(
      {key}, atMost, [&visit](std::size_t, std::string_view found, std::string_view value) { visit(found, value); },
      bytes);
}

bool Store::Has(const std::string& key) {
  bool isThere = false;
  // The visit itself counts, not the value, so a key with an empty text is there too.
  ForNode(key, 1, [&isThere](std::string_view, std::string_view) { isThere = true; });
  return isThere;
}
