#include "engine/audio/mix.h"

#include "engine/audio/tone.h"

namespace racer::engine {
namespace {

// Echoes that come back again and again, each time softer and duller.
class Echo {
 public:
  Echo(std::size_t delay, float feedback) : line(delay), feedback(feedback) {}
  float Next(float in) {
    const float out = line[at];
    dull += 0.6f * (out - dull);
    line[at] = in + dull * feedback;
    at = at + 1 == line.size() ? 0 : at + 1;
    return out;
  }

 private:
  std::vector<float> line;
  std::size_t at = 0;
  float feedback, dull = 0;
};

void AddEchoes(std::vector<float>& side, std::size_t shift, float amount, bool isLooping) {
  // Lengths without a common measure, or the room would sing.
  Echo echoes[] = {
      {1557 + shift, 0.78f}, {1617 + shift, 0.77f}, {1491 + shift, 0.79f}, {1277 + shift, 0.80f}};
  const auto next = [&](float in) {
    float sum = 0;
    for (Echo& echo : echoes) sum += echo.Next(in);
    return sum;
  };
  if (isLooping) {
    const std::size_t ringing = std::min<std::size_t>(side.size(), 2 * ToneRate);
    for (std::size_t i = side.size() - ringing; i < side.size(); ++i) next(side[i]);
  }
  for (float& sample : side) sample += 0.25f * amount * next(sample);
}

float RoundPeak(float sample) {
  constexpr float Straight = 0.7f, Rest = 0.99f - Straight;
  const float size = std::abs(sample);
  if (size <= Straight) return sample;
  return std::copysign(Straight + Rest * std::tanh((size - Straight) / Rest), sample);
}

}  // namespace

SoundMix::SoundMix(double seconds, int channels, bool isLooping)
    : sides(static_cast<std::size_t>(channels),
            std::vector<float>(static_cast<std::size_t>(std::llround(seconds * ToneRate)))),
      isLooping(isLooping) {}

void SoundMix::Add(const std::vector<float>& note, double at, float gain, float pan) {
  for (std::size_t side = 0; side < sides.size(); ++side) {
    std::vector<float>& to = sides[side];
    const float part = sides.size() == 1 ? gain : gain * std::sqrt(side ? 1 + pan : 1 - pan);
    auto place = static_cast<std::size_t>(std::llround(at * ToneRate));
    for (const float sample : note) {
      if (place >= to.size()) {
        if (!isLooping || to.empty()) break;
        place -= to.size();
      }
      to[place++] += part * sample;
    }
  }
}

void SoundMix::AddRoom(float amount) {
  for (std::size_t side = 0; amount > 0 && side < sides.size(); ++side) {
    AddEchoes(sides[side], side * 23, amount, isLooping);
  }
}

float SoundMix::GetLoudest() const {
  constexpr std::size_t Moment = ToneRate / 20;
  float loudest = 1e-9f;
  for (const std::vector<float>& side : sides) {
    for (std::size_t start = 0; start < side.size(); start += Moment) {
      const std::size_t end = std::min(start + Moment, side.size());
      float sum = 0;
      for (std::size_t i = start; i < end; ++i) sum += side[i] * side[i];
      loudest = std::max(loudest, sum / Moment);
    }
  }
  return std::sqrt(loudest);
}

Sound SoundMix::Finish(float loudness) const {
  const float gain = std::pow(10.0f, loudness / 20) / GetLoudest();
  Sound sound{{}, static_cast<int>(sides.size()), ToneRate};
  sound.samples.reserve(sides.size() * sides[0].size());
  for (std::size_t i = 0; i < sides[0].size(); ++i) {
    for (const std::vector<float>& side : sides) {
      sound.samples.push_back(
          static_cast<std::int16_t>(std::lround(32767 * RoundPeak(side[i] * gain))));
    }
  }
  return sound;
}

}  // namespace racer::engine
