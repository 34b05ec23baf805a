#pragma once

#include <string>

namespace racer::race {

// Receives the battle socket's events, on the main thread.
class IGameClientReceiver {
 public:
  virtual ~IGameClientReceiver() = default;
  virtual void OnConnected() = 0;
  virtual void OnClosed(int code) = 0;
  virtual void OnError(const std::string& message) = 0;
  virtual void OnReceiveEvent(const std::string& eventName, const std::string& bytes) = 0;
};

// The socket of one battle room.
class IGameClient {
 public:
  IGameClientReceiver* EventsReceiver = nullptr;  // the receiver owns this client

  virtual ~IGameClient() = default;
  virtual void StartConnection(const std::string& url, const std::string& roomId) = 0;
  // Called once a frame. Passes what has arrived to the receiver.
  virtual void OnUpdate() = 0;
  // Tries once to reconnect. A failure is not reported.
  virtual void ManualConnect() = 0;
  virtual bool IsReconnecting() const = 0;
  virtual void Disconnect() = 0;
  virtual void SendMessage(const std::string& eventName, const std::string& bytes) = 0;
  virtual void SendReliableMessage(const std::string& eventName, const std::string& bytes) = 0;
};

}  // namespace racer::race
