/*
 * Carries the events of a battle room over a socket. StartConnection must come first, and OnUpdate
 * has to be called regularly after it, because it dispatches the queued messages, which
 * OnReceivedBytes parses and hands to the receiver. Outgoing events all pass through Send, which
 * numbers them and gives them to the ReliableSender of the current connection.
 */
#include "race/room/battle_client.h"

#include "core/platform/reg.h"
#include "engine/net/url.h"
#include "net/account/login_helper.h"
#include "net/ws/reliable_sender.h"
#include "proto/parse_message.h"
#include "race/room/game_analyzer.h"
#include "race/units/game_core_setting.h"

namespace racer::race {
namespace {

using engine::Bind;

class BattleClient : public IGameClient, public engine::Tracked {
 public:
  // The receiver is kept as a plain pointer, so it must outlive the client.
  explicit BattleClient(IGameClientReceiver& receiver) { EventsReceiver = &receiver; }
  ~BattleClient() override { Disconnect(); }

  void StartConnection(const std::string& url, const std::string& roomId) override;
  void OnUpdate() override;
  void ManualConnect() override;
  bool IsReconnecting() const override { return sender && sender->client->IsReconnecting(); }
  void Disconnect() override;
  void SendMessage(const std::string& eventName, const std::string& bytes) override;
  void SendReliableMessage(const std::string& eventName, const std::string& bytes) override;

 private:
  static constexpr int autoRetryCount = 1;
  static constexpr int FramesPerPing = 20, ShortestPingInterval = 1000;  // interval in milliseconds

  void OnConnected();
  void OnClosed(int code) { EventsReceiver->OnClosed(code); }
  void OnError(const std::string& message) { EventsReceiver->OnError(message); }
  void OnReceivedBytes(const std::string& bytes);
  void Send(bool isReliable, const std::string& eventName, const std::string& bytes);

  std::shared_ptr<net::ReliableSender> sender;  // of the current connection
  proto::Msg received, sent;                    // members, so that their memory is reused
};

void BattleClient::StartConnection(const std::string& url, const std::string& roomId) {
  // Closes the former connection before its sender is replaced below.
  Disconnect();
  core::IPlatformAPI& platform = core::Reg::PlatformAPI();
  net::ConnConfig config;
  config.url = url;
  config.appId = platform.GetAppId();
  config.basicInfo = platform.GetHttpHeader();
  // Pings follow the frame time but come no faster than once a second. Frames of 100 ms give 2000
  // ms, while frames of 40 ms would give 800 ms and are raised to 1000.
  config.pingInterval =
      std::max(GameCoreSetting::FrameTimeMs() * FramesPerPing, ShortestPingInterval);
  // Escaped so that characters with a meaning in a URL, such as an ampersand, stay part of the
  // value.
  config.param["token"] = engine::EscapeUrl(net::LoginHelper::GetUserToken());
  config.param["roomId"] = engine::EscapeUrl(roomId);
  sender = std::make_shared<net::ReliableSender>(net::ConnClient::Conn(
      std::move(config), Bind<&BattleClient::OnReceivedBytes>(this),
      Bind<&BattleClient::OnConnected>(this), Bind<&BattleClient::OnClosed>(this),
      Bind<&BattleClient::OnError>(this)));
}

void BattleClient::OnUpdate() {
  // Copies the pointer, because a message handler may start another connection.
  if (const auto current = sender) current->client->DispatchMessageQueue();
}

void BattleClient::ManualConnect() {
  if (sender) sender->client->Reconnect(autoRetryCount, true);
}

// Keeps the sender after closing, so ManualConnect still has a client to reconnect.
void BattleClient::Disconnect() {
  if (sender) sender->client->Close();
}

void BattleClient::SendMessage(const std::string& eventName, const std::string& bytes) {
  Send(false, eventName, bytes);
}

void BattleClient::SendReliableMessage(const std::string& eventName, const std::string& bytes) {
  Send(true, eventName, bytes);
}

void BattleClient::Send(bool isReliable, const std::string& eventName, const std::string& bytes) {
  if (!sender) return;
  // Reliable and other messages draw from the same counter. If it gives 7, the message carries seq
  // 7 either way, but the sender is told 7 for a reliable message and 0 for any other.
  const std::int32_t id = sender->IncrId();
  sent.set_seq(std::to_string(id));
  sent.set_type(proto::EVENT);
  sent.set_event(eventName);
  sent.set_data(bytes);
  GameAnalyzer::RecordSend(sent);
  sender->Send(isReliable ? id : 0, sent.SerializeAsString());
}

void BattleClient::OnConnected() {
  // Resends before the receiver hears of the connection, so that older messages go ahead of
  // whatever it sends in response.
  sender->Resend();
  EventsReceiver->OnConnected();
}

void BattleClient::OnReceivedBytes(const std::string& bytes) {
  if (!ParseMessage(bytes, received)) return;
  GameAnalyzer::RecordReceive(received);
  // Messages of other types are recorded above but not passed to the receiver.
  if (received.type() == proto::PUSH) {
    EventsReceiver->OnReceiveEvent(received.event(), received.data());
  }
}

}  // namespace

std::unique_ptr<IGameClient> CreateBattleClient(IGameClientReceiver& receiver) {
  return std::make_unique<BattleClient>(receiver);
}

}  // namespace racer::race
