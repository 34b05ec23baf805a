#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/class_name.h"
#include "net/push/routes.h"

namespace racer::social {

// A part of the social client with pushes of its own. It lives as long as the login, and so do
// those who subscribe to it.
//
//   RACER_SOCIAL_COMPONENT(TranslateHandler);  // in its .cpp
//   void TranslateHandler::Init() {
//     routes.On(EventNameConst::ChatTranslate, Bind<&TranslateHandler::OnTranslated>(this));
//   }
class SocialComponent : public engine::Tracked {
 public:
  virtual ~SocialComponent() = default;
  // All components exist; those before it in the order are ready. Nothing is sent here.
  virtual void Init() {}

 protected:
  net::Routes routes;
};

// The root of the social client: groups, team invitations, chats, conversations, translation.
//
//   SocialController::Get<Group>().QuitGroup(clanId);
//
// Friends, profiles and mails are managers of their own.
class SocialController : public core::Manager {
 public:
  using Factory = std::unique_ptr<SocialComponent> (*)();
  static bool Add(std::string_view component, Factory factory);

  // Null before the first login and after a logout.
  static SocialController* Instance() { return instance; }
  // Null without a login.
  template <class T>
  static T* Find() {
    return static_cast<T*>(FindNamed(engine::ClassName<T>()));
  }
  // MissingObject without a login.
  template <class T>
  static T& Get() {
    if (T* component = Find<T>()) return *component;
    throw engine::MissingObject();
  }

  ~SocialController() override { Dispose(); }
  void Init() override;
  void Dispose() override;

 private:
  static SocialComponent* FindNamed(std::string_view name);

  static inline SocialController* instance = nullptr;
  std::vector<std::pair<std::string_view, std::unique_ptr<SocialComponent>>> components;
};

#define RACER_SOCIAL_COMPONENT(Class)                                         \
  [[maybe_unused]] static const bool isSocialComponent##Class =               \
      ::racer::social::SocialController::Add(                                 \
          #Class, []() -> std::unique_ptr<::racer::social::SocialComponent> { \
            return std::make_unique<Class>();                                 \
          })

}  // namespace racer::social
