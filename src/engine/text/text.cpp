#include "engine/text/text.h"

#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/loop/system.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"

namespace racer::engine {
namespace {

RACER_COMPONENT(Text);
RACER_TEMPLATE_CHECK(Text, [](const Text& text) { return text.FindMistake(); });

// Another language may need other fonts and other line breaks for the same words.
class TextLanguageSystem : public System {
 public:
  void OnStart() override {
    Localisation::Instance().Changed += Bind<&TextLanguageSystem::RefreshAll>(this);
  }
  void OnPhase(Phase) override {}
  void OnStop() override {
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
  SetColor(ColorOfFace);
}

void Text::OnCreated() {
  Graphic::OnCreated();
  TakeColorOfFace();
}

void Text::Measure(Axis axis) {
  if (axis == Axis::Horizontal) {
    wantedSize.x = GetPreferredSize().x;
  } else {
    wantedSize.y = GetPreferredSize(GetRect().GetWidth()).y;
  }
}

WantedSize Text::GetWantedSize(Axis axis) const {
  return {.preferred = axis == Axis::Horizontal ? wantedSize.x : wantedSize.y};
}

const std::string* Text::FindLinkOnScreen(Vector2 screenPoint) const {
  const Canvas* canvas = GetCanvas();
  const Camera* camera = canvas ? canvas->GetCamera() : nullptr;
  if (!camera) return nullptr;
  const Ray ray = camera->ScreenToRay(screenPoint);
  const Vector3 normal = GetTransform().GetForward();
  const float distance =
      glm::dot(GetTransform().GetPosition() - ray.origin, normal) / glm::dot(ray.direction, normal);
  return FindLink(Vector2(GetTransform().ToLocal(ray.At(distance))));
}

}  // namespace racer::engine
