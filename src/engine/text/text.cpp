/*
 * Puts a styled text on a canvas as a graphic that reports its own preferred size and finds links
 * under a screen point. A system beside it refreshes the texts of all scene roots when the
 * language changes.
 */
#include "engine/text/text.h"

#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/loop/system.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen_points.h"

namespace racer::engine {
namespace {

RACER_COMPONENT(Text);
RACER_TEMPLATE_CHECK(Text, [](const Text& text) { return text.FindTemplateError(); });

// Lays out all texts again after a change of the language, because the same text may need other
// fonts and line breaks.
class TextLanguageSystem : public System {
 public:
  void OnStart() override {
    Localisation::Instance().Changed += Bind<&TextLanguageSystem::RefreshAll>(this);
  }
  void OnPhase(Phase) override {}
  void OnStop() override {
    // Removes the same binding that OnStart added, so that a stopped system is no longer called.
    Localisation::Instance().Changed -= Bind<&TextLanguageSystem::RefreshAll>(this);
  }

 private:
  void RefreshAll() {
    for (const SceneObject* root : Scene::Instance().GetRoots()) {
      for (Text* text : root->GetComponentsInChildren<Text>()) text->Refresh();
    }
  }
};
RACER_SYSTEM(TextLanguageSystem);

}  // namespace

Text::Text() {
  catchesTouches = false;
  // The marker stays until OnCreated, where the face supplies the color unless another one has
  // been set by then.
  SetColor(ColorOfFace);
}

void Text::OnCreated() {
  Graphic::OnCreated();
  TakeColorOfFace();
}

WantedSize Text::GetWantedSize(Axis axis) const {
  // The width is measured without line limit, but the height depends on the rectangle's current
  // width, which must therefore be settled first.
  return {.preferred = axis == Axis::Horizontal ? GetPreferredSize().x
                                                : GetPreferredSize(GetRect().GetWidth()).y};
}

const std::string* Text::FindLinkOnScreen(Vector2 screenPoint) const {
  const Canvas* canvas = GetCanvas();
  const auto point =
      canvas ? ScreenToLocal(GetRect(), canvas->GetCamera(), screenPoint) : std::nullopt;
  return point ? FindLink(*point) : nullptr;
}

}  // namespace racer::engine
