/*
 * Draws a song's cell and its grade badge. Init derives the whole cell from the level and the
 * manager's scores, and it runs again with the stored song whenever new results arrive. Selection
 * travels separately: a tap publishes EventItemClick, and the cells compare its index with their
 * own to switch the highlight on or off.
 */
#include "home/beat_run/song_cell_view.h"

#include "core/events/event_bus.h"
#include "core/kits/collection_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "home/beat_run/beat_run_flow_manager.h"
#include "ui/images/image_util.h"
#include "ui/widgets/animated_button.h"
#include "ui/widgets/face.h"
#include "ui/widgets/rotate_animation.h"

namespace racer::home {

RACER_COMPONENT(BeatRunGrade);
RACER_COMPONENT(SongCellView);

using core::CollectionKit;
using engine::Localise;

void BeatRunGrade::SetGrade(std::int32_t grade) {
  // A number without an enumerator gives an empty text.
  const char* const letter = boost::describe::enum_to_string(static_cast<MarkType>(grade), "");
  engine::Ref(badge->GetComponentInChildren<engine::Text>())->SetText(letter);
  // Grades count from 1, so grade 1 takes the first face.
  ui::ApplyFace(*badge, CollectionKit::GetElementSafe(grades, grade - 1));
}

void SongCellView::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&SongCellView::OnItemClick>(this));
  core::Bus().Subscribe(engine::Bind<&SongCellView::OnResults>(this));
}

void SongCellView::Init(const BeatRunLevelConfig& level) {
  // Kept so that OnResults can call Init again.
  song = level;
  const BeatRunManager& activity = core::Context::Services<BeatRunManager>();
  GetObject().SetActive(!activity.CheckIsCloseLevel(level.LevelId));
  const std::int32_t score = activity.GetBestScore(level.LevelId);
  const std::int32_t needed = activity.GetUnlockScore(level.Difficulty);
  const bool isOpen = activity.IsOpen(level);
  levelIndex = level.LevelId - 1;
  title->SetText(level.LevelBgmName);
  artist->SetText(level.ArtistName);
  SetDifficulty(level.Difficulty);
  headIcon->SetSprite(&ui::ImageUtil::GetAssetIcon(level.LevelBgmName));
  if (!recordFills.empty()) {
    // The colors repeat: with 4 fills, level 6 has index 5 and takes fill 1. The check above
    // prevents a division by zero.
    record->SetFill(recordFills[static_cast<std::size_t>(levelIndex) % recordFills.size()]);
  }
  // A locked song shows the lock, an open one without a score the new tip, and an open one with a
  // score its best result.
  best->SetActive(isOpen && score > 0);
  gradeController->SetGrade(BeatRunManager::GetGrade(score).second);
  maxScore->SetText(std::to_string(score));
  newTip->SetActive(isOpen && score == 0);
  lockView->SetActive(!isOpen);
  lockCondition->SetText(engine::Format(Localise("label_unlock_pts"), needed));
  enterLevelButton->SetInteractable(isOpen);
  // Restores the highlight from the stored selection, as a new cell has missed earlier events.
  SetSelected(levelIndex == BeatRunFlowManager::Instance().SelectedLevelIndex);
}

void SongCellView::SetDifficulty(std::int32_t level) {
  static constexpr std::array Names{"ui_easy", "ui_normal", "ui_expert"};
  ui::ApplyFace(*difficulty, CollectionKit::GetElementSafe(difficultyFaces, level));
  const engine::Ref text = difficulty->GetComponentInChildren<engine::Text>();
  // Unlike the face lookup, at() throws for a difficulty outside 0 to 2.
  text->SetText(Localise(Names.at(static_cast<std::size_t>(level))));
}

void SongCellView::OnEnterLevelClick() {
  core::Bus().Publish(EventItemClick{levelIndex});
  // The event moves just the highlight, so the choice is stored here for the start button.
  BeatRunFlowManager::Instance().SelectedLevelIndex = levelIndex;
}

void SongCellView::SetSelected(bool isSelected) {
  selectedHighLight->SetActive(isSelected);
  songIconSelectFrame->SetActive(isSelected);
  songIcon->SetEnabled(isSelected);
  // False picks style 0 and true style 1, so itemSprites needs two entries.
  bg->SetStyle(itemSprites.at(isSelected));
}

}  // namespace racer::home
