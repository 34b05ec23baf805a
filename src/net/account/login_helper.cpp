/*
 * Keeps the signed-in user's record in memory, backed by a preference, and a guest's record in a
 * file of its own. Both kinds of record pass through Write, which encrypts the token, and Read,
 * which decrypts it and rejects a record that is not valid. GetLoginUserInfo fills the memory copy
 * on demand, whereas GetUserId and GetUserToken look at that copy alone, so a record must have
 * been loaded or saved before they return anything. The Forget methods compare the two records to
 * decide whether the guest file goes too.
 */
#include "net/account/login_helper.h"

#include <algorithm>

#include "core/settings/pref_keys.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "engine/data/secrets.h"
#include "engine/host/device.h"

namespace racer::net {

using engine::Preferences;

namespace {

// The variable exists for its initializer, which hands GetUserId to core::PrefKey before main
// runs. Core code can thus ask for the player's id without including this header.
[[maybe_unused]] const auto isSet = core::PrefKey::getPlayerId = &LoginHelper::GetUserId;

constexpr const char* SignedOutKey = "SignedOut";

std::filesystem::path GetGuestUserInfoPath() {
  return engine::Device::GetDataFolder() / "LoginUserInfo" / "UserInfo_Guest";
}

// Takes the record by value, so encryption changes a copy and the caller keeps the plain token. An
// empty token stays empty, which ForgetToken relies on.
std::string Write(LoginUserInfo user) {
  if (!user.token.empty()) user.token = engine::EncryptSecret(user.token);
  return engine::WriteJson(user);
}

// Returns nothing if the record has no token, or one that can no longer be decrypted.
std::optional<LoginUserInfo> Read(const std::string& text, const char* source) {
  LoginUserInfo user;
  if (text.empty() || !engine::ReadJson(text, user, source)) return std::nullopt;
  user.token = engine::DecryptSecret(user.token).value_or("");
  return user.IsValid() ? std::optional(user) : std::nullopt;
}

}  // namespace

std::optional<LoginUserInfo> LoginHelper::GetLoginUserInfo() {
  std::optional<LoginUserInfo>& user = Instance().userInfo;
  // A failed read leaves the memory copy empty, so the next call tries the preference again.
  if (!user) user = Read(Preferences::GetString(PREF_KEY), "the stored user");
  return user;
}

void LoginHelper::SaveUserInfo(const LoginUserInfo& userInfo) {
  Instance().userInfo = userInfo;
  Preferences::SetString(PREF_KEY, Write(userInfo));
}

void LoginHelper::DeleteUserInfo() {
  // Both copies must go. If the preference stayed, the next GetLoginUserInfo would load the user
  // again.
  Preferences::DeleteKey(PREF_KEY);
  Instance().userInfo.reset();
}

std::optional<LoginUserInfo> LoginHelper::GetGuestUserInfo() {
  return Read(engine::ReadFile(GetGuestUserInfoPath()).value_or(""), "the stored guest");
}

void LoginHelper::SaveGuestUserInfo(const LoginUserInfo& userInfo) {
  engine::WritePrivateFile(GetGuestUserInfoPath(), Write(userInfo));
}

void LoginHelper::DeleteGuestUserInfo() {
  std::error_code error;
  // With an error_code, remove does not throw, and a file that does not exist is not an error.
  std::filesystem::remove(GetGuestUserInfoPath(), error);
  if (error) engine::LogError("the stored guest cannot be deleted: " + error.message());
}

void LoginHelper::ForgetUser() {
  // Read both records before deleting, because DeleteUserInfo clears the source of the first. With
  // user 7 and guest 7 the guest file goes as well; with user 7 and guest 9 it stays.
  const std::optional<LoginUserInfo> user = GetLoginUserInfo(), guest = GetGuestUserInfo();
  DeleteUserInfo();
  if (user && guest && guest->userId == user->userId) DeleteGuestUserInfo();
}

void LoginHelper::ForgetToken() {
  if (IsGuestOfDevice()) return ForgetUser();
  std::optional<LoginUserInfo> user = GetLoginUserInfo();
  if (!user) return;
  user->token.clear();
  SaveUserInfo(*user);
  // SaveUserInfo has just put the record without a token in memory, where GetLoginUserInfo would
  // return it as a signed-in user. After the reset, Read rejects the stored text, and
  // GetExpiredUser can still parse it.
  Instance().userInfo.reset();
}

std::optional<LoginUserInfo> LoginHelper::GetExpiredUser() {
  LoginUserInfo user;
  const std::string text = Preferences::GetString(PREF_KEY);
  // Parses the text directly instead of through Read, which would reject it. The token in the
  // result is therefore still in its stored form and must not be used to sign in.
  const bool isLost = !GetLoginUserInfo() && !text.empty() &&
                      engine::ReadJson(text, user, "the stored user") &&
                      user.authType != AuthType::Guest;
  return isLost ? std::optional(user) : std::nullopt;
}

void LoginHelper::SetIsSignedOut() { Preferences::SetInt(SignedOutKey, 1); }

// Clears the flag as it reads it, so one SetIsSignedOut is reported to one caller.
bool LoginHelper::TakeIsSignedOut() {
  const bool isSignedOut = Preferences::GetInt(SignedOutKey) == 1;
  if (isSignedOut) Preferences::DeleteKey(SignedOutKey);
  return isSignedOut;
}

bool LoginHelper::IsGuestOfDevice() {
  const std::optional<LoginUserInfo> user = GetLoginUserInfo(), guest = GetGuestUserInfo();
  // The ids are compared too, because a record with another authType can belong to the same
  // account as the guest file.
  return user && (user->authType == AuthType::Guest || (guest && guest->userId == user->userId));
}

bool LoginHelper::IsLogin(int authType) {
  const std::optional<LoginUserInfo> user = GetLoginUserInfo();
  // Without a user this is false for every authType, None included.
  if (!user || authType == AuthType::None) return user.has_value();
  const auto& linked = user->login_auth_types;
  return std::ranges::find(linked, authType) != linked.end();
}

std::string LoginHelper::GetUserId() {
  // Does not load the stored record, unlike GetLoginUserInfo.
  const std::optional<LoginUserInfo>& user = Instance().userInfo;
  return user ? std::to_string(user->userId) : "";
}

std::string LoginHelper::GetUserToken() {
  const std::optional<LoginUserInfo>& user = Instance().userInfo;
  return user ? user->token : "";
}

}  // namespace racer::net
