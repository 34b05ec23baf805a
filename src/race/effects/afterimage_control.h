#pragma once

#include <vector>

#include "engine/render/mesh_renderer.h"
#include "engine/task/task.h"

namespace racer::race {

// Leaves fading copies of a model's pose behind it. The copies are drawn without scene objects.
class Afterimage_control : public engine::Component {
 public:
  // Parts of the model to copy.
  std::vector<engine::Ref<engine::SkinnedMeshRenderer>> array_skinned_mesh_renderer;
  std::vector<engine::Ref<engine::MeshRenderer>> array_mesh_filter;
  engine::Ref<engine::Material> material_afterimage;
  float time_total_duration = 1;  // 0: play() makes no copies; otherwise it makes them until stop()
  float time_interval = 0.1f, time_afterimage_show = 0.3f;  // interval and lifetime in seconds

  // Removes the existing copies and starts again.
  void play();
  // Also sets the interval and the lifetime. The total duration is unused.
  void play(float total_duration, float interval, float afterimage_show);
  // Makes no more copies. Existing copies fade out.
  void stop();
  int GetCount() const { return static_cast<int>(list_afterimage_mesh.size()); }

  void OnLateUpdate() override;
  void OnDisabled() override { RemoveAll(); }

 private:
  struct Afterimage_mesh {
    engine::Ref<engine::Mesh> mesh;
    engine::Ref<engine::Material> material;
    float left_time = 0;
    void DestroyResources() const;
  };

  engine::Task<> MakeCopies();
  void MakeCopy();
  void RemoveAll();

  std::vector<Afterimage_mesh> list_afterimage_mesh;  // the oldest first
  engine::TaskId routine = 0;

  BOOST_DESCRIBE_CLASS(Afterimage_control, (Component),
                       (array_skinned_mesh_renderer, array_mesh_filter, material_afterimage,
                        time_total_duration, time_interval, time_afterimage_show),
                       (), ())
};

}  // namespace racer::race
