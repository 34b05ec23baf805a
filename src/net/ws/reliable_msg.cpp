#include "net/ws/reliable_msg.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <limits>

#include "engine/base/log.h"
#include "engine/loop/time.h"
#include "engine/task/waits.h"
#include "net/db/db.h"
#include "net/push/map_entries.h"
#include "net/ws/ws_request_helper.h"
#include "proto/parse_message.h"

namespace racer::net {
namespace {

// Returns 0 for numbers beyond the range of int32, which no topic reaches.
std::int32_t ToSeq(std::uint32_t seq) {
  return seq <= std::numeric_limits<std::int32_t>::max() ? static_cast<std::int32_t>(seq) : 0;
}

constexpr std::size_t MaxEarly = 10'000;

}  // namespace

ReliableMsg::ReliableMsg(float interval) : interval(interval) {
  DB::Replaced += engine::Bind<&ReliableMsg::OnDatabaseReplaced>(this);
}

void ReliableMsg::Run() {
  isNewConnection = true;
  unreadable = 0;
  awaitedQuestions.clear();
  firstQuestion = question + 1;
  // Forgets the requests on the earlier connection, because they will not be answered.
  if (topicDataCache) {
    for (auto& [id, topic] : *topicDataCache) {
      topic.nextPull = 0;
      topic.atStart = topic.Local;
      topic.unanswered = 0;
    }
  }
  if (tokenSource.stop_possible()) return;
  tokenSource = std::stop_source();
  engine::StartTask(PollTopicState(tokenSource.get_token()));
}

void ReliableMsg::Close() {
  tokenSource.request_stop();
  tokenSource = std::stop_source(std::nostopstate);
}

// Requests the state of topics at each interval. Some servers do not answer such a request. The
// request still counts as acknowledged if the connection is up three intervals later, because the
// socket closes an unresponsive connection sooner.
engine::Task<> ReliableMsg::PollTopicState(std::stop_token token) {
  constexpr std::size_t LongestSilence = 3;
  std::deque<int> earlier;
  while (true) {
    co_await engine::Seconds(interval, token);
    ResetIfDatabaseChanged();
    RequestTopicState();
    earlier.push_back(question);
    if (earlier.size() <= LongestSilence) continue;
    callbackAcknowledged(firstQuestion, earlier.front());
    earlier.pop_front();
  }
}

void ReliableMsg::RequestTopicState() {
  ++question;
  if (!topicsCache) return;
  pb::Req req;
  req.set_identifier(IdentifierConst::MaxAndMinSeq);
  auto& wanted = *req.mutable_maxandminseqreq()->mutable_topiclist();
  wanted.Add(topicsCache->begin(), topicsCache->end());
  // Adds the topics that still lack records, because the answer with these records may have been
  // lost.
  if (topicDataCache) {
    for (const auto& [id, topic] : *topicDataCache) {
      if (topic.Local < topic.Server && std::ranges::count(wanted, id) == 0) wanted.Add(id);
    }
  }
  if (send(req)) awaitedQuestions.push_back(question);
}

int ReliableMsg::RequestAck() {
  RequestTopicState();
  return question;
}

void ReliableMsg::Save() {
  if (isOutdated || !topicDataCache) return;
  std::vector<TopicData> records;
  for (const auto& [id, topic] : *topicDataCache) records.push_back(topic);
  DB::InsertOrReplaceAll(records);
}

ReliableMsg::Topic& ReliableMsg::GetTopic(int topic) {
  if (!topicDataCache) {
    topicDataCache.emplace();
    for (const TopicData& stored : DB::Query<TopicData>().ToList()) {
      (*topicDataCache)[stored.Id] = Topic{stored};
    }
  }
  Topic& found = (*topicDataCache)[topic];
  found.Id = topic;
  return found;
}

bool ReliableMsg::OnReceivedData(const std::string& frame) {
  ResetIfDatabaseChanged();
  pb::Resp resp;
  if (!ParseMessage(frame, resp)) {
    ++unreadable;
    return false;
  }
  unreadable = 0;
  const int identifier = resp.identifier();
  if (identifier == IdentifierConst::PushMsg && resp.has_pushdata()) {
    OnPush(resp.pushdata());
  } else if (identifier == IdentifierConst::MaxAndMinSeq && resp.has_maxandminseqresp()) {
    OnMaxAndMinSeq(resp.maxandminseqresp());
  } else if (identifier == IdentifierConst::PullMsgBySeqList && resp.has_pullmsgbyseqlistresp()) {
    OnPulled(resp.pullmsgbyseqlistresp());
  } else if (identifier == IdentifierConst::PushMsg ||
             identifier == IdentifierConst::MaxAndMinSeq ||
             identifier == IdentifierConst::PullMsgBySeqList) {
    engine::LogError("Don't delete me, please go trouble the server.");
  } else {
    callbackResp(resp);
  }
  return true;
}

void ReliableMsg::OnPush(const pb::GeneralMsgData& record) {
  if (record.seqid() == 0) {
    callbackMsg(record);
    return;
  }
  Topic& topic = GetTopic(record.topic());
  const std::int32_t seq = ToSeq(record.seqid());
  topic.Server = std::max(topic.Server, seq);
  if (seq <= topic.Local) return;
  if (seq - 1 > topic.Local) {
    if (topic.early.size() < MaxEarly) topic.early[seq] = record;
    if (engine::Time::Now() >= topic.nextPull) Pull(topic);
    return;
  }
  topic.Local = seq;
  callbackMsg(record);
  ReleaseEarly(topic, 0);
  if (topic.Local == topic.Server) FinishTopic(topic.Id);
}

void ReliableMsg::OnMaxAndMinSeq(const pb::GetMsgMaxAndMinSeqResp& resp) {
  std::vector<Topic*> changed;
  // Only the first state of a connection can show that the server has reset its numbers. In a later
  // state, a lower number may only mean that the state is older than the newest records.
  const bool isFirstState = std::exchange(isNewConnection, false);
  // The server sends the first state of a connection by itself, so this state acknowledges no
  // request.
  if (isFirstState) {
    lastBeforeState = question;
  } else if (!awaitedQuestions.empty()) {
    const int answered = awaitedQuestions.front();
    awaitedQuestions.pop_front();
    callbackAcknowledged(firstQuestion, answered);
  }
  for (const auto& [id, entry] : UniqueEntries(resp.convmaxandminseq())) {
    if (!entry->has_value()) continue;
    Topic& topic = GetTopic(id);
    const std::int32_t newest = ToSeq(entry->value().maxseq());
    const std::int32_t oldest = ToSeq(entry->value().minseq());
    const bool isNew = topic.Server != newest || topic.Local < oldest;
    topic.Server = newest;
    if (isFirstState && newest < topic.atStart) {
      // The server was reset or restored from a backup, and assigns these numbers again.
      topic.Local = newest;
      topic.early.clear();
    } else {
      topic.Local = std::max(topic.Local, oldest);
    }
    if (isNew || topic.Local < topic.Server) changed.push_back(&topic);
    if (newest > 0 && !finishedTopic.contains(id)) needSyncTopics.insert(id);
  }
  topicsCache.emplace();
  std::vector<Topic*> behind;
  for (Topic* topic : changed) {
    topicsCache->push_back(topic->Id);
    if (topic->Local < topic->Server) {
      behind.push_back(topic);
    } else {
      FinishTopic(topic->Id);
    }
  }
  for (Topic* topic : behind) Pull(*topic);
}

void ReliableMsg::OnPulled(const pb::PullMsgBySeqListResp& resp) {
  const DbBatch storedTogether;
  for (const auto& [id, entry] : UniqueEntries(resp.topicmsgdatalist())) {
    const pb::MsgDataList& list = entry->value();
    Topic& topic = GetTopic(id);
    topic.nextPull = 0;
    if (topic.unanswered > 0) --topic.unanswered;
    if (list.needsync() == 1) {
      topic.Server = topic.Local = std::max(topic.Local, ToSeq(list.lastseqid()));
      ReleaseEarly(topic, 0);
    } else if (list.msgdatalist_size() > 0) {
      Release(topic, list);
    } else if (topic.unanswered == 0 && topic.Local < topic.asked && topic.asked < topic.Server) {
      // Skips the requested records, because the server has none of them, and requests the later
      // records.
      ReleaseEarly(topic, topic.asked);
      topic.Local = std::max(topic.Local, topic.asked);
      Pull(topic);
    }
  }
}

void ReliableMsg::Release(Topic& topic, const pb::MsgDataList& list) {
  const std::int32_t before = topic.Local;
  std::int32_t last = 0;
  for (const pb::GeneralMsgData& record : list.msgdatalist()) {
    const std::int32_t seq = ToSeq(record.seqid());
    last = std::max(last, seq);
    if (seq > topic.Local) topic.early[seq] = record;
  }
  ReleaseEarly(topic, last);
  if (topic.early.empty() && std::max(topic.Local, topic.asked) >= topic.Server) {
    // The topic is complete, because the server no longer has the other records that were
    // requested.
    topic.Server = topic.Local;
    FinishTopic(topic.Id);
  } else if (topic.Local > before) {
    Pull(topic);
  }
}

void ReliableMsg::ReleaseEarly(Topic& topic, std::int32_t end) {
  while (!topic.early.empty()) {
    const std::int32_t seq = topic.early.begin()->first;
    if (seq > std::max(end, topic.Local + 1)) return;
    // Taken out first, because a handler may reset the topic.
    const auto record = topic.early.extract(topic.early.begin());
    if (seq <= topic.Local) continue;
    topic.Local = seq;
    callbackMsg(record.mapped());
  }
}

void ReliableMsg::Pull(Topic& topic) {
  pb::Req req;
  req.set_identifier(IdentifierConst::PullMsgBySeqList);
  pb::SeqListEntry& entry = *req.mutable_pullmsgbyseqlistreq()->add_topicseqlist();
  entry.set_key(topic.Id);
  topic.nextPull = engine::Time::Now() + interval;
  topic.asked = topic.Local;
  for (int room = MaxPull; topic.asked < topic.Server && room > 0; ++topic.asked) {
    // Also requests the first record after each gap, although it has already arrived. If the server
    // has lost the records in the gap, that record still shows how far the answer reaches.
    const std::int32_t seq = topic.asked + 1;
    const bool isThere = topic.early.contains(seq) && topic.early.contains(seq - 1);
    if (isThere) continue;
    entry.mutable_value()->add_seqlist(seq);
    --room;
  }
  if (send(req)) ++topic.unanswered;
}

// After a switch to another database, drops the cached topics, so that their progress is read from
// that database, and asks the server about all of them. Must not be called while a push is handled,
// because the topic of the push is still in use then.
void ReliableMsg::ResetIfDatabaseChanged() {
  if (!std::exchange(isOutdated, false) || !topicDataCache) return;
  if (topicsCache) {
    topicsCache->clear();
    for (const auto& [id, topic] : *topicDataCache) topicsCache->push_back(id);
  }
  topicDataCache.reset();
}

void ReliableMsg::FinishTopic(int topic) {
  if (!finishedTopic.insert(topic).second) return;
  callbackTopicFinish(static_cast<pb::TopicType>(topic));
  if (needSyncTopics.erase(topic) == 0) return;
  engine::LogInfo(needSyncTopics.empty() ? "all topic sync done!"
                                         : fmt::format("remaining topics to synchronize: {}",
                                                       fmt::join(needSyncTopics, ",")));
}

}  // namespace racer::net
