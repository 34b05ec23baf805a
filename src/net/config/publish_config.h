#pragma once

#include <map>

#include "net/config/configurator.h"

namespace racer::net {

// All current tables in one HTTP reply, which the servers offer in addition to the pushes.
struct PublishData {
  std::map<std::string, LocalConfigMeta> ConfigMetas;  // by model name
  std::int32_t ControllerVersion = 0;
};
BOOST_DESCRIBE_STRUCT(PublishData, (), (ConfigMetas, ControllerVersion))

struct PublishConfig {
  std::int32_t Code = 0;
  std::string Msg;
  PublishData Data;
};
BOOST_DESCRIBE_STRUCT(PublishConfig, (), (Code, Msg, Data))

}  // namespace racer::net
