#pragma once

#include <string>

#include "core/dialog/open.h"

namespace racer::social {

class TeamHallDialog;          // the player's team, friends to invite, and teams to join
class TeamPreviewDialog;       // the team's chat
class GroupApplicationDialog;  // applications to join a group

struct GroupApplicationDialogCtx : core::DialogContext {
  std::string GroupId;
};

}  // namespace racer::social
