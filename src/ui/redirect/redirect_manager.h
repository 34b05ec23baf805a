#pragma once

#include <map>
#include <string>

#include "core/services/service_container.h"
#include "engine/base/find_value.h"
#include "engine/data/json.h"

// Redirects that lead the player from tasks, activities and promotions to another place in the
// game. The server sends the type, and a payload for some types.
namespace racer::ui {

// The values are used in messages and tables.
enum class RedirectType {
  None = 0,
  Home = 1,
  AthleteList = 2,
  AthleteCapture = 3,
  PvpModeSelect = 5,
  Shop = 6,
  BattlePass = 7,
  ActivityCenter = 8,
  TimingRace = 9,
  RelayRace = 10,
  PvpLeague = 11,
  Boutique = 12,
  ShopSpring = 13,
  ShopValentines = 14,
  DiscountGift = 15,
  NewBeast = 16,
  SkinPack = 17,
  BeatRun = 18,
  AnimalPack = 19
};

// Base class of the payloads. Each handler defines its own.
struct IRedirectData {
  virtual ~IRedirectData() = default;
};

// Base class of the handlers, one for each type.
class RedirectBase {
 public:
  virtual ~RedirectBase() = default;
  // Whether the player has unlocked the destination.
  virtual bool IsOpen() const { return true; }
  // Tells the player how to unlock the destination.
  virtual void ShowUnlockCondition() const {}
  // Whether there is something to do at the destination now. Checked before redirects that the
  // player has not requested.
  virtual bool HasContent(const std::string&) const { return IsOpen(); }
  // Accepts the payload as sent by the server. Handlers that need it override this with
  // DoRedirect<Payload>.
  virtual void DoRedirect(const std::string&) { DoRedirect(nullptr); }
  // `data` is null if there is no payload.
  virtual void DoRedirect(const IRedirectData* data) = 0;

 protected:
  template <class T>
  void DoRedirect(const std::string& text) {
    DoRedirect(Read<T>(text).get());
  }
  // Returns null if the text is empty. Throws if it is not a valid payload.
  template <class T>
  static std::unique_ptr<T> Read(const std::string& text) {
    if (text.empty()) return nullptr;
    auto data = std::make_unique<T>();
    std::string problem;
    if (!engine::ReadJson(text, engine::TypeOf<T>(), data.get(), problem)) {
      throw std::invalid_argument("redirect: " + problem);
    }
    return data;
  }
};

// Holds the handlers of all types. Redirects without a handler are ignored.
class RedirectManager : public core::IService {
 public:
  // Replaces an earlier handler.
  void Register(RedirectType redirectType, std::shared_ptr<RedirectBase> redirectBase) {
    redirectDic[redirectType] = std::move(redirectBase);
  }
  void Unregister(RedirectType redirectType) { redirectDic.erase(redirectType); }
  // Returns whether the destination is unlocked. If not, tells the player how to unlock it. For
  // screens that close before the redirect.
  bool CheckUnlocked(RedirectType redirectType) const {
    const auto handler = Find(redirectType);
    if (!handler || handler->IsOpen()) return true;
    handler->ShowUnlockCondition();
    return false;
  }
  // For automatic redirects. Returns false if there is nothing to do at the destination now.
  bool HasContent(RedirectType redirectType, const std::string& data) const {
    const auto handler = Find(redirectType);
    return handler && handler->HasContent(data);
  }
  void DoRedirect(RedirectType redirectType, const std::string& data) const {
    if (CheckUnlocked(redirectType)) Go(redirectType, data);
  }
  void DoRedirect(RedirectType redirectType, const IRedirectData* data = nullptr) const {
    if (CheckUnlocked(redirectType)) Go(redirectType, data);
  }
  void Dispose() override { redirectDic.clear(); }

 private:
  template <class Data>
  void Go(RedirectType redirectType, const Data& data) const {
    if (const auto handler = Find(redirectType)) handler->DoRedirect(data);
  }
  std::shared_ptr<RedirectBase> Find(RedirectType redirectType) const {
    return engine::GetValue(redirectDic, redirectType);
  }

  std::map<RedirectType, std::shared_ptr<RedirectBase>> redirectDic;
};

}  // namespace racer::ui
