#pragma once

#include <map>
#include <string>

#include "core/services/service_container.h"
#include "engine/data/json.h"

// Jumps from one place of the game to another, as tasks, activities and promotions offer them: the
// server names the kind, and some bring a payload.
namespace racer::ui {

// The numbers travel in messages and tables.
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

// Base of the payloads; each handler knows its own.
struct IRedirectData {
  virtual ~IRedirectData() = default;
};

// Base of the handlers, one for each kind.
class RedirectBase {
 public:
  virtual ~RedirectBase() = default;
  // Whether the player has come far enough to go there.
  virtual bool IsOpen() const { return true; }
  // Says to him what opens it.
  virtual void TellLocked() const {}
  // Whether something goes on there now, for what leads him there unasked.
  virtual bool Invites(const std::string&) const { return IsOpen(); }
  // As the server writes it. Those that take a payload override this with DoRedirect<Payload>.
  virtual void DoRedirect(const std::string&) { DoRedirect(nullptr); }
  // Null: without a payload.
  virtual void DoRedirect(const IRedirectData* data) = 0;

 protected:
  template <class T>
  void DoRedirect(const std::string& text) {
    DoRedirect(Read<T>(text).get());
  }
  // Null for an empty text. Throws when it is no such payload.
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

// Knows the handlers of all kinds for the whole process; others are ignored.
class RedirectManager : public core::IService {
 public:
  // Replaces an earlier one.
  void Register(RedirectType redirectType, std::shared_ptr<RedirectBase> redirectBase) {
    redirectDic[redirectType] = std::move(redirectBase);
  }
  void Unregister(RedirectType redirectType) { redirectDic.erase(redirectType); }
  // For screens that close before they lead away: false when the player has to stay, and knows why.
  bool MayGo(RedirectType redirectType) const {
    const auto handler = Find(redirectType);
    if (!handler || handler->IsOpen()) return true;
    handler->TellLocked();
    return false;
  }
  // For what goes there by itself: false when it would lead nowhere now, or to a word of regret.
  bool Invites(RedirectType redirectType, const std::string& data) const {
    const auto handler = Find(redirectType);
    return handler && handler->Invites(data);
  }
  void DoRedirect(RedirectType redirectType, const std::string& data) const {
    if (MayGo(redirectType)) Go(redirectType, data);
  }
  void DoRedirect(RedirectType redirectType, const IRedirectData* data = nullptr) const {
    if (MayGo(redirectType)) Go(redirectType, data);
  }
  void Dispose() override { redirectDic.clear(); }

 private:
  template <class Data>
  void Go(RedirectType redirectType, const Data& data) const {
    if (const auto handler = Find(redirectType)) handler->DoRedirect(data);
  }
  std::shared_ptr<RedirectBase> Find(RedirectType redirectType) const {
    const auto found = redirectDic.find(redirectType);
    return found == redirectDic.end() ? nullptr : found->second;
  }

  std::map<RedirectType, std::shared_ptr<RedirectBase>> redirectDic;
};

}  // namespace racer::ui
