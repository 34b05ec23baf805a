#include "net/db/pass_phrase.h"

#include <openssl/evp.h>

#include <memory>
#include <stdexcept>

#include "engine/data/asset_files.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/host/device.h"

namespace racer::net {
namespace {

constexpr std::size_t BlockSize = 8;

struct DatabaseKey {
  std::string desKey, desIv;
  BOOST_DESCRIBE_CLASS(DatabaseKey, (), (desKey, desIv), (), ())
};

std::optional<DatabaseKey> ReadKey(const std::filesystem::path& path) {
  const std::optional<std::string> text = engine::ReadFile(path);
  DatabaseKey key;
  if (!text || !engine::ReadJson(*text, key, path.filename().string()) ||
      key.desKey.size() != BlockSize || key.desIv.size() != BlockSize) {
    return std::nullopt;
  }
  return key;
}

DatabaseKey GetKey() {
  const std::filesystem::path own = engine::Device::GetDataFolder() / "database_key.json";
  if (const auto key = ReadKey(own)) return *key;
  const auto shipped = engine::FindAssetFile("settings/database_key.json");
  const auto key = shipped ? ReadKey(*shipped) : std::nullopt;
  if (!key) throw std::runtime_error("the settings of the database's key are missing");
  engine::WritePrivateFile(own, engine::WriteJson(*key));
  return *key;
}

}  // namespace

std::string GetPassPhrase(const std::string& userId) {
  const DatabaseKey key = GetKey();
  // Triple DES with three equal keys is the plain DES that stored databases were made with.
  const std::string tripleKey = key.desKey + key.desKey + key.desKey;
  const std::string plain = userId + '\n';
  std::string cipher(plain.size() + BlockSize, '\0');
  auto* out = reinterpret_cast<unsigned char*>(cipher.data());
  const auto bytes = [](const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
  };
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(
      EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  int size = 0, rest = 0;
  if (!EVP_EncryptInit_ex(context.get(), EVP_des_ede3_cbc(), nullptr, bytes(tripleKey),
                          bytes(key.desIv)) ||
      !EVP_EncryptUpdate(context.get(), out, &size, bytes(plain), static_cast<int>(plain.size())) ||
      !EVP_EncryptFinal_ex(context.get(), out + size, &rest)) {
    throw std::runtime_error("the database's pass phrase could not be made");
  }
  cipher.resize(static_cast<std::size_t>(size + rest));
  return engine::EncodeBase64(cipher);
}

}  // namespace racer::net
