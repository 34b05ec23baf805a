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

// How far a topic has come: the newest record that the game has and the newest that exists. Stored
// for the next start.
struct TopicData {
  static constexpr std::string_view PrimaryKey = "Id";
  std::int32_t Id = 0, Local = 0, Server = 0;
  BOOST_DESCRIBE_CLASS(TopicData, (), (Id, Local, Server), (), ())
};

// Stands between the main socket and the game. The server numbers the pushes of each topic; this
// releases them in that order and at most once, asks once for those that are missing while later
// ones wait, and tells once when a topic has caught up. A push without a number is released at
// once.
class ReliableMsg : public engine::Tracked {
 public:
  // One request asks for so many records of a topic at most, because they come in one frame; for
  // the rest after the answer.
  static constexpr int MaxPull = 500;

  explicit ReliableMsg(float interval);
  ~ReliableMsg() override { Close(); }

  // To be set before the first frame.
  engine::Delegate<void(const pb::GeneralMsgData&)> callbackMsg;
  engine::Delegate<void(const pb::Resp&)> callbackResp;  // envelopes that are none of its business
  engine::Delegate<void(pb::TopicType)> callbackTopicFinish;
  engine::Delegate<bool(const pb::Req&)> send;
  // The server has heard all that was sent before it was asked these questions.
  engine::Delegate<void(int first, int last)> callbackHeard;

  // While it runs it asks the server at each interval, in seconds of game time, for the state of
  // topics that may lack records; not before the server has told such a state by itself.
  void Run();
  void Close();
  void Save();
  // The number of a question that is sent now, for callbackHeard. One whose connection ends before
  // the answer is never heard of again.
  int AskWhetherHeard();
  // What the server told when the connection was new may be from before that question.
  bool IsOlderThan(int asked) const { return isNewConnection || asked <= lastUntold; }
  // False when the frame is no envelope.
  bool OnReceivedData(const std::string& frame);
  bool HearsOnlyNonsense() const { return unreadable > 20; }

 private:
  struct Topic : TopicData {
    std::map<std::int32_t, pb::GeneralMsgData> early;  // came before others that are missing
    std::int32_t asked = 0;                            // up to where records were asked for
    std::int32_t atStart = Local;                      // how far it was when the connection began
    int unanswered = 0;                                // questions of this connection
    double patience = 0;  // no other question before this time, unless an answer comes
  };
  Topic& GetTopic(int topic);
  void OnPush(const pb::GeneralMsgData& record);
  void OnMaxAndMinSeq(const pb::GetMsgMaxAndMinSeqResp& resp);
  void OnPulled(const pb::PullMsgBySeqListResp& resp);
  void Release(Topic& topic, const pb::MsgDataList& list);
  // Those up to that number, whatever is missing between them, and what follows without a gap.
  void ReleaseEarly(Topic& topic, std::int32_t end);
  void Pull(Topic& topic);
  void FinishTopic(int topic);
  void OnOtherDatabase() { isOutdated = true; }
  void ForgetOtherDatabase();
  void AskForSeq();
  engine::Task<> AskRegularly(std::stop_token token);

  const float interval;
  std::stop_source tokenSource{std::nostopstate};  // of the running loop
  bool isNewConnection = true;                     // the server has not told its numbers yet
  std::optional<std::map<int, Topic>> topicDataCache;
  std::optional<std::vector<int>> topicsCache;  // those that the last state changed
  std::set<int> finishedTopic, needSyncTopics;
  int unreadable = 0;                // frames in a row
  bool isOutdated = false;           // the cache belongs to another database
  int question = 0;                  // the last one
  int firstQuestion = 1;             // of this connection
  int lastUntold = 0;                // the last one before this connection told its state
  std::deque<int> awaitedQuestions;  // in the order of their answers
};

}  // namespace racer::net
