/*
 * Writes one line of race commentary and colors its text and graphic alike: SetDetail makes a line
 * white, and SetGray dims it on the caller's request.
 */
#include "race/results/broadcast_item.h"

#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/layout.h"

namespace racer::race {

RACER_COMPONENT(BroadcastItem);

namespace {
constexpr float Gray = 194 / 255.0f;
}

void BroadcastItem::SetDetail(const std::string& value, int announcerId) {
  broadcastDetail->SetText(engine::Localise("label_announer") + engine::Localise("value", value));
  SetLight(announcerId);
  // Lays out the text before the row, because the row's height depends on it.
  engine::RebuildLayout(broadcastDetail->GetRect());
  engine::RebuildLayout(GetRect());
}

void BroadcastItem::SetLight(int) { SetColor({1, 1, 1, 1}); }
void BroadcastItem::SetGray() { SetColor({Gray, Gray, Gray, 1}); }

void BroadcastItem::SetColor(const engine::Color& color) {
  line->SetColor(color);
  broadcastDetail->SetColor(color);
}

}  // namespace racer::race
