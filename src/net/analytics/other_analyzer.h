#pragma once

#include "net/push/routes.h"

namespace racer::net {

class OtherAnalyzer;

class OtherAnalyzerMsgHandler : public net::ManagerMsgHandler<OtherAnalyzer> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Receives analytics events from the server, and reports them to the platform's analytics services.
class OtherAnalyzer : public core::ManagerOf<OtherAnalyzer, OtherAnalyzerMsgHandler> {
 private:
  friend OtherAnalyzerMsgHandler;

  void OnReceiveStatEvent(const pb::StatEvent& message);
};

}  // namespace racer::net
