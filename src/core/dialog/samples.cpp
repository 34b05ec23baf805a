#include "core/dialog/samples.h"

namespace racer::core {
namespace {

std::vector<DialogSample>& Samples() {
  static std::vector<DialogSample> samples;
  return samples;
}

}  // namespace

const std::vector<DialogSample>& GetDialogSamples() { return Samples(); }

bool AddDialogSample(DialogSample sample) {
  Samples().push_back(sample);
  return true;
}

}  // namespace racer::core
