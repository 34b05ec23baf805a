#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "modes/pvp/pvp_rank_panels.h"

namespace racer::ui {
class TabButtonHub;
}

namespace racer::modes {

class PvpRankTabsDialog : public core::Dialog<> {
 public:
  void Show() override;

 private:
  engine::Ref<ui::TabButtonHub> tabButtonHub;

  BOOST_DESCRIBE_CLASS(PvpRankTabsDialog, (Dialog<>), (), (), (tabButtonHub))
};

// A player with their trophies and trophy stage. Template: ranks/trophy_row.
class PvpRankListDialogListItem : public ui::RankOSAViewBase<pb::RankUserInfo> {
 public:
  void Setup(const pb::RankUserInfo& data) override;

 private:
  engine::Ref<RankPlace> place;
  engine::Ref<progression::StageDisplayItem> stageItem;
  engine::Ref<engine::Text> playerName, tipText;
  engine::Ref<engine::Shape> bg, tipBg;
  std::vector<std::string> bgStyles, tipFills;  // for other rows, and for the player's row

  BOOST_DESCRIBE_CLASS(PvpRankListDialogListItem, (ui::RankOSAViewBase<pb::RankUserInfo>), (), (),
                       (place, stageItem, playerName, tipText, bg, tipBg, bgStyles, tipFills))
};

// The short ranking by trophies. Its rows appear once the dialog is open.
class PvpRankListDialogList : public PinnedRankPanel<pb::RankUserInfo> {
 public:
  void DelayCAll();
  void DisplayCall(bool show);  // shows that releasing the list loads more
  // Called while the list is not pulled far enough to load more.
  void FadeCall(float) { DisplayCall(false); }
  void RefreshCall();

  void OnCreated() override;

 protected:
  void RequestPage(std::int32_t page) override;
  std::optional<pb::RankUserInfo> MakeSelfInfo() const override;

 private:
  void OnPage(const pb::PvpRankResp& page);

  engine::Ref<engine::SceneObject> rankRefreshIcon, loadingBg;
  bool isOpen = false;
  std::optional<pb::PvpRankResp> lastResp;  // a page that arrived before the dialog was open

  BOOST_DESCRIBE_CLASS(PvpRankListDialogList, (PinnedRankPanel<pb::RankUserInfo>),
                       (DisplayCall, FadeCall, RefreshCall), (), (rankRefreshIcon, loadingBg))
};

class PvpRankListDialog : public core::Dialog<> {
 protected:
  void OnShowComplete() override { panel->DelayCAll(); }

 private:
  engine::Ref<PvpRankListDialogList> panel;

  BOOST_DESCRIBE_CLASS(PvpRankListDialog, (Dialog<>), (), (), (panel))
};

}  // namespace racer::modes
