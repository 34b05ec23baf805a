#pragma once

#include "engine/effects/world_graphic.h"
#include "engine/tween/curve.h"

namespace racer::engine {

enum class ParticleForm { Dot, Soft, Ring, Square };
BOOST_DESCRIBE_ENUM(ParticleForm, Dot, Soft, Ring, Square)

// Where particles begin and which way they fly.
enum class ParticleSource {
  Cone,    // from a disc, upwards and outwards within the spread
  Sphere,  // from a ball, away from its middle
  Circle,  // from a ring that lies flat, outwards
  Box      // from a box, upwards
};
BOOST_DESCRIBE_ENUM(ParticleSource, Cone, Sphere, Circle, Box)

// Many small pictures that fly, fade and are gone, in the world as well as on a canvas, where a
// unit is a canvas unit and circles stand upright. Pairs are a range from which each particle gets
// its own value. A system plays when it appears and begins anew with each activation. Play, Stop
// and their like also reach the systems below.
class ParticleSystem : public WorldGraphic {
 public:
  bool playsAtOnce = true;
  bool loops = true;
  float duration = 1, delay = 0;  // of one round, in seconds
  float rate = 10;                // new particles a second while it plays
  float rateOverDistance = 0;     // … and for each unit that the object moves
  std::vector<Vector2> bursts;    // time in the round, number of particles
  int limit = 500;                // of living particles

  ParticleSource source = ParticleSource::Cone;
  Vector3 area{0};                                               // full size of the source
  float spread = 20;                                             // degrees from the straight way
  Vector2 lifetime{1}, speed{1}, size{0.2f}, angle{0}, spin{0};  // seconds, degrees
  float gravity = 0, drag = 0;  // units a second², part of the speed lost in a second
  bool isLocal = false;         // the particles move along with the object

  ParticleForm form = ParticleForm::Dot;
  std::vector<Ref<Sprite>> sprites;  // each particle gets one of them; they replace the form
  std::vector<Color> colors;         // each particle gets one of them; none: white
  std::vector<Color> colorOverLife;  // evenly spread over its life, times its own colour
  Curve sizeOverLife{{{0, 1}}}, alphaOverLife{{{0, 1}}};
  float stretch = 0;  // seconds of its way that a particle is long
  float alpha = 1;
  bool isAdditive = false;

  void Play();
  void Stop();   // no new particles; the living ones finish
  void Clear();  // the living ones go too
  void Restart();
  bool IsPlaying() const { return isPlaying; }
  // Neither this nor any system below plays or has living particles.
  bool HasStopped() const;
  int GetCount() const { return static_cast<int>(particles.size()); }
  float GetTime() const { return time; }  // since Play, without the delay

  static constexpr int executionOrder = 1000;  // after all that moves objects late
  void OnEnabled() override;
  void OnLateUpdate() override;

  // The picture for a canvas, in local units.
  void DrawFlat(GraphicMesh& mesh) const;

 protected:
  void Draw(const Camera& camera, GraphicMesh& mesh) override;
  Matrix4 GetMeshMatrix() const override { return Matrix4(1); }

 private:
  struct Particle {
    Vector3 position, velocity;
    float age, life, size, angle, spin;
    Color color;
    std::uint32_t choice;  // among the sprites
  };
  // How the particles are seen: what is right and up there, and where their space stands.
  struct View {
    Vector3 right, up;
    Matrix4 place;
    float scale;
  };

  template <class Action>
  void ForAllBelow(Action action);
  void PlayAlone();
  void Move(float seconds);
  void PassTime(float seconds, Vector3 lastPosition);
  int CountBursts(float from, float to) const;
  void Emit(int count, float seconds, Vector3 way);
  void PickStart(Vector3& start, Vector3& direction) const;
  Vector3 PickWayUp() const;
  void Draw(GraphicMesh& mesh, const View& view) const;
  void DrawParticle(GraphicMesh& mesh, const View& view, const Particle& particle) const;

  bool isPlaying = false;
  float time = 0, waiting = 0, owed = 0;
  Vector3 position{0};  // where the object was
  std::vector<Particle> particles;

  BOOST_DESCRIBE_CLASS(ParticleSystem, (WorldGraphic),
                       (playsAtOnce, loops, duration, delay, rate, rateOverDistance, bursts, limit,
                        source, area, spread, lifetime, speed, size, angle, spin, gravity, drag,
                        isLocal, form, sprites, colors, colorOverLife, sizeOverLife, alphaOverLife,
                        stretch, alpha, isAdditive, Play, Stop, Clear, Restart),
                       (), ())
};

}  // namespace racer::engine
