#pragma once

#include "core/dialog/dialog.h"
#include "economy/resources/resource_cost_tips.h"
#include "net/push/awaited_answer.h"
#include "social/clan/clan_form.h"
#include "social/clan/clan_screens.h"

namespace racer::social {

// Lets the player found a clan. Closes when the player has one.
class ClanCreateDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnCreateClick();

 private:
  void OnJoinedGroupAdded(const LocalGroup& group);

  engine::Ref<ClanForm> form;
  engine::Ref<economy::ResourceCostTips> costTips;
  net::AwaitedAnswer founding;

  BOOST_DESCRIBE_CLASS(ClanCreateDialog, (Dialog<>), (OnCreateClick), (), (form, costTips))
};

}  // namespace racer::social
