#pragma once

#include "core/dialog/dialog.h"
#include "economy/resources/resource_cost_tips.h"
#include "social/clan/clan_form.h"
#include "social/clan/clan_screens.h"

namespace racer::social {

class ClanCreateDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnCreateClick();

 private:
  engine::Ref<ClanForm> form;
  engine::Ref<economy::ResourceCostTips> costTips;

  BOOST_DESCRIBE_CLASS(ClanCreateDialog, (Dialog<>), (OnCreateClick), (), (form, costTips))
};

}  // namespace racer::social
