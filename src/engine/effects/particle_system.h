#pragma once

#include "engine/effects/world_graphic.h"
#include "engine/tween/curve.h"

namespace racer::engine {

enum class ParticleForm { Dot, Soft, Ring, Square };
BOOST_DESCRIBE_ENUM(ParticleForm, Dot, Soft, Ring, Square)

// Where particles start, and in which direction they fly.
enum class ParticleSource {
  Cone,    // from a disk, upward within `spread`
  Sphere,  // from inside a ball, away from its center
  Circle,  // from a horizontal ring, outward
  Box      // from inside a box, upward within `spread`
};
BOOST_DESCRIBE_ENUM(ParticleSource, Cone, Sphere, Circle, Box)

// Emits particles in the world or on a canvas, where units are canvas units and circles are
// upright. Each particle gets a random value from the ranges that are given as pairs. Restarts
// whenever it is enabled. Play, Stop, Clear and Restart also apply to particle systems on objects
// below this object.
class ParticleSystem : public WorldGraphic {
 public:
  bool playsAtOnce = true;
  bool loops = true;
  float duration = 1, delay = 0;  // seconds: `duration` of each cycle, `delay` before the first
  float rate = 10;                // new particles per second
  float rateOverDistance = 0;     // new particles per unit that the object moves
  std::vector<Vector2> bursts;    // time in the cycle, number of particles
  int limit = 500;                // of existing particles

  ParticleSource source = ParticleSource::Cone;
  Vector3 area{0};    // full size of the source
  float spread = 20;  // degrees from straight up
  // Ranges, in seconds, units and degrees. `speed` and `spin` are per second.
  Vector2 lifetime{1}, speed{1}, size{0.2f}, angle{0}, spin{0};
  float gravity = 0, drag = 0;  // units per second², loss of speed per second
  bool isLocal = false;         // the particles move along with the object

  ParticleForm form = ParticleForm::Dot;
  std::vector<Ref<Sprite>> sprites;  // each particle shows a random sprite instead of `form`
  std::vector<Color> colors;         // each particle gets a random color; white if empty
  std::vector<Color> colorOverLife;  // evenly spaced over a particle's life; multiplies its color
  Curve sizeOverLife{{{0, 1}}}, alphaOverLife{{{0, 1}}};
  float stretch = 0;  // seconds; lengthens each particle by its movement in this time
  float alpha = 1;
  bool isAdditive = false;

  void Play();
  void Stop();   // existing particles finish
  void Clear();  // removes existing particles, but does not stop
  void Restart();
  bool IsPlaying() const { return isPlaying; }
  // Whether this particle system and all systems below it have stopped and have no particles left.
  bool HasStopped() const;
  int GetCount() const { return static_cast<int>(particles.size()); }
  float GetTime() const { return time; }  // since Play, without the delay

  static constexpr int executionOrder = 1000;  // after the late hooks that move objects
  void OnEnabled() override;
  void OnLateUpdate() override;

  // Draws the particles on a canvas, in local units.
  void DrawFlat(GraphicMesh& mesh) const;

 protected:
  void Draw(const Camera& camera, GraphicMesh& mesh) override;
  Matrix4 GetMeshMatrix() const override { return Matrix4(1); }

 private:
  struct Particle {
    Vector3 position, velocity;
    float age, life, size, angle, spin;
    Color color;
    std::uint32_t choice;  // selects one of the sprites
  };
  // How to draw the particles: right and up in the view, the transform of the particles' space, and
  // where the camera is, unless it looks in parallel.
  struct View {
    Vector3 right, up;
    Matrix4 place;
    float scale;
    std::optional<Vector3> eye;
  };

  template <class Action>
  void ForAllBelow(Action action);
  void PlayAlone();
  void Move(float seconds);
  void PassTime(float seconds, Vector3 lastPosition);
  int CountBursts(float from, float to) const;
  void Emit(int count, float seconds, Vector3 way);
  void PickStart(Vector3& start, Vector3& direction) const;
  Vector3 PickUpwardDirection() const;
  void Draw(GraphicMesh& mesh, const View& view) const;
  static float GetNearer(const View& view, Vector3 center, float size);
  void DrawParticle(GraphicMesh& mesh, const View& view, const Particle& particle) const;

  bool isPlaying = false;
  float time = 0, waiting = 0, owed = 0;
  Vector3 position{0};  // of the object in the last frame
  std::vector<Particle> particles;

  BOOST_DESCRIBE_CLASS(ParticleSystem, (WorldGraphic),
                       (playsAtOnce, loops, duration, delay, rate, rateOverDistance, bursts, limit,
                        source, area, spread, lifetime, speed, size, angle, spin, gravity, drag,
                        isLocal, form, sprites, colors, colorOverLife, sizeOverLife, alphaOverLife,
                        stretch, alpha, isAdditive, Play, Stop, Clear, Restart),
                       (), ())
};

}  // namespace racer::engine
