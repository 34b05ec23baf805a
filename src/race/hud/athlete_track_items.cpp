/*
 * Draws bars that break an athlete's time down by track type. AthleteTrackTimeItem fills its row
 * with one AthleteTrackTypeItem per map entry and leaves room for the time text.
 */
#include "race/hud/athlete_track_items.h"

#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "race/hud/hud_tools.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(AthleteTrackTypeItem);
RACER_COMPONENT(AthleteTrackTitleItem);
RACER_COMPONENT(AthleteTrackTimeItem);

void AthleteTrackTypeItem::Setup(const Color& bgColor, const std::string& name, float length) {
  nameText->SetText(name);
  allRect->SetWidth(length);
  bg->SetColor(bgColor);
  // Must follow SetWidth, because both image widths are derived from allRect.
  UpdateLength();
}

// Divides the length by the scale of each image. The images are scaled down to make their round
// corners smaller.
void AthleteTrackTypeItem::UpdateLength() {
  const float length = allRect->GetWidth(), margin = bgBorderRect->GetLocalPosition().x;
  // With a length of 100, a margin of 2 and scales of 0.5, the background becomes 200 wide and the
  // border 192.
  bgRect->SetWidth(length / bgRect->GetLocalScale().x);
  bgBorderRect->SetWidth((length - 2 * margin) / bgBorderRect->GetLocalScale().x);
}

void AthleteTrackTitleItem::Setup(const Color& bgColor, const std::string& name) {
  nameText->SetText(name);
  bg->SetColor(bgColor);
}

void AthleteTrackTimeItem::Setup(const std::map<int, float>& mapRes, int modelId, float maxlength,
                                 float fullLength, int rank, float time) {
  rankText->SetText(std::to_string(rank));
  timeText->SetText(fmt::format(" {:.2f}s", time));
  ShowAthleteHead(*attrIcon, modelId, 0);
  const float textWidth = timeText->GetRect().GetWidth() - rankText->GetRect().GetWidth();
  for (const auto& [kind, length] : mapRes) {
    // The segments share the width that the text leaves: of 400, a length of 10 with a maxlength
    // of 40 gets 100. A maxlength of 0 gives 0, and a kind without a color makes at() throw.
    Instantiate(*itemPerb, itemParent.Get())
        .Setup(MapColor.at(kind), "", (fullLength - textWidth) * GetRatio(length, maxlength));
  }
  timeText->GetObject().SetSiblingIndex(static_cast<int>(mapRes.size()));
}

}  // namespace racer::race
