#pragma once

#include "engine/scene/rect_transform.h"
#include "home/beat_run/beat_run_manager.h"

namespace racer::engine {
class Image;
class Shape;
class Text;
}  // namespace racer::engine
namespace racer::ui {
class AnimatedButton;
class RotateAnimation;
}  // namespace racer::ui

namespace racer::home {

// Published when a song is selected in the menu.
struct EventItemClick {
  std::int32_t levelIndex = 0;
};

// The badge of a grade, SS to C.
class BeatRunGrade : public engine::Component {
 public:
  void SetGrade(std::int32_t grade);

 private:
  engine::Ref<engine::SceneObject> badge;
  std::vector<std::string> grades;  // faces of the badge, the best grade first

  BOOST_DESCRIBE_CLASS(BeatRunGrade, (Component), (), (), (badge, grades))
};

// A song in the menu. A tap selects it, and the menu's start button plays it.
class SongCellView : public engine::Component {
 public:
  void Init(const BeatRunLevelConfig& level);
  void OnEnterLevelClick();

  void OnCreated() override;

 private:
  void SetDifficulty(std::int32_t level);
  void OnItemClick(const EventItemClick& event) { SetSelected(event.levelIndex == levelIndex); }
  void OnResults(const EventGameOver&) { Init(song); }
  void SetSelected(bool isSelected);

  engine::Ref<engine::Text> title, artist, lockCondition, maxScore;
  engine::Ref<engine::SceneObject> difficulty;  // the tag that says how hard the song is
  std::vector<std::string> difficultyFaces;     // faces of `difficulty`, from easy to hard
  engine::Ref<BeatRunGrade> gradeController;
  engine::Ref<ui::AnimatedButton> enterLevelButton;
  engine::Ref<engine::SceneObject> best, newTip, lockView;
  engine::Ref<engine::SceneObject> selectedHighLight, songIconSelectFrame;
  engine::Ref<ui::RotateAnimation> songIcon;  // rotates while the song is selected
  engine::Ref<engine::Image> headIcon;
  engine::Ref<engine::Shape> bg, record;  // the cell's background; the label of the vinyl record
  std::vector<std::string> itemSprites;   // styles of the cell: unselected, selected
  std::vector<std::string> recordFills;   // colors of the label, used in turn

  BeatRunLevelConfig song;
  std::int32_t levelIndex = 0;

  BOOST_DESCRIBE_CLASS(SongCellView, (Component), (OnEnterLevelClick), (),
                       (title, artist, lockCondition, maxScore, difficulty, difficultyFaces,
                        gradeController, enterLevelButton, best, newTip, lockView,
                        selectedHighLight, songIconSelectFrame, songIcon, headIcon, bg, record,
                        itemSprites, recordFills))
};

}  // namespace racer::home
