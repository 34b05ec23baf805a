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

// The progress of a topic, which is a series of numbered pushes. Local is the number of the newest
// push that has arrived, Server that of the newest push on the server. Stored for the next start.
struct TopicData {
  static constexpr std::string_view PrimaryKey = "Id";
  std::int32_t Id = 0, Local = 0, Server = 0;
  BOOST_DESCRIBE_CLASS(TopicData, (), (Id, Local, Server), (), ())
};

// Makes sure that each push of the main socket arrives once and in order. The server assigns most
// pushes to a topic, and numbers the pushes of each topic. If one is missing, this class requests
// it, and passes on later pushes of the topic only afterwards. A push without a number is passed on
// at once.
class ReliableMsg : public engine::Tracked {
 public:
  // The maximum number of pushes that are requested at once, because the server sends them all in a
  // single frame. Others are requested after the answer.
  static constexpr int MaxPull = 500;

  explicit ReliableMsg(float interval);
  ~ReliableMsg() override { Close(); }

  // Set these before the first frame arrives.
  engine::Delegate<void(const pb::GeneralMsgData&)> callbackMsg;
  engine::Delegate<void(const pb::Resp&)> callbackResp;       // for messages that are not pushes
  engine::Delegate<void(pb::TopicType)> callbackTopicFinish;  // once, when a topic is complete
  engine::Delegate<bool(const pb::Req&)> send;
  // Called when the server has received the acknowledgment requests with these numbers. It has then
  // also received everything that was sent before them.
  engine::Delegate<void(int first, int last)> callbackAcknowledged;

  // Call for each new connection. At regular intervals, asks the server for the newest numbers of
  // the topics that may lack pushes.
  void Run();
  void Close();
  void Save();
  // Asks the server to acknowledge everything that was sent so far. Returns the number of this
  // acknowledgment request. callbackAcknowledged reports this number when the server has answered,
  // or never if the connection ends first.
  int RequestAck();
  // The server sends the player's state on each new connection. Returns whether that state may lack
  // changes that the game sent before this acknowledgment request.
  bool IsStateOlderThan(int number) const { return hasNoRanges || number <= lastBeforeRanges; }
  // Returns false if the frame is not a valid message of the main socket.
  bool OnReceivedData(const std::string& frame);
  bool HasTooManyUnreadableFrames() const { return unreadable > 20; }

 private:
  struct Topic : TopicData {
    std::map<std::int32_t, pb::GeneralMsgData> early;  // pushes after a missing one, by number
    std::int32_t requested = 0;                        // the highest number that was requested
    std::int32_t localAtStart = Local;                 // Local when the connection opened
    int unanswered = 0;                                // number of requests awaiting an answer
    double nextPull = 0;  // no further request before this time, unless an answer arrives; seconds
  };
  Topic& GetTopic(int topic);
  void OnPush(const pb::GeneralMsgData& push);
  void OnMaxAndMinSeq(const pb::GetMsgMaxAndMinSeqResp& resp);
  void OnPulled(const pb::PullMsgBySeqListResp& resp);
  void PassOn(Topic& topic, const pb::MsgDataList& list);
  // Passes on early pushes. Ignores gaps up to the number `end`, and stops at the next gap.
  void PassOnEarly(Topic& topic, std::int32_t end);
  void Pull(Topic& topic);
  void FinishTopic(int topic);
  void OnDatabaseReplaced() { isOutdated = true; }
  void ResetIfDatabaseChanged();
  // Asks the server for the ranges of the topics that may lack pushes. A range consists of the
  // numbers of a topic's oldest and newest push. The answer also acknowledges everything that was
  // sent before.
  void RequestRanges();
  engine::Task<> PollRanges(std::stop_token token);

  const float interval;
  std::stop_source tokenSource{std::nostopstate};  // stops PollRanges
  bool hasNoRanges = true;  // the server has not sent any ranges on this connection yet
  std::optional<std::map<int, Topic>> topicDataCache;
  std::optional<std::vector<int>> topicsCache;  // topics whose range changed in the last answer
  std::set<int> finishedTopic, needSyncTopics;
  int unreadable = 0;       // number of unreadable frames in a row
  bool isOutdated = false;  // topicDataCache belongs to another database
  // Numbers of acknowledgment requests: the last one, the first one on this connection, and the
  // last one that was sent before the server's first ranges arrived.
  int ackRequest = 0, firstAckRequest = 1, lastBeforeRanges = 0;
  std::deque<int> unansweredAckRequests;  // numbers, the oldest first
};

}  // namespace racer::net
