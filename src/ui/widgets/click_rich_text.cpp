#include "ui/widgets/click_rich_text.h"

#include "engine/base/log.h"
#include "engine/data/localisation.h"
#include "engine/host/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen_points.h"
#include "ui/bubbles/bubble_controller.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(ClickRichText);

void ClickRichText::OnCreated() {
  text = GetComponent<Text>();
  if (text) text->catchesTouches = true;
}

void ClickRichText::OnPointerClick(PointerEvent& event) {
  const std::string* found = text ? text->FindLinkOnScreen(event.position) : nullptr;
  if (!found || found->empty()) return;
  const std::string link = *found;
  constexpr std::string_view bubble = "bubble://";
  if (link.find("://") == link.npos) {
    LogError("Url is not correct. " + link);
  } else if (link.starts_with(bubble)) {
    ShowBubble(std::string_view(link).substr(bubble.size()), event.position);
  } else {
    Device::OpenWebPage(link);
  }
}

void ClickRichText::ShowBubble(std::string_view key, Vector2 screenPoint) const {
  const Canvas* canvas = text->GetCanvas();
  const auto point = ScreenToLocal(text->GetRect(), canvas->GetCamera(), screenPoint);
  if (!point) return;
  const std::string words = Localise(key);
  TextTipsBubble& shown = BubbleController::Instance().ShowTextBubble(
      words.empty() ? std::string(key) : words, text->GetRect().ToWorld(Vector3(*point, 0)));
  shown.GetTipText().SetAlignment(TextAlignment::Left);
}

}  // namespace racer::ui
