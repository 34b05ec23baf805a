#pragma once

#include <boost/json/object.hpp>
#include <string>

#include "social/groups/local_group.h"

// The clans and teams that exist from the start.
namespace racer::server {

// Returns the initial data of the group, or an empty object if it is not an initial group.
boost::json::object MakeInitialGroup(const std::string& groupId);
// Returns the names of all initial groups of this type, by id.
boost::json::object GetInitialGroupNames(social::GroupType type);
// Returns the id of the group that a scripted player starts in, or an empty text if there is none.
std::string FindInitialGroup(const std::string& userId, social::GroupType type);

}  // namespace racer::server
