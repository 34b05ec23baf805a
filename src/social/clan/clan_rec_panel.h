/*
 * Adapts GroupRecPanel to clans purely through overridden methods; the class adds no state, so
 * whatever a list has to remember is kept by the base class.
 */
#pragma once

#include "social/groups/group_rec_panel.h"

namespace racer::social {

// Lists clans to join. Template: clan/recommend.
class ClanRecPanel : public GroupRecPanel {
 protected:
  GroupType GetGroupType() const override { return GroupType::Clan; }
  engine::Event<const Group::Groups&>& GetRecommendEvent() const override;
  std::string_view GetGroupRecommend() override;
  void OnClickItem(const LocalGroup& group) override;
  std::int32_t GetMemberMax() const override;

 private:
  BOOST_DESCRIBE_CLASS(ClanRecPanel, (GroupRecPanel), (), (), ())
};

}  // namespace racer::social
