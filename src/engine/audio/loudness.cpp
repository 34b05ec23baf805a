/*
 * Measures how loud a sound seems to the ear. Each channel passes through its own weighting
 * filter, its squared samples are averaged in blocks, and the blocks of all channels are added up
 * before the result becomes a logarithm. The whole loudness uses a single block as long as the
 * sound, while the peak loudness slides a window over short blocks.
 */
#include "engine/audio/loudness.h"

#include <cmath>
#include <numbers>

#include "engine/audio/tone.h"

namespace racer::engine {
namespace {

// The K-weighting filters of ITU-R BS.1770: a high shelf and a high-pass.
class KWeighting {
 public:
  // Computes the coefficients for ToneRate from the corner frequencies. Dividing by `scale` brings
  // the leading feedback coefficient to 1, which is why Biquad has no a0.
  KWeighting() {
    const double shelf = Bend(1681.974450955533), q = 0.7071752369554196;
    const double high = std::pow(10, 3.999843853973347 / 20),
                 middle = std::pow(high, 0.4996667741545416);
    const double scale = 1 + shelf / q + shelf * shelf;
    head = {(high + middle * shelf / q + shelf * shelf) / scale, 2 * (shelf * shelf - high) / scale,
            (high - middle * shelf / q + shelf * shelf) / scale, 2 * (shelf * shelf - 1) / scale,
            (1 - shelf / q + shelf * shelf) / scale};
    const double low = Bend(38.13547087602444), lowQ = 0.5003270373238773;
    const double lowScale = 1 + low / lowQ + low * low;
    rumble = {1, -2, 1, 2 * (low * low - 1) / lowScale, (1 - low / lowQ + low * low) / lowScale};
  }

  double Next(double in) { return rumble.Next(head.Next(in)); }

 private:
  struct Biquad {
    double b0 = 1, b1 = 0, b2 = 0, a1 = 0, a2 = 0;
    double s1 = 0, s2 = 0;
    double Next(double in) {
      const double out = b0 * in + s1;
      // Needs the old `s2`, so it must come before the line that replaces it.
      s1 = b1 * in - a1 * out + s2;
      s2 = b2 * in - a2 * out;
      return out;
    }
  };
  static double Bend(double frequency) { return std::tan(std::numbers::pi * frequency / ToneRate); }

  Biquad head, rumble;
};

float ToLoudness(double power) {
  // The lower bound keeps the logarithm of silence finite: -0.691 - 120 = -120.691.
  return static_cast<float>(-0.691 + 10 * std::log10(std::max(power, 1e-12)));
}

// The power of each block of `moment` samples, summed over all channels.
std::vector<double> GetPowers(const std::vector<std::vector<float>>& sides, std::size_t moment) {
  std::vector<double> powers;
  for (const std::vector<float>& side : sides) {
    KWeighting filter;
    // Rounds up: 1000 samples in blocks of 300 need 4 blocks. The last one is still divided by
    // 300, as if silence filled it up.
    powers.resize(std::max(powers.size(), (side.size() + moment - 1) / moment));
    for (std::size_t i = 0; i < side.size(); ++i) {
      const double weighted = filter.Next(side[i]);
      powers[i / moment] += weighted * weighted / static_cast<double>(moment);
    }
  }
  return powers;
}

}  // namespace

float GetWholeLoudness(const std::vector<std::vector<float>>& sides) {
  // An empty first channel would give a block size of 0, by which GetPowers would divide.
  if (sides.empty() || sides[0].empty()) return ToLoudness(0);
  return ToLoudness(GetPowers(sides, sides[0].size())[0]);
}

float GetPeakLoudness(const std::vector<std::vector<float>>& sides) {
  constexpr std::size_t Step = ToneRate / 40, Steps = 4;
  const std::vector<double> powers = GetPowers(sides, Step);
  double loudest = 0;
  for (std::size_t i = 0; i < powers.size(); ++i) {
    double sum = 0;
    // Windows at the end have fewer blocks but the same divisor, so a sound shorter than the
    // window counts as if followed by silence.
    for (std::size_t k = i; k < std::min(i + Steps, powers.size()); ++k) sum += powers[k] / Steps;
    loudest = std::max(loudest, sum);
  }
  return ToLoudness(loudest);
}

}  // namespace racer::engine
