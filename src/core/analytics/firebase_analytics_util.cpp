#include "core/analytics/firebase_analytics_util.h"

#include <boost/json.hpp>

#include "core/kits/time_kit.h"
#include "core/platform/reg.h"

namespace racer::core {

void FirebaseAnalyticsUtil::SendEvent(const std::string& eventName, const std::string& ext,
                                      const std::string& info) {
  const std::string known = !info.empty() || !GetBasicInfo ? info : GetBasicInfo();
  boost::json::object parameters{{"info", known},
                                 {"localTime", std::to_string(TimeKit::GetServerTime())}};
  if (!ext.empty()) parameters["ext"] = ext;
  Reg::PlatformAPI().ReportEventByFireBase(eventName, boost::json::serialize(parameters));
}

}  // namespace racer::core
