#pragma once

#include <string>

#include "core/dialog/open.h"

namespace racer::social {

class TeamHallDialog;          // the player's team, and friends and teams to join up with
class TeamPreviewDialog;       // the team's chat
class GroupApplicationDialog;  // who wants to join a group

struct GroupApplicationDialogCtx : core::DialogContext {
  std::string GroupId;
};

}  // namespace racer::social
