/*
 * Packs an info text, the server time and an optional extra text into JSON and hands it to the
 * platform API.
 */
#include "core/analytics/firebase_analytics_util.h"

#include <boost/json.hpp>

#include "core/kits/time_kit.h"
#include "core/platform/reg.h"

namespace racer::core {

void FirebaseAnalyticsUtil::SendEvent(std::string_view eventName, const std::string& ext,
                                      const std::string& info) {
  // A given `info` wins. Without one, the hook supplies the text, or it stays empty while the hook
  // is null.
  const std::string known = !info.empty() || !GetBasicInfo ? info : GetBasicInfo();
  boost::json::object parameters{
      {FireBaseParamsName::PARAMS_INFO, known},
      {FireBaseParamsName::PARAMS_LOCAL_TIME, std::to_string(TimeKit::GetServerTime())}};
  if (!ext.empty()) parameters[FireBaseParamsName::PARAMS_EXT] = ext;
  Reg::PlatformAPI().ReportEventByFireBase(std::string(eventName),
                                           boost::json::serialize(parameters));
}

}  // namespace racer::core
