/*
 * Keeps a list of the enabled canvases, fits the root ones to their camera's view, and sorts and
 * paints those that are drawn on their own. Canvases enter and leave the list as they are enabled
 * and disabled. In the layout phase the system fits them, runs the layout and announces a new
 * screen size to listeners; painting then picks the canvases of the given camera from a cached
 * drawing list. Changes of order, layer or nesting raise the version in CanvasContent, which makes
 * that cached list stale.
 */
#include "engine/ui/canvas.h"

#include "engine/loop/engine.h"
#include "engine/ui/canvas_content.h"
#include "engine/ui/graphic_shader.h"
#include "engine/ui/layout_system.h"
#include "engine/ui/screen_change.h"

namespace racer::engine {

RACER_COMPONENT(Canvas);

namespace {

// Starts at the parent, so that a canvas cannot find itself and the climb in GetRootCanvas comes
// to an end.
Canvas* FindCanvasAbove(const Canvas& canvas) {
  const SceneObject* parent = canvas.GetObject().GetParent();
  return parent ? parent->GetComponentInParent<Canvas>() : nullptr;
}

// Sorts, lays out and paints the canvases.
class CanvasSystem : public SystemOf<CanvasSystem>, public Painter {
 public:
  void OnStart() override {
    AddPainter(this);
    screen = Engine::Instance().GetHost().GetScreenSize();
  }
  void OnStop() override {
    RemovePainter(this);
    GraphicShader::Release();
  }

  void OnPhase(Phase) override {
    for (Canvas* canvas : all) canvas->FitToScreen();
    // Runs after the fitting, because elements inside can depend on the size of the root
    // rectangle.
    LayoutSystem::Instance().LayOutChanges();
    const Vector2 size = Engine::Instance().GetHost().GetScreenSize();
    // Stores the new size and compares the old one with it, so a change is announced once.
    if (std::exchange(screen, size) == size) return;
    screenChange.Raise();
    // Listeners may have changed elements, which would otherwise wait for the next layout phase.
    LayoutSystem::Instance().LayOutChanges();
  }

  void Paint(const Camera& camera) override {
    for (Canvas* canvas : GetDrawn()) {
      if (canvas->GetCamera() == &camera) canvas->GetContent().Paint(camera);
    }
  }
  bool HasContent(const Camera& camera) override {
    return std::ranges::any_of(
        GetDrawn(), [&](const Canvas* canvas) { return canvas->GetCamera() == &camera; });
  }

  const std::vector<Canvas*>& GetDrawn() {
    // The version also grows with moves in the hierarchy, which can turn a root canvas into a
    // nested one.
    if (version == CanvasContent::GetVersion()) return drawn;
    version = CanvasContent::GetVersion();
    drawn.clear();
    for (Canvas* canvas : all) {
      if (canvas->OverridesOrder() || !FindCanvasAbove(*canvas)) drawn.push_back(canvas);
    }
    std::ranges::sort(drawn, [](const Canvas* a, const Canvas* b) {
      return GetSortingKey(*a) < GetSortingKey(*b);
    });
    return drawn;
  }

  std::vector<Canvas*> all;
  Event<> screenChange;

 private:
  static std::tuple<bool, int, int> GetSortingKey(const Canvas& canvas) {
    // False sorts before true, so the UI layer comes last and is painted on top. The id settles
    // ties, because this sort does not keep the order of equal elements.
    return {canvas.GetSortingLayer() == "UI", canvas.GetOrder(), canvas.GetInstanceId()};
  }

  std::vector<Canvas*> drawn;
  std::uint64_t version = ~std::uint64_t{0};
  Vector2 screen{0};
};
RACER_SYSTEM(CanvasSystem, Phase::Layout);

// Returns the height of a camera's view at the canvas's distance, in world units.
float GetViewHeight(const Camera& camera) {
  const Vector3 bottom = camera.ScreenToWorld({0, 0, Canvas::Distance});
  return glm::length(camera.ScreenToWorld({0, camera.GetPixelSize().y, Canvas::Distance}) - bottom);
}

// Keeps one side at the reference size and extends the other to the aspect of the pixels. 1080 x
// 2400 pixels have an aspect of 0.45, below 0.5625, and give 1080 x 2400; 1536 x 2048 pixels have
// 0.75 and give 1440 x 1920.
Vector2 FitReference(Vector2 pixels) {
  const Vector2 reference = Canvas::ReferenceSize;
  const float aspect = pixels.x / std::max(pixels.y, 1.0f);
  return aspect > reference.x / reference.y ? Vector2(reference.y * aspect, reference.y)
                                            : Vector2(reference.x, reference.x / aspect);
}

}  // namespace

Canvas::Canvas() : content(std::make_unique<CanvasContent>(*this)) {}
Canvas::~Canvas() = default;

void Canvas::OnEnabled() {
  CanvasSystem::Instance().all.push_back(this);
  CanvasContent::MarkStructureChanged();
  FitToScreen();
}

void Canvas::OnDisabled() {
  std::erase(CanvasSystem::Instance().all, this);
  CanvasContent::MarkStructureChanged();
}

void Canvas::SetOrder(int value) {
  if (order == value) return;
  order = value;
  CanvasContent::MarkStructureChanged();
}

void Canvas::SetSortingLayer(std::string value) {
  if (sortingLayer == value) return;
  sortingLayer = std::move(value);
  CanvasContent::MarkStructureChanged();
}

void Canvas::SetOverridesOrder(bool value) {
  if (overridesOrder == value) return;
  overridesOrder = value;
  CanvasContent::MarkStructureChanged();
}

Camera* Canvas::GetCamera() const {
  const Canvas& root = GetRootCanvas();
  if (root.camera) return root.camera.Get();
  const std::vector<Camera*>& cameras = Camera::GetAll();
  // Searches backwards, so the last match in the list wins.
  const auto found = std::find_if(cameras.rbegin(), cameras.rend(), [](const Camera* candidate) {
    return candidate->isOrthographic && !candidate->target;
  });
  return found == cameras.rend() ? nullptr : *found;
}

Canvas& Canvas::GetRootCanvas() const {
  const Canvas* root = this;
  while (const Canvas* above = FindCanvasAbove(*root)) root = above;
  return const_cast<Canvas&>(*root);
}

Vector2 Canvas::GetScreenSize() {
  return FitReference(Engine::Instance().GetHost().GetScreenSize());
}

Event<>& ScreenChange() { return CanvasSystem::Instance().screenChange; }

const std::vector<Canvas*>& Canvas::GetAll() { return CanvasSystem::Instance().GetDrawn(); }

Canvas::View Canvas::GetView() const {
  const Camera* eye = GetCamera();
  if (!eye) return {GetScreenSize(), Vector3(0), Quaternion(1, 0, 0, 0), DefaultScale};
  const Vector2 pixels = eye->GetPixelSize(), size = FitReference(pixels);
  // The scale is the view's height in world units divided by its height in canvas units: 19.2 over
  // 1920 gives 0.01.
  return {size, eye->ScreenToWorld(Vector3(pixels / 2.0f, Distance)),
          eye->GetTransform().GetRotation(), GetViewHeight(*eye) / size.y};
}

void Canvas::FitToScreen() {
  if (FindCanvasAbove(*this)) {
    // Forgets the last view. Its size of zero differs from what FitReference returns, so the
    // canvas is fitted again once it becomes a root.
    fitted = {};
    return;
  }
  const View view = GetView();
  // Compares views, not the rectangle, so a change made to the rectangle elsewhere stays until the
  // view changes.
  if (view == fitted) return;
  fitted = view;
  RectTransform& rect = GetRect();
  rect.SetAnchors(Vector2(0.5f), Vector2(0.5f));
  rect.SetPivot(Vector2(0.5f));
  rect.SetSizeDelta(view.size);
  rect.SetPosition(view.center);
  rect.SetRotation(view.rotation);
  const SceneObject* parent = GetObject().GetParent();
  // Divides out the parent's scale, so that the canvas gets the wanted scale in the world: 0.01
  // below a parent scaled by 2 becomes 0.005. The lower bound prevents a division by zero.
  const float above = parent ? parent->GetTransform().GetWorldScale().x : 1;
  rect.SetLocalScale(view.scale / std::max(above, 1e-6f));
}

}  // namespace racer::engine
