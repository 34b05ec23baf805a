#include "engine/effects/world_graphic.h"

#include "engine/base/failure.h"
#include "engine/loop/system.h"
#include "engine/ui/graphic_batch.h"

namespace racer::engine {

// Draws all world graphics that a camera sees, in one batch.
class WorldPainter : public Painter {
 public:
  explicit WorldPainter(bool isOnTop) : isOnTop(isOnTop) {}

  void Paint(const Camera& camera) override {
    const Transform& eye = camera.GetTransform();
    seen.clear();
    for (WorldGraphic* graphic : All()) {
      if (!IsFor(camera, *graphic)) continue;
      const Vector3 way = graphic->GetTransform().GetPosition() - eye.GetPosition();
      seen.push_back({graphic->order, -glm::dot(way, eye.GetForward()), seen.size(), graphic});
    }
    std::sort(seen.begin(), seen.end());
    batch.Clear();
    for (const Seen& each : seen) Add(*each.graphic, camera);
    batch.Draw(camera.GetProjection() * camera.GetView(), {});
  }

  bool HasContent(const Camera& camera) override {
    return std::ranges::any_of(
        All(), [&](const WorldGraphic* graphic) { return IsFor(camera, *graphic); });
  }

  static std::vector<WorldGraphic*>& All() {
    static std::vector<WorldGraphic*> all;
    return all;
  }

 private:
  struct Seen {
    int order;
    float nearness;
    std::size_t age;  // position in the order of enabling, for graphics at equal distances
    WorldGraphic* graphic;
    bool operator<(const Seen& other) const {
      return std::tie(order, nearness, age) < std::tie(other.order, other.nearness, other.age);
    }
  };

  bool IsFor(const Camera& camera, const WorldGraphic& graphic) const {
    return graphic.isOnTop == isOnTop && camera.layers >> graphic.GetObject().GetLayer() & 1;
  }

  void Add(WorldGraphic& graphic, const Camera& camera) {
    mesh.Clear();
    Guard("world graphic", [&] { graphic.Draw(camera, mesh); });
    if (mesh.IsEmpty()) return;
    GraphicBatch::Placing placing{.matrix = graphic.GetMeshMatrix()};
    if (const Material* material = graphic.material.Get()) {
      placing.tint = material->color;
      placing.greyscale = material->greyscale;
      placing.whiteness = material->whiteness;
      placing.isAdditive = material->blend == Blend::Additive;
    }
    batch.Add(mesh, placing, {});
  }

  bool isOnTop;
  std::vector<Seen> seen;
  GraphicMesh mesh;
  GraphicBatch batch;
};

namespace {

class WorldGraphicSystem : public System {
 public:
  // Adds the painters only after all systems have started. Painters draw in the order in which they
  // were added, and graphics on top must cover the interface.
  void OnPhase(Phase) override {
    if (painters[0]) return;
    for (const bool isOnTop : {false, true}) {
      painters[isOnTop] = std::make_unique<WorldPainter>(isOnTop);
      AddPainter(painters[isOnTop].get(), isOnTop ? PaintStage::Overlay : PaintStage::World);
    }
  }
  void OnStop() override {
    for (auto& painter : painters) {
      RemovePainter(painter.get());
      painter.reset();
    }
  }

 private:
  std::unique_ptr<WorldPainter> painters[2];
};
RACER_SYSTEM(WorldGraphicSystem, Phase::Layout);

}  // namespace

Material& WorldGraphic::GetOwnMaterial() {
  if (material && material->soleUser == GetInstanceId()) return *material;
  Destroy(ownMaterial);
  ownMaterial = &Material::Create(material ? *material : Surface());
  ownMaterial->soleUser = GetInstanceId();
  material = ownMaterial;
  return *material;
}

WorldGraphic::~WorldGraphic() { Destroy(ownMaterial); }

void WorldGraphic::OnCreated() {
  // Gives a copied object its own material, because it must not share that of the original.
  if (material && material->soleUser) GetOwnMaterial();
}

void WorldGraphic::OnEnabled() { WorldPainter::All().push_back(this); }

void WorldGraphic::OnDisabled() { std::erase(WorldPainter::All(), this); }

}  // namespace racer::engine
