/*
 * Declares the opponent list in three layers: the dialog refers to a panel, the panel keeps a pool
 * of cards, and each card holds one opponent. Choices travel back through functions that the upper
 * layer hands down, so the lower ones need not know who uses them.
 */
#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "modes/arena/arena_screens.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class Image;
class Text;
}  // namespace racer::engine
namespace racer::social {
class UserNameText;
}

namespace racer::modes {

class ArenaPowerLevel;
class ArenaStageItem;

// Holds the opponent by value, so the card outlives a change of the list. OnClick may be empty;
// the card then ignores clicks.
struct ArenaMatchCompetitorItemVm {
  ArenaMatchOpponent Opponent;
  std::function<void(const ArenaMatchOpponent&)> OnClick;
};

// An opponent with their lineup. The whole card is a button.
class ArenaMatchCompetitorItem : public engine::Component {
 public:
  void Setup(ArenaMatchCompetitorItemVm vm);
  void OnClick();

 private:
  engine::Ref<social::UserNameText> userName;
  engine::Ref<engine::Image> stageIcon;  // the grade of the lineup, large in the background
  engine::Ref<ArenaPowerLevel> powerLevel;
  // One image for each position in the lineup. Its size limits how many athletes a card can show.
  std::vector<engine::Ref<engine::Image>> userHeadList;
  engine::Ref<ArenaStageItem> userStageItem;
  ArenaMatchCompetitorItemVm viewModule;

  // Makes the click handler and the references known to reflection by name. viewModule is left
  // out, because Setup fills it.
  BOOST_DESCRIBE_CLASS(ArenaMatchCompetitorItem, (Component), (OnClick), (),
                       (userName, stageIcon, powerLevel, userHeadList, userStageItem))
};

// Needs Setup before use, which supplies toClose and the first list. After that, it follows new
// lists by itself through the event bus.
class ArenaMatchSelectionPanel : public engine::Component {
 public:
  void Setup(std::function<void()> onClose);
  void OnRefresh();

  void OnCreated() override;

 private:
  // The power has to be greater than this: 0 hides the display, 1 shows it.
  static constexpr std::int32_t PowerToShowUserPowerLevel = 0;

  void SetUserPowerLevel();
  void UpdateRefreshCount(std::int32_t count);
  void SetCompetitor(const ArenaMatchData& matchData);
  void OnCompetitorResp(const EventArenaMatchList&);
  void OnSelectCompetitor(const ArenaMatchOpponent& opponent);

  engine::Ref<engine::SceneObject> competitorPreb, competitorContent;
  engine::Ref<engine::Text> refreshCountText;
  engine::Ref<ArenaPowerLevel> userPowerLevel;
  engine::Ref<engine::SceneObject> userPower;  // the parent of userPowerLevel
  // Empty until the first list is shown, because the pool is built from competitorPreb.
  std::optional<ui::InstantiatePool<ArenaMatchCompetitorItem>> competitorPool;
  // Closes the surrounding dialog once an opponent has been chosen. May be empty.
  std::function<void()> toClose;

  BOOST_DESCRIBE_CLASS(ArenaMatchSelectionPanel, (Component), (OnRefresh), (),
                       (competitorPreb, competitorContent, refreshCountText, userPowerLevel,
                        userPower))
};

// The opponents that the player can attack now.
class ArenaMatchSelectionDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnBack();
  bool HandleBackEvent() override;

 private:
  engine::Ref<ArenaMatchSelectionPanel> arenaMatchSelectionPanel;

  BOOST_DESCRIBE_CLASS(ArenaMatchSelectionDialog, (Dialog<>), (OnBack), (),
                       (arenaMatchSelectionPanel))
};

}  // namespace racer::modes
