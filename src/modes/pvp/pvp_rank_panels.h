#pragma once

#include <optional>

#include "modes/shared/player_rank_item.h"
#include "proto/pvp.pb.h"
#include "ui/ranks/rank_control_panel.h"

namespace racer::modes {

// Requests a page of a ranking. `sid` is the id of the period, for rankings that have periods.
void SendRankReq(std::string_view event, std::int32_t page, std::int32_t sid = 0);

// A ranking with a pinned row below it, for the player or their clan.
template <class T>
class PinnedRankPanel : public ui::RankControlPanel<T> {
 public:
  // Shows a page. If it was received before, or has no rows, only updates the pinned row.
  template <class Page>
  void HandData(const Page& page) {
    SetSelfItem(page.selftrophy(), page.selfrank());
    if (!page.list().empty() && this->IsExpected(page.page())) {
      this->HandPage(page.page(), page.pagecount(), page.list());
      ShowPlayers();
    }
    if (noMember) noMember->SetActive(page.list().empty() && !this->HasAnyPage());
  }

 protected:
  // Returns the data for the pinned row, or nothing if it is for a clan and the player has none.
  virtual std::optional<T> MakeSelfInfo() const = 0;
  virtual bool IsShowing() const { return true; }

  void SetSelfItem(std::int32_t score, std::int32_t rank) {
    std::optional<T> self = MakeSelfInfo();
    selfContent->SetActive(self.has_value());
    if (!self) return;
    if constexpr (requires { self->set_score(score); }) {
      self->set_score(score);
    } else {
      self->set_trophy(score);
    }
    self->set_rank(rank);
    selfItem->Setup(*self);
  }
  void ShowPlayers() {
    if (IsShowing()) this->ShowRows();
  }

  engine::Ref<engine::SceneObject> selfContent;

 private:
  engine::Ref<ui::RankOSAViewBase<T>> selfItem;
  engine::Ref<engine::SceneObject> noMember;  // shown for an empty ranking; may be missing

  BOOST_DESCRIBE_CLASS(PinnedRankPanel, (ui::RankControlPanel<T>), (), (selfContent),
                       (selfItem, noMember))
};

// A tab of the rankings. Loads its first page when it is first shown.
template <class T>
class RankTabPanel : public PinnedRankPanel<T> {
 public:
  void SetShowing(bool show) {
    showing = show;
    if (!showing || std::exchange(initEd, true)) return this->ShowPlayers();
    this->SetSelfItem(0, 0);
    this->GetNextPage();
  }

 protected:
  bool IsShowing() const override { return showing; }

 private:
  bool showing = false, initEd = false;

  BOOST_DESCRIBE_CLASS(RankTabPanel, (PinnedRankPanel<T>), (SetShowing), (), ())
};

// All players by trophies.
class PlayerRankListPanel : public RankTabPanel<pb::RankUserInfo> {
 public:
  void OnCreated() override;

 protected:
  void RequestPage(std::int32_t page) override;
  std::optional<pb::RankUserInfo> MakeSelfInfo() const override;

 private:
  BOOST_DESCRIBE_CLASS(PlayerRankListPanel, (RankTabPanel<pb::RankUserInfo>), (), (), ())
};

// The players in the player's trophy stage.
class PlayerStageRankListPanel : public RankTabPanel<pb::RankUserInfo> {
 public:
  void OnCreated() override;

 protected:
  void RequestPage(std::int32_t page) override;
  std::optional<pb::RankUserInfo> MakeSelfInfo() const override;

 private:
  BOOST_DESCRIBE_CLASS(PlayerStageRankListPanel, (RankTabPanel<pb::RankUserInfo>), (), (), ())
};

class ClanRankListPanel : public RankTabPanel<pb::GroupInfo> {
 public:
  void OnCreated() override;

 protected:
  void RequestPage(std::int32_t page) override;
  std::optional<pb::GroupInfo> MakeSelfInfo() const override;

 private:
  BOOST_DESCRIBE_CLASS(ClanRankListPanel, (RankTabPanel<pb::GroupInfo>), (), (), ())
};

// A clan in a ranking. A tap shows the clan. Template: ranks/clan_row.
class GroupRankItem : public ui::RankOSAViewBase<pb::GroupInfo> {
 public:
  void Setup(const pb::GroupInfo& data) override;
  void OnClick();

 private:
  engine::Ref<RankPlace> place;
  engine::Ref<engine::Text> scoreText, clanName, numText;
  engine::Ref<social::ClanAvatarFrame> clanIcon;
  pb::GroupInfo group;

  BOOST_DESCRIBE_CLASS(GroupRankItem, (ui::RankOSAViewBase<pb::GroupInfo>), (OnClick), (),
                       (place, scoreText, clanName, numText, clanIcon))
};

}  // namespace racer::modes
