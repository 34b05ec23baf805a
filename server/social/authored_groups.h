#pragma once

#include <boost/json/object.hpp>
#include <string>

#include "social/groups/local_group.h"

// The clans and teams that there are before anybody founds one.
namespace racer::server {

// What is kept of it at first; empty when there is none.
boost::json::object MakeAuthoredGroup(const std::string& groupId);
// Their names by id.
boost::json::object GetAuthoredNames(social::GroupType type);
// The one that a scripted player begins in; empty for none.
std::string FindAuthoredGroup(const std::string& userId, social::GroupType type);

}  // namespace racer::server
