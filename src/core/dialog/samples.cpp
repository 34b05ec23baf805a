/*
 * Keeps the list of samples and the opening times of dialogs. Both containers are created on first
 * use, because the macros fill them during static initialisation, when the order between source
 * files is not fixed.
 */
#include "core/dialog/samples.h"

#include <map>

#include "engine/base/find_value.h"

namespace racer::core {
namespace {

std::vector<DialogSample>& Samples() {
  static std::vector<DialogSample> samples;
  return samples;
}

std::map<std::string_view, double>& OpeningTimes() {
  static std::map<std::string_view, double> entrances;
  return entrances;
}

}  // namespace

const std::vector<DialogSample>& GetDialogSamples() { return Samples(); }

bool AddDialogSample(DialogSample sample) {
  Samples().push_back(sample);
  return true;
}

double GetOpeningTime(std::string_view dialog) {
  constexpr double Usual = 2;
  return engine::GetValue(OpeningTimes(), dialog, Usual);
}

bool SetOpeningTime(std::string_view dialog, double seconds) {
  // An existing entry stays: a second time for the same dialog is dropped and returns false.
  return OpeningTimes().emplace(dialog, seconds).second;
}

}  // namespace racer::core
