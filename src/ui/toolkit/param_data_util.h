#pragma once

#include <string>

#include "engine/data/format.h"
#include "net/config/effect_records.h"

namespace racer::ui {

class ParamDataUtil {
 public:
  // Formats the strength of an effect for players: "15%", "0.7%" or "1.2345".
  static std::string FormatToText(const net::ParamData& paramData) {
    if (paramData.Format == net::ParamFormatType::Percent) {
      return engine::Format("{0}%", static_cast<float>(paramData.Value) / 100);
    }
    return engine::Format("{0}", static_cast<float>(paramData.Value) / 10000);
  }
};

}  // namespace racer::ui
