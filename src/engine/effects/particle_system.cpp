/*
 * Simulates particles and draws them as quads that face the viewer. Each late update first ages
 * and moves the living particles, then emits new ones from a steady rate, the distance travelled
 * and timed bursts. Objects without a rect are drawn through a camera, those with one through a
 * CanvasParticles component that calls back into DrawFlat. Both ways only fill a View and share
 * the rest of the drawing. Particles are stored in the object's space if `isLocal` is set,
 * otherwise in world space.
 */
#include "engine/effects/particle_system.h"

#include "engine/loop/time.h"
#include "engine/math/random.h"
#include "engine/ui/graphic.h"

namespace racer::engine {

RACER_COMPONENT(ParticleSystem);

// Draws the particles of the ParticleSystem on its object as part of the canvas.
class CanvasParticles : public Graphic {
 public:
  // Particles may cover buttons, which must still receive their touches.
  CanvasParticles() { catchesTouches = false; }
  void Refresh() { Redraw(); }

 protected:
  void Draw(GraphicMesh& mesh) override {
    const auto* system = GetComponent<ParticleSystem>();
    if (system) system->DrawFlat(mesh);
  }

 private:
  BOOST_DESCRIBE_CLASS(CanvasParticles, (Graphic), (), (), ())
};
RACER_COMPONENT(CanvasParticles);

namespace {

float Pick(Vector2 range) { return Random::Shared().Range(range.x, range.y); }

// The list must not be empty. The index stays valid because the integer Range is expected to
// exclude its upper bound.
template <class T>
const T& PickOne(const std::vector<T>& list) {
  return list[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(list.size())))];
}

Color Multiply(const Color& a, const Color& b) {
  return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

// Interpolates between colors that are evenly spaced from 0 to 1.
Color Evaluate(const std::vector<Color>& colors, float part) {
  // With three colors, a part of 0.75 gives place 1.5, halfway between the second and the third.
  // At part 1, both indices are limited to the last color.
  if (colors.empty()) return {};
  const float place = part * static_cast<float>(colors.size() - 1);
  const auto first = std::min(static_cast<std::size_t>(place), colors.size() - 1);
  return Lerp(colors[first], colors[std::min(first + 1, colors.size() - 1)],
              place - static_cast<float>(first));
}

// The quad of a particle: a vertex that all corners share, their texture coordinates, and their
// distance from the center relative to half the particle's size.
struct Shown {
  GraphicVertex vertex;
  Vector4 coordinates;
  Vector2 reach;
};

// Forms extend from -1 to 1, or further to the sides if they are longer. Their smooth edges need
// some room around them.
Shown MakeForm(ParticleForm form, float length) {
  const bool isSoft = form == ParticleForm::Soft;
  const float room = isSoft ? 0.5f : 0.15f;
  // The coordinates equal the distances from the center, so a form is measured in half sizes. A
  // dot of length 1 gets a quad from -1.15 to 1.15 both ways.
  const Vector2 reach(length + room, 1 + room);
  Shown picture{{}, {-reach, reach}, reach};
  picture.vertex.kind = isSoft ? GraphicKind::Shadow : GraphicKind::Box;
  switch (form) {
    case ParticleForm::Dot:
      picture.vertex.shape = {length, 1, 1, 0};
      break;
    case ParticleForm::Soft:
      picture.vertex.shape = {length - 0.5f, 0.5f, 0.5f, 0.3f};
      break;
    case ParticleForm::Ring:
      picture.vertex.shape = {length, 1, 1, 0.2f};
      break;
    case ParticleForm::Square:
      picture.vertex.shape = {length, 1, 0.15f, 0};
      break;
  }
  return picture;
}

Shown MakeSpritePicture(const Sprite& sprite, float length, GraphicMesh& mesh) {
  const Vector2 size = sprite.GetNativeSize();
  // The particle's size sets the sprite's width, and the height follows from its proportions: a
  // sprite of 200 by 100 reaches 0.5 up and down. Sprites need no extra room.
  Shown picture{{}, sprite.GetCoordinates(), {length, size.y / size.x}};
  picture.vertex.texture = static_cast<std::uint8_t>(mesh.UseTexture(sprite.GetTexture()));
  return picture;
}

void AddCorners(GraphicMesh& mesh, const Shown& picture, Vector3 center, Vector3 right,
                Vector3 up) {
  std::array<GraphicVertex, 4> corners;
  // The corners run around the quad: lower left, lower right, upper right, upper left.
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const bool isRight = i == 1 || i == 2, isUpper = i >= 2;
    corners[i] = picture.vertex;
    corners[i].position = center + right * (isRight ? picture.reach.x : -picture.reach.x) +
                          up * (isUpper ? picture.reach.y : -picture.reach.y);
    corners[i].coordinate = {isRight ? picture.coordinates.z : picture.coordinates.x,
                             isUpper ? picture.coordinates.w : picture.coordinates.y};
  }
  mesh.AddQuad(corners);
}

}  // namespace

template <class Action>
void ParticleSystem::ForAllBelow(Action action) {
  for (ParticleSystem* system : GetComponentsInChildren<ParticleSystem>()) action(*system);
}

// A system that is still playing keeps its clock, so repeated calls do not start it over.
// Particles left from an earlier run stay; Restart removes them.
void ParticleSystem::Play() {
  ForAllBelow([](ParticleSystem& system) {
    if (!system.isPlaying) system.PlayAlone();
  });
}
void ParticleSystem::Stop() {
  // Only emission ends here. Living particles go on until their life is over, and HasStopped waits
  // for them.
  ForAllBelow([](ParticleSystem& system) { system.isPlaying = false; });
}
void ParticleSystem::Clear() {
  ForAllBelow([](ParticleSystem& system) { system.particles.clear(); });
}
void ParticleSystem::Restart() {
  ForAllBelow([](ParticleSystem& system) {
    system.particles.clear();
    system.PlayAlone();
  });
}
bool ParticleSystem::HasStopped() const {
  const auto all = GetComponentsInChildren<ParticleSystem>();
  return std::ranges::none_of(all, [](const ParticleSystem* system) {
    return system->isPlaying || !system->particles.empty();
  });
}

void ParticleSystem::PlayAlone() {
  isPlaying = true;
  time = owed = 0;
  waiting = delay;
  // Taken anew so that a move made before playing does not count as distance travelled, which
  // would emit particles.
  position = GetTransform().GetPosition();
}

void ParticleSystem::OnEnabled() {
  WorldGraphic::OnEnabled();
  // On a canvas, the particles are drawn by this helper, and Draw for cameras skips the object.
  if (GetObject().GetRect()) GetObject().GetOrAddComponent<CanvasParticles>();
  particles.clear();
  isPlaying = false;
  if (playsAtOnce) PlayAlone();
}

void ParticleSystem::OnLateUpdate() {
  const Vector3 last = std::exchange(position, GetTransform().GetPosition());
  const bool wasEmpty = particles.empty();
  // Must come before PassTime: Emit already moves new particles by their share of the frame, and
  // Move would add a whole frame to that.
  Move(Time::Delta());
  if (isPlaying) PassTime(Time::Delta(), last);
  // `wasEmpty` dates from before the move, so the frame in which the last particle dies is still
  // redrawn and the canvas loses its picture.
  if (wasEmpty && particles.empty()) return;
  if (auto* flat = GetComponent<CanvasParticles>()) {
    flat->SetMaterial(material);
    flat->Refresh();
  }
}

void ParticleSystem::Move(float seconds) {
  const Vector3 down(0, -gravity, 0);
  // Local particles need gravity turned into the object's space, so that they fall down in the
  // world even if the object is tilted.
  const Vector3 pull = isLocal ? glm::inverse(GetTransform().GetRotation()) * down
                               : down * GetTransform().GetWorldScale().y;
  // The exponential makes drag independent of the frame rate: with a drag of 1, two steps of 0.5 s
  // keep 0.61 × 0.61 = 0.37 of the velocity, as does one step of 1 s.
  const float kept = std::exp(-drag * seconds);
  std::erase_if(particles, [&](Particle& particle) {
    particle.age += seconds;
    particle.velocity = particle.velocity * kept + pull * seconds;
    particle.position += particle.velocity * seconds;
    particle.angle += particle.spin * seconds;
    return particle.age >= particle.life;
  });
}

void ParticleSystem::PassTime(float seconds, Vector3 lastPosition) {
  // A delay may end within a frame. With 0.25 s left to wait and a frame of 0.5 s, `time` advances
  // by the other 0.25 s.
  const float waited = std::min(waiting, seconds);
  waiting -= waited;
  const float from = time;
  time += seconds - waited;
  if (waiting > 0) return;
  float to = time;
  // The last frame still emits, but only for the time up to `duration`. A looping system lets
  // `time` run on instead.
  if (!loops && time >= duration) {
    to = duration;
    isPlaying = false;
  }
  const Vector3 way = lastPosition - position;
  const float scale = std::max(GetTransform().GetWorldScale().x, 1e-6f);
  // The fraction is carried over, or low rates would never emit. A rate of 10 over 0.25 s owes
  // 2.5: two particles now, and three after the next such frame. The lower bound of the scale
  // avoids a division by zero.
  owed += rate * (to - from) + rateOverDistance * glm::length(way) / scale;
  const int steady = static_cast<int>(owed);
  owed -= static_cast<float>(steady);
  Emit(steady, seconds, way);
  // A burst belongs to one moment, so its particles start with age 0 at the object's present
  // place.
  Emit(CountBursts(from, to), 0, Vector3(0));
}

int ParticleSystem::CountBursts(float from, float to) const {
  float count = 0;
  for (const Vector2& burst : bursts) {
    // Counts how often the burst is due before the moment, so the difference gives those in this
    // frame, without gaps or repeats. For a loop of 2 s and a burst at 0.5 s, going from 2.4 to
    // 2.6 raises the count from 1 to 2. A burst at 0 is due in the first frame.
    const auto countUntil = [&](float moment) {
      if (moment <= burst.x) return 0.0f;
      return loops && duration > 0 ? std::ceil((moment - burst.x) / duration) : 1.0f;
    };
    count += burst.y * (countUntil(to) - countUntil(from));
  }
  return static_cast<int>(count);
}

void ParticleSystem::Emit(int count, float seconds, Vector3 way) {
  const Matrix4& matrix = GetTransform().GetMatrix();
  // At the limit, nothing is emitted, and the particles that did not fit are dropped, not
  // postponed.
  count = std::min(count, limit - GetCount());
  for (int i = 0; i < count; ++i) {
    Vector3 start, direction;
    PickStart(start, direction);
    Particle particle{start,      direction * Pick(speed),
                      0,          Pick(lifetime),
                      Pick(size), Pick(angle),
                      Pick(spin), colors.empty() ? Color() : PickOne(colors),
                      0};
    // Drawn once and kept, so that a particle shows the same sprite in all frames.
    particle.choice = static_cast<std::uint32_t>(Random::Shared().Range(0, 1 << 16));
    // Starts each particle at a random moment of the frame, where the object was at that time.
    // Otherwise, the particles of a frame would form a clump.
    const float part = Random::Shared().Value();
    // `way` leads back to the last position: part 0 is the present, part 1 the start of the frame.
    // The age below uses the same part, so place and age match.
    if (!isLocal) {
      particle.position = Vector3(matrix * Vector4(start, 1)) + way * part;
      particle.velocity = glm::mat3(matrix) * particle.velocity;
    }
    particle.age = seconds * part;
    particle.position += particle.velocity * particle.age;
    particles.push_back(particle);
  }
}

Vector3 ParticleSystem::PickUpwardDirection() const {
  Random& random = Random::Shared();
  if (GetObject().GetRect()) {
    const float tilt = glm::radians(random.Range(-spread, spread));
    return {std::sin(tilt), std::cos(tilt), 0};
  }
  // The root spreads the directions evenly over the cone, because wider tilts cover more area.
  // With a spread of 40 degrees, half of the particles tilt by more than 28.
  const float tilt = glm::radians(spread) * std::sqrt(random.Value());
  const float turn = random.Range(0.0f, 2 * Pi);
  return {std::sin(tilt) * std::cos(turn), std::cos(tilt), std::sin(tilt) * std::sin(turn)};
}

void ParticleSystem::PickStart(Vector3& start, Vector3& direction) const {
  Random& random = Random::Shared();
  const bool isFlat = GetObject().GetRect();
  const float turn = random.Range(0.0f, 2 * Pi);
  const Vector2 onCircle(std::cos(turn), std::sin(turn)), inCircle = random.InsideUnitCircle();
  const auto onRing = [&] {
    return isFlat ? Vector3(onCircle, 0) : Vector3(onCircle.x, 0, onCircle.y);
  };
  switch (source) {
    case ParticleSource::Cone:
      start = Vector3(inCircle.x, 0, inCircle.y) * area / 2.0f;
      direction = PickUpwardDirection();
      break;
    case ParticleSource::Sphere:
      start = isFlat ? Vector3(inCircle, 0) : random.InsideUnitSphere();
      // Taken before `area` is applied, so even an area of 0 sends particles in all directions
      // from one point.
      direction = Normalize(start);
      start *= area / 2.0f;
      break;
    case ParticleSource::Circle:
      direction = onRing();
      start = direction * area / 2.0f;
      break;
    case ParticleSource::Box:
      start = (Vector3(random.Value(), random.Value(), random.Value()) - 0.5f) * area;
      direction = PickUpwardDirection();
      break;
  }
}

void ParticleSystem::Draw(const Camera& camera, GraphicMesh& mesh) {
  if (GetObject().GetRect()) return;
  const Transform& eye = camera.GetTransform();
  // An orthographic camera passes no eye, because moving dust nearer would not change its size on
  // screen and GetNearer must return 0.
  Draw(mesh, {eye.GetRight(), eye.GetUp(), isLocal ? GetTransform().GetMatrix() : Matrix4(1),
              GetTransform().GetWorldScale().x,
              camera.isOrthographic ? std::nullopt : std::optional(eye.GetPosition())});
}

void ParticleSystem::DrawFlat(GraphicMesh& mesh) const {
  // The canvas mesh is in the object's space, so particles in world space are brought back into
  // it.
  const Matrix4 place = isLocal ? Matrix4(1) : glm::inverse(GetTransform().GetMatrix());
  Draw(mesh, {{1, 0, 0}, {0, 1, 0}, place, 1, std::nullopt});
}

void ParticleSystem::Draw(GraphicMesh& mesh, const View& view) const {
  for (const Particle& particle : particles) DrawParticle(mesh, view, particle);
}

// Returns the part of the way to the eye by which to draw dust nearer, and smaller, which looks the
// same. Otherwise, the ground would cut off its lower half.
float ParticleSystem::GetNearer(const View& view, Vector3 center, float size) {
  constexpr float Furthest = 0.6f;  // in meters, so that dust does not cover what is before it
  if (!view.eye) return 0;
  // Dust of size 0.5 at a distance of 10 gives 0.05. The result is at most 0.6 / 1.2 = 0.5, so
  // dust never reaches the eye.
  return std::min(size, Furthest) / std::max(glm::distance(*view.eye, center), 2 * Furthest);
}

void ParticleSystem::DrawParticle(GraphicMesh& mesh, const View& view,
                                  const Particle& particle) const {
  const float part = particle.age / particle.life;
  Color color = Multiply(particle.color, Evaluate(colorOverLife, part));
  color.a *= alpha * Clamp01(alphaOverLife.Evaluate(part));
  const float half = particle.size * sizeOverLife.Evaluate(part) * view.scale / 2;
  // Besides saving invisible quads, this keeps `half` above zero for the division below.
  if (color.a <= 0 || half <= 0) return;

  const float turn = glm::radians(particle.angle);
  Vector3 right = view.right * std::cos(turn) + view.up * std::sin(turn);
  Vector3 up = view.up * std::cos(turn) - view.right * std::sin(turn);
  float length = 1;
  const Vector3 way = glm::mat3(view.place) * particle.velocity * stretch;
  // A stretched particle points along its motion, which replaces its angle; one that hardly moves
  // keeps it. `up` is at right angles to the motion within the view plane. For a `half` of 0.1 and
  // a `far` of 0.4, the length is 1 + 0.2 / 0.1 = 3.
  if (const float far = glm::length(way); far > 1e-5f) {
    right = way / far;
    up = Normalize(glm::cross(glm::cross(view.right, view.up), right));
    length += far / 2 / half;
  }

  const Sprite* sprite =
      sprites.empty() ? nullptr : sprites[particle.choice % sprites.size()].Get();
  const bool hasSprite = sprite && sprite->GetTexture();
  Shown picture = hasSprite ? MakeSpritePicture(*sprite, length, mesh) : MakeForm(form, length);
  picture.vertex.color = ToBytes(color);
  picture.vertex.additive = isAdditive ? 255 : 0;
  const Vector3 center(view.place * Vector4(particle.position, 1));
  // Glows must stay behind and around the object that they move with.
  const bool isGlow = isLocal || isAdditive;
  const bool isDust =
      !hasSprite && !isGlow && (form == ParticleForm::Dot || form == ParticleForm::Soft);
  const float nearer = isDust ? GetNearer(view, center, 2 * half) : 0;
  // The center moves and the quad shrinks by the same share, which keeps its size on screen.
  AddCorners(mesh, picture, view.eye ? Lerp(center, *view.eye, nearer) : center,
             right * half * (1 - nearer), up * half * (1 - nearer));
}

}  // namespace racer::engine
