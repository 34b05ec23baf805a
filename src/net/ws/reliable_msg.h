#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/data/type_description.h"
#include "engine/task/task.h"
#include "net/ws/pb.h"

namespace racer::net {

// The progress of a topic: the sequence numbers of the newest record that the game has (Local) and
// of the newest record on the server (Server). Stored for the next start.
struct TopicData {
  static constexpr std::string_view PrimaryKey = "Id";
  std::int32_t Id = 0, Local = 0, Server = 0;
  BOOST_DESCRIBE_CLASS(TopicData, (), (Id, Local, Server), (), ())
};

// Makes the pushes of the main socket reliable. The server numbers the pushes of each topic. This
// class passes them on in that order and at most once. If a push is missing, it is requested, and
// later pushes wait for it. When a topic has caught up, this is reported once. A push without a
// number is passed on at once.
class ReliableMsg : public engine::Tracked {
 public:
  // The most records of a topic that one request asks for. The limit exists because a single frame
  // of the socket brings them all. The remaining records are requested after the answer.
  static constexpr int MaxPull = 500;

  explicit ReliableMsg(float interval);
  ~ReliableMsg() override { Close(); }

  // Set these before the first frame arrives.
  engine::Delegate<void(const pb::GeneralMsgData&)> callbackMsg;
  engine::Delegate<void(const pb::Resp&)> callbackResp;  // all other envelopes
  engine::Delegate<void(pb::TopicType)> callbackTopicFinish;
  engine::Delegate<bool(const pb::Req&)> send;
  // Called when the server has received the acknowledgment requests with these numbers, and so
  // everything that was sent before them.
  engine::Delegate<void(int first, int last)> callbackAcknowledged;

  // Call for each new connection. Once the server has sent the state of its topics, the state of
  // topics that may lack records is requested at each interval, in seconds of game time.
  void Run();
  void Close();
  void Save();
  // Asks the server to acknowledge everything sent so far. Returns the number of this
  // acknowledgment request. callbackAcknowledged reports it later, or never if the connection ends
  // first.
  int RequestAck();
  // Whether the server may have sent its state, on connecting, before it received the
  // acknowledgment request with that number.
  bool IsStateOlderThan(int asked) const { return isNewConnection || asked <= lastBeforeState; }
  // False if the frame is not a valid envelope.
  bool OnReceivedData(const std::string& frame);
  bool HasTooManyUnreadableFrames() const { return unreadable > 20; }

 private:
  struct Topic : TopicData {
    std::map<std::int32_t, pb::GeneralMsgData> early;  // received, but earlier records are missing
    std::int32_t asked = 0;                            // the last number that was requested
    std::int32_t atStart = Local;                      // Local when the connection opened
    int unanswered = 0;                                // requests on this connection
    double nextPull = 0;  // no further request before this time, unless an answer arrives
  };
  Topic& GetTopic(int topic);
  void OnPush(const pb::GeneralMsgData& record);
  void OnMaxAndMinSeq(const pb::GetMsgMaxAndMinSeqResp& resp);
  void OnPulled(const pb::PullMsgBySeqListResp& resp);
  void Release(Topic& topic, const pb::MsgDataList& list);
  // Passes on early records up to `end` despite gaps, then further records up to the next gap.
  void ReleaseEarly(Topic& topic, std::int32_t end);
  void Pull(Topic& topic);
  void FinishTopic(int topic);
  void OnDatabaseReplaced() { isOutdated = true; }
  void ResetIfDatabaseChanged();
  void RequestTopicState();
  engine::Task<> PollTopicState(std::stop_token token);

  const float interval;
  std::stop_source tokenSource{std::nostopstate};  // stops PollTopicState
  bool isNewConnection = true;                     // the server has not sent its state yet
  std::optional<std::map<int, Topic>> topicDataCache;
  std::optional<std::vector<int>> topicsCache;  // the topics that the last state changed
  std::set<int> finishedTopic, needSyncTopics;
  int unreadable = 0;                // frames in a row
  bool isOutdated = false;           // the cache belongs to another database
  int question = 0;                  // number of the last acknowledgment request
  int firstQuestion = 1;             // number of the first request on this connection
  int lastBeforeState = 0;           // number of the last request before the first state
  std::deque<int> awaitedQuestions;  // numbers of the unanswered requests, oldest first
};

}  // namespace racer::net
