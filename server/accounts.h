#pragma once

#include <boost/json/object.hpp>
#include <filesystem>
#include <list>
#include <string>

namespace racer::server {

// The players and what belongs to them, in one file that is written whenever something has changed.
// An account is a JSON object: "userId", "token", "deviceId", "identities", and a "state" that the
// features share.
class Accounts {
 public:
  explicit Accounts(std::filesystem::path file);

  // Null when there is none.
  boost::json::object* FindByToken(std::string_view token);
  boost::json::object* FindByDevice(std::string_view deviceId);
  boost::json::object* FindByIdentity(std::string_view platform, std::string_view identity);
  boost::json::object& Create(std::string_view deviceId);
  void Delete(std::string_view token);
  void Save() const;

 private:
  template <class Condition>
  boost::json::object* Find(Condition&& condition);

  std::filesystem::path file;
  std::list<boost::json::object> accounts;  // sessions hold on to theirs
};

}  // namespace racer::server
