#include "engine/animation/clip_file.h"

#include <algorithm>

#include "engine/data/read_asset.h"
#include "engine/data/text_form.h"

namespace racer::engine {
namespace {

using Key = Track::Key;

// Converts angles in degrees to quaternions. Chooses their signs so that interpolation takes the
// shorter way.
void UseQuaternions(std::vector<Key>& keys) {
  Vector4 last(0);
  for (Key& key : keys) {
    const Quaternion turn = FromEuler(Vector3(key.value));
    key.value = {turn.x, turn.y, turn.z, turn.w};
    if (glm::dot(key.value, last) < 0) key.value = -key.value;
    last = key.value;
  }
}

// Sets the slope at each key to the slope between its neighbors. In a loop, the first and the last
// key have neighbors at the other end.
void FindSlopes(std::vector<Key>& keys, const Clip& clip, bool isRotation) {
  const std::size_t last = keys.size() - 1;
  for (std::size_t i = 1; i < last; ++i) {
    const Key &before = keys[i - 1], &after = keys[i + 1];
    keys[i].slope = (after.value - before.value) / (after.time - before.time);
  }
  if (!clip.loops || last == 0) return;
  // A quaternion and its negative are the same rotation. After a full turn, the first and the last
  // key differ in sign, which must not affect the slope.
  const float sign = isRotation && glm::dot(keys[0].value, keys[last].value) < 0 ? -1 : 1;
  const Key &second = keys[1], &nextToLast = keys[last - 1];
  const float time = second.time + clip.length - nextToLast.time;
  keys[0].slope = (second.value - sign * nextToLast.value) / time;
  keys[last].slope = (sign * second.value - nextToLast.value) / time;
}

void AddTrack(Clip& clip, int joint, TrackKind kind, const std::vector<Vector4>& values) {
  if (values.empty()) return;
  Track& track = clip.tracks.emplace_back(Track{joint, kind, {}});
  track.keys.reserve(values.size());
  for (const Vector4& key : values) {
    track.keys.push_back({key.x, Vector4(key.y, key.z, key.w, 0), Vector4(0)});
  }
  if (clip.style == ClipStyle::Values) return;
  if (kind == TrackKind::Rotation) UseQuaternions(track.keys);
  FindSlopes(track.keys, clip, kind == TrackKind::Rotation);
}

}  // namespace

std::shared_ptr<const Clip> MakeClip(const ClipFile& file, const std::vector<std::string>& joints,
                                     ClipStyle style) {
  auto clip = std::make_shared<Clip>();
  clip->length = file.length;
  clip->loops = file.loop;
  clip->style = style;
  for (const auto& [name, tracks] : file.tracks) {
    const auto found = std::ranges::find(joints, name);
    if (found == joints.end()) throw UnknownName("there is no joint", name);
    const int joint = static_cast<int>(found - joints.begin());
    AddTrack(*clip, joint, TrackKind::Position, tracks.pos);
    AddTrack(*clip, joint, TrackKind::Rotation, tracks.rot);
    AddTrack(*clip, joint, TrackKind::Scale, tracks.scale);
  }
  for (const auto& event : file.events) {
    float time;
    if (event.size() != 2 || !ParseText(event[0], time)) {
      throw UnknownName("an event is a time and a name", event.empty() ? "events" : event.back());
    }
    clip->events.push_back({time, event[1]});
  }
  std::ranges::stable_sort(clip->events,
                           [](const ClipEvent& a, const ClipEvent& b) { return a.time < b.time; });
  return clip;
}

}  // namespace racer::engine
