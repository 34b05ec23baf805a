/*
 * Frames a model by placing markers on the corners of its bounding box and giving them to the
 * camera's target group.
 */
#include "race/preview/model_screen_fitter.h"

#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(ModelScreenFitter);

void ModelScreenFitter::OnCreated() { DefaultDepth = cameraBlender->Require<Camera>().depth; }

void ModelScreenFitter::SetDepth(float depth) { cameraBlender->Require<Camera>().depth = depth; }

void ModelScreenFitter::EnsureModelVisible() {
  ModelBounds = MeasureModel(*modelContainer);
  targetGroup->targets.clear();
  for (std::size_t i = 0; i < targetTransforms.size(); ++i) {
    if (targetTransforms[i]) Destroy(&targetTransforms[i]->GetObject());
    // The three low bits of i choose the sides: 5 is binary 101, which gives +x, -y, +z.
    const Vector3 side(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
    Transform& corner =
        SceneObject::Create("Target_" + std::to_string(i), markerParent.Get()).GetTransform();
    corner.SetPosition(ModelBounds.center + side * ModelBounds.extent);
    targetTransforms[i] = &corner;
    targetGroup->targets.push_back({.target = &corner});
  }
  targetGroup->Refresh();
  // Applies the new targets at once instead of waiting for the blender's next update.
  cameraBlender->UpdateNow();
}

}  // namespace racer::race
