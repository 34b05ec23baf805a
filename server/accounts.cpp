/*
 * Keeps all accounts in memory as JSON objects and writes the whole list to one file after
 * creating or deleting an account. The finders return pointers into that list, through which
 * callers can change an account; such changes reach the file only with the next Save.
 */
#include "server/accounts.h"

#include <boost/json.hpp>
#include <random>

#include "engine/base/log.h"
#include "engine/data/files.h"

namespace racer::server {

namespace json = boost::json;

namespace {

std::string MakeToken() {
  std::random_device source;
  std::string token;
  // Pads each number to eight digits, so 255 becomes "000000ff" and a token always has 64
  // characters.
  for (int i = 0; i < 8; ++i) token += fmt::format("{:08x}", source());
  return token;
}

bool Is(const json::object& account, std::string_view member, std::string_view text) {
  const json::value* value = account.if_contains(member);
  // An empty text matches nothing. Otherwise a search for "" would find deleted accounts, whose
  // token and device id are empty.
  return !text.empty() && value && value->is_string() && value->get_string() == text;
}

}  // namespace

Accounts::Accounts(std::filesystem::path usedFile) : file(std::move(usedFile)) {
  const std::optional<std::string> text = engine::ReadFile(file);
  // Without a readable file, the list starts empty.
  if (!text) return;
  json::error_code error;
  json::value value = json::parse(*text, error);
  if (error || !value.is_array()) {
    engine::LogWarning("The local server's accounts cannot be read and start anew");
    return;
  }
  for (json::value& account : value.get_array()) {
    if (account.is_object()) accounts.push_back(std::move(account.get_object()));
  }
}

template <class Condition>
json::object* Accounts::Find(Condition&& condition) {
  for (json::object& account : accounts) {
    // The address stays valid when accounts are added later, because the container is a std::list.
    if (condition(account)) return &account;
  }
  return nullptr;
}

json::object* Accounts::FindByToken(std::string_view token) {
  return Find([&](const json::object& account) { return Is(account, "token", token); });
}

json::object* Accounts::FindByDevice(std::string_view deviceId) {
  return Find([&](const json::object& account) { return Is(account, "deviceId", deviceId); });
}

json::object* Accounts::FindByIdentity(std::string_view platform, std::string_view identity) {
  return Find([&](const json::object& account) {
    const json::value* identities = account.if_contains("identities");
    return identities && identities->is_object() &&
           Is(identities->get_object(), platform, identity);
  });
}

json::object& Accounts::Create(std::string_view deviceId) {
  // The first account gets 10,000,001, and later ones get the highest id plus one. Deleted
  // accounts stay in the list, so their ids are not given out again.
  std::int64_t last = 10'000'000;
  for (const json::object& account : accounts)
    last = std::max(last, account.at("userId").as_int64());
  accounts.push_back(json::object{{"userId", last + 1},
                                  {"token", MakeToken()},
                                  {"deviceId", deviceId},
                                  {"identities", json::object()},
                                  {"state", json::object()}});
  Save();
  return accounts.back();
}

// Nobody can sign in to it any more; a session that is still open keeps its record.
void Accounts::Delete(std::string_view token) {
  json::object* account = FindByToken(token);
  if (!account) return;
  // Empties everything that the finders compare, but keeps "userId" and "state".
  for (const char* key : {"token", "deviceId"}) (*account)[key] = "";
  (*account)["identities"] = json::object();
  Save();
}

void Accounts::Save() const {
  engine::WritePrivateFile(file, json::serialize(json::array(accounts.begin(), accounts.end())));
}

}  // namespace racer::server
