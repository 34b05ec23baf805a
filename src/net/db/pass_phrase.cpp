#include "net/db/pass_phrase.h"

#include <fmt/ranges.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <fstream>
#include <memory>
#include <stdexcept>

#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "engine/data/read_asset.h"
#include "engine/data/secrets.h"
#include "engine/host/device.h"

namespace racer::net {
namespace {

constexpr std::size_t BlockSize = 8;

// How SQLCipher 3 makes its key from a pass phrase and the first bytes of its file.
constexpr std::size_t SaltSize = 16, FileKeySize = 32;
constexpr int Rounds = 64'000;
constexpr const char* KeptFileKey = "DatabaseFileKey";

struct DatabaseKey {
  std::string desKey, desIv;
  BOOST_DESCRIBE_CLASS(DatabaseKey, (), (desKey, desIv), (), ())
};

bool IsWhole(const DatabaseKey& key) {
  return key.desKey.size() == BlockSize && key.desIv.size() == BlockSize;
}

std::optional<DatabaseKey> ReadKey(const std::filesystem::path& path) {
  const std::optional<std::string> text = engine::ReadFile(path);
  DatabaseKey key;
  const bool isRead = text && engine::ReadJson(*text, key, path.filename().string());
  return isRead && IsWhole(key) ? std::optional(key) : std::nullopt;
}

DatabaseKey GetKey() {
  const std::filesystem::path own = engine::Device::GetDataFolder() / "database_key.json";
  if (const auto key = ReadKey(own)) return *key;
  const std::string shipped = "settings/database_key.json";
  const auto key = engine::ParseAsset<DatabaseKey>(shipped);
  if (!IsWhole(key)) throw std::runtime_error(shipped + ": each of the pair has eight letters");
  engine::WritePrivateFile(own, engine::WriteJson(key));
  return key;
}

const unsigned char* Bytes(const std::string& text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// A file yet to be made gets a new one.
std::string ReadSalt(const std::filesystem::path& file) {
  std::string salt(SaltSize, '\0');
  if (std::ifstream(file, std::ios::binary).read(salt.data(), SaltSize)) return salt;
  if (RAND_bytes(Bytes(salt), SaltSize) != 1) throw std::runtime_error("no random numbers");
  return salt;
}

std::string ToHex(const std::string& bytes) {
  return fmt::format("{:02x}", fmt::join(Bytes(bytes), Bytes(bytes) + bytes.size(), ""));
}

}  // namespace

std::string GetFileKey(const std::filesystem::path& file, const std::string& passPhrase) {
  const std::string salt = ReadSalt(file), origin = passPhrase + ToHex(salt);
  const auto kept = engine::RevealSecret(engine::Preferences::GetString(KeptFileKey));
  if (kept && kept->starts_with(origin)) return kept->substr(origin.size());
  std::string key(FileKeySize, '\0');
  if (PKCS5_PBKDF2_HMAC(passPhrase.data(), static_cast<int>(passPhrase.size()), Bytes(salt),
                        SaltSize, Rounds, EVP_sha1(), FileKeySize, Bytes(key)) != 1) {
    throw std::runtime_error("the database's key could not be made");
  }
  const std::string text = fmt::format("x'{}{}'", ToHex(key), ToHex(salt));
  engine::Preferences::SetString(KeptFileKey, engine::ProtectSecret(origin + text));
  return text;
}

std::string GetPassPhrase(const std::string& userId) {
  const DatabaseKey key = GetKey();
  // Triple DES with three equal keys is the plain DES that stored databases were made with.
  const std::string tripleKey = key.desKey + key.desKey + key.desKey;
  const std::string plain = userId + '\n';
  std::string cipher(plain.size() + BlockSize, '\0');
  unsigned char* out = Bytes(cipher);
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(
      EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  int size = 0, rest = 0;
  if (!EVP_EncryptInit_ex(context.get(), EVP_des_ede3_cbc(), nullptr, Bytes(tripleKey),
                          Bytes(key.desIv)) ||
      !EVP_EncryptUpdate(context.get(), out, &size, Bytes(plain), static_cast<int>(plain.size())) ||
      !EVP_EncryptFinal_ex(context.get(), out + size, &rest)) {
    throw std::runtime_error("the database's pass phrase could not be made");
  }
  cipher.resize(static_cast<std::size_t>(size + rest));
  return engine::EncodeBase64(cipher);
}

}  // namespace racer::net
