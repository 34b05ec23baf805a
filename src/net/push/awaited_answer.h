#pragma once

#include <functional>
#include <string>

#include "core/events/launch_events.h"
#include "engine/task/task.h"
#include "net/push/push_msg_controller.h"

namespace racer::net {

// Keeps a screen locked while the server is asked for something, and never for longer: it ends with
// the answer, or else fails after a refusal, a lost connection or some seconds. Ends silently with
// the screen, and waits on while another one hides it.
//
//   awaited.Begin(*this, WsClientEvents::AthUpAttrReq, [this] { lockMask->SetActive(false); });
//   …
//   if (awaited.End()) Show(result);
//
// An answer that is lost with the connection may tell of something that the server has done. Who
// can look for it says how, right after Begin: the screen then waits for the connection, and shows
// what it finds in the state that the server tells anew.
//
//   awaited.FindWhenLost([this, before] { return GetLevel() > before && ShowLevel(); });
class AwaitedAnswer : public engine::Tracked {
 public:
  static constexpr float AnswerTime = 10;

  // The request must have gone out. One that is under way already fails first.
  void Begin(engine::Component& screen, std::string_view request, std::function<void()> onFailure,
             float seconds = AnswerTime);
  // It shows what was asked for, as the answer would have, or gives false: then the request has
  // failed.
  void FindWhenLost(std::function<bool()> find) { findLost = std::move(find); }
  // The answer is here. False when nothing was awaited.
  bool End();
  bool IsUnderWay() const { return !awaited.empty(); }

 private:
  static engine::Task<> FailLater(engine::Ref<AwaitedAnswer> answer,
                                  engine::Ref<engine::Component> screen, float seconds);
  void Fail();
  void OnRefused(const EventPushRefused& refusal);
  void OnNetworkError(const std::string&);
  void OnStateTold(const core::EventStateTold&);

  std::string awaited;
  std::function<void()> onFailure;
  std::function<bool()> findLost;
  bool isLost = false;
  engine::TaskId timeout = 0;
  bool isListening = false;
};

}  // namespace racer::net
