#pragma once

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "modes/arena/arena_screens.h"

namespace racer::engine {
class Icon;
class ListView;
class Shape;
class Text;
}  // namespace racer::engine
namespace racer::social {
class UserHeadFrame;
}

namespace racer::modes {

class ArenaPowerLevel;
class ArenaStageItem;

// The report of one arena race: the opponent, who attacked, and the result.
class ReportOneItem : public engine::Component {
 public:
  void Setup(const ArenaReportPlayerData& report);

 private:
  engine::Ref<social::UserHeadFrame> playerIcon;
  engine::Ref<engine::Text> playerName, timeText, victoryText, scoreChange;
  engine::Ref<engine::Icon> isAttackIcon;
  std::vector<std::string> typeIcons;  // the first icon is for attacks, the second for defenses
  engine::Ref<ArenaPowerLevel> powerLevel;
  engine::Ref<ArenaStageItem> stageItem;
  engine::Ref<engine::Shape> victoryBg;
  // The first element is for victory, the second for defeat.
  std::vector<std::string> victoryFills;
  std::vector<engine::Color> victoryColors;

  BOOST_DESCRIBE_CLASS(ReportOneItem, (Component), (), (),
                       (playerIcon, playerName, timeText, victoryText, scoreChange, isAttackIcon,
                        typeIcons, powerLevel, stageItem, victoryBg, victoryFills, victoryColors))
};

// The latest arena races, including attacks by other players.
class ArenaBattleReportDialog : public core::Dialog<> {
 public:
  void Show() override;

 private:
  void ShowReports();
  void ShowReport(engine::SceneObject& row, int index);

  engine::Ref<engine::ListView> scrollRect;
  engine::Ref<engine::SceneObject> noMember;
  std::vector<ArenaReportPlayerData> reports;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(ArenaBattleReportDialog, (Dialog<>), (), (), (scrollRect, noMember))
};

}  // namespace racer::modes
