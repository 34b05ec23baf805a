#pragma once

#include <boost/json/object.hpp>
#include <string>

#include "social/groups/local_group.h"

// The clans and teams that exist from the start.
namespace racer::server {

// Returns the initial data of the group, or an empty object if it is not one of these.
boost::json::object MakeInitialGroup(const std::string& groupId);
// Returns their names by id.
boost::json::object GetInitialGroupNames(social::GroupType type);
// Returns the group that a scripted player starts in, or an empty id.
std::string FindInitialGroup(const std::string& userId, social::GroupType type);

}  // namespace racer::server
