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

constexpr std::size_t MaxEarly = 10'000;  // the most pushes of a topic that wait for a missing one

}  // namespace

ReliableMsg::ReliableMsg(float interval) : interval(interval) {
  DB::Replaced += engine::Bind<&ReliableMsg::OnDatabaseReplaced>(this);
}

void ReliableMsg::Run() {
  hasNoRanges = true;
  unreadable = 0;
  unansweredAckRequests.clear();
  firstAckRequest = ackRequest + 1;
  // Forgets the requests of the earlier connection, because they will not be answered.
  if (topicDataCache) {
    for (auto& [id, topic] : *topicDataCache) {
      topic.nextPull = 0;
      topic.localAtStart = topic.Local;
      topic.unanswered = 0;
    }
  }
  if (tokenSource.stop_possible()) return;
  tokenSource = std::stop_source();
  engine::StartTask(PollRanges(tokenSource.get_token()));
}

void ReliableMsg::Close() {
  tokenSource.request_stop();
  tokenSource = std::stop_source(std::nostopstate);
}

// Requests the topics' ranges at each interval. Some servers do not answer this request. It then
// counts as acknowledged if the connection is still open three intervals later, because the socket
// would have closed an unresponsive connection by then.
engine::Task<> ReliableMsg::PollRanges(std::stop_token token) {
  constexpr std::size_t LongestSilence = 3;
  std::deque<int> polls;
  while (true) {
    co_await engine::Seconds(interval, token);
    ResetIfDatabaseChanged();
    RequestRanges();
    polls.push_back(ackRequest);
    if (polls.size() <= LongestSilence) continue;
    callbackAcknowledged(firstAckRequest, polls.front());
    polls.pop_front();
  }
}

void ReliableMsg::RequestRanges() {
  ++ackRequest;
  if (!topicsCache) return;
  pb::Req req;
  req.set_identifier(IdentifierConst::MaxAndMinSeq);
  auto& wanted = *req.mutable_maxandminseqreq()->mutable_topiclist();
  wanted.Add(topicsCache->begin(), topicsCache->end());
  // Adds the topics that still lack pushes, because an answer with these pushes may have been lost.
  if (topicDataCache) {
    for (const auto& [id, topic] : *topicDataCache) {
      if (topic.Local < topic.Server && std::ranges::count(wanted, id) == 0) wanted.Add(id);
    }
  }
  if (send(req)) unansweredAckRequests.push_back(ackRequest);
}

int ReliableMsg::RequestAck() {
  RequestRanges();
  return ackRequest;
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

void ReliableMsg::OnPush(const pb::GeneralMsgData& push) {
  if (push.seqid() == 0) {
    callbackMsg(push);
    return;
  }
  Topic& topic = GetTopic(push.topic());
  const std::int32_t seq = ToSeq(push.seqid());
  topic.Server = std::max(topic.Server, seq);
  if (seq <= topic.Local) return;
  if (seq - 1 > topic.Local) {
    if (topic.early.size() < MaxEarly) topic.early[seq] = push;
    if (engine::Time::Now() >= topic.nextPull) Pull(topic);
    return;
  }
  topic.Local = seq;
  callbackMsg(push);
  PassOnEarly(topic, 0);
  if (topic.Local == topic.Server) FinishTopic(topic.Id);
}

void ReliableMsg::OnMaxAndMinSeq(const pb::GetMsgMaxAndMinSeqResp& resp) {
  std::vector<Topic*> changed;
  // If the server's newest number is lower than ours in the first ranges of a connection, the
  // server was reset. Later ranges may have a lower number just because the server sent them before
  // its newest pushes.
  const bool isFirst = std::exchange(hasNoRanges, false);
  // The server sends the first ranges of a connection unasked, so they acknowledge no request.
  if (isFirst) {
    lastBeforeRanges = ackRequest;
  } else if (!unansweredAckRequests.empty()) {
    const int answered = unansweredAckRequests.front();
    unansweredAckRequests.pop_front();
    callbackAcknowledged(firstAckRequest, answered);
  }
  for (const auto& [id, entry] : UniqueEntries(resp.convmaxandminseq())) {
    if (!entry->has_value()) continue;
    Topic& topic = GetTopic(id);
    const std::int32_t newest = ToSeq(entry->value().maxseq());
    const std::int32_t oldest = ToSeq(entry->value().minseq());
    const bool isNew = topic.Server != newest || topic.Local < oldest;
    topic.Server = newest;
    if (isFirst && newest < topic.localAtStart) {
      // The server was reset or restored from a backup. It will use the numbers after `newest`
      // again.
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
      PassOnEarly(topic, 0);
    } else if (list.msgdatalist_size() > 0) {
      PassOn(topic, list);
    } else if (topic.unanswered == 0 && topic.Local < topic.requested &&
               topic.requested < topic.Server) {
      // The server has none of the requested pushes. Skips them and requests later ones.
      PassOnEarly(topic, topic.requested);
      topic.Local = std::max(topic.Local, topic.requested);
      Pull(topic);
    }
  }
}

void ReliableMsg::PassOn(Topic& topic, const pb::MsgDataList& list) {
  const std::int32_t before = topic.Local;
  std::int32_t last = 0;
  for (const pb::GeneralMsgData& push : list.msgdatalist()) {
    const std::int32_t seq = ToSeq(push.seqid());
    last = std::max(last, seq);
    if (seq > topic.Local) topic.early[seq] = push;
  }
  PassOnEarly(topic, last);
  if (topic.early.empty() && std::max(topic.Local, topic.requested) >= topic.Server) {
    // The server no longer has the other requested pushes, so the topic is complete.
    topic.Server = topic.Local;
    FinishTopic(topic.Id);
  } else if (topic.Local > before) {
    Pull(topic);
  }
}

void ReliableMsg::PassOnEarly(Topic& topic, std::int32_t end) {
  while (!topic.early.empty()) {
    const std::int32_t seq = topic.early.begin()->first;
    if (seq > std::max(end, topic.Local + 1)) return;
    // Removes the push before passing it on, because its handler may reset the topic.
    const auto push = topic.early.extract(topic.early.begin());
    if (seq <= topic.Local) continue;
    topic.Local = seq;
    callbackMsg(push.mapped());
  }
}

void ReliableMsg::Pull(Topic& topic) {
  pb::Req req;
  req.set_identifier(IdentifierConst::PullMsgBySeqList);
  pb::SeqListEntry& entry = *req.mutable_pullmsgbyseqlistreq()->add_topicseqlist();
  entry.set_key(topic.Id);
  topic.nextPull = engine::Time::Now() + interval;
  topic.requested = topic.Local;
  for (int room = MaxPull; topic.requested < topic.Server && room > 0; ++topic.requested) {
    // Also requests the first push after each gap, although it has already arrived. If the answer
    // contains only this push, the server has lost the pushes in the gap.
    const std::int32_t seq = topic.requested + 1;
    const bool isThere = topic.early.contains(seq) && topic.early.contains(seq - 1);
    if (isThere) continue;
    entry.mutable_value()->add_seqlist(seq);
    --room;
  }
  if (send(req)) ++topic.unanswered;
}

// After a switch to another player's database, forgets the cached topics. They are read from the
// new database when they are needed, and the server is asked about all of them. Must not be called
// while a push is handled, because its topic is still in use.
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
