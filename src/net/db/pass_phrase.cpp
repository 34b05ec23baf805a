/*
 * Derives the key that opens a user's encrypted database and keeps it, because deriving it is
 * slow. The user id is encrypted with a small stored DES key to give a pass phrase, and the pass
 * phrase and the salt of the database file are then hashed into the file key. The result goes into
 * the preferences as an encrypted entry. PrepareFileKey does the slow part on a worker, so that a
 * later GetFileKey for the same user finds the entry; without that, GetFileKey derives the key
 * itself and blocks its caller.
 */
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
#include "engine/task/worker.h"

namespace racer::net {
namespace {

constexpr std::size_t BlockSize = 8;

// How SQLCipher 3 derives its key from a pass phrase and the salt at the beginning of its file.
constexpr std::size_t SaltSize = 16, FileKeySize = 32;
// SHA-1 yields 20 bytes, so a 32-byte key takes two blocks, or 128,000 HMAC computations.
constexpr int Rounds = 64'000;
// There is one entry for all users, so keeping a key for one user replaces that of another.
constexpr const char* KeptFileKey = "DatabaseFileKey";

struct DatabaseKey {
  std::string desKey, desIv;
  BOOST_DESCRIBE_CLASS(DatabaseKey, (), (desKey, desIv), (), ())
};

bool IsWhole(const DatabaseKey& key) {
  return key.desKey.size() == BlockSize && key.desIv.size() == BlockSize;
}

// A missing file, unreadable JSON and a value of the wrong length all give nullopt, which makes
// GetKey fall back to the asset.
std::optional<DatabaseKey> ReadKey(const std::filesystem::path& path) {
  const std::optional<std::string> text = engine::ReadFile(path);
  DatabaseKey key;
  const bool isRead = text && engine::ReadJson(*text, key, path.filename().string());
  return isRead && IsWhole(key) ? std::optional(key) : std::nullopt;
}

// The first call copies the shipped key to the data folder, and that copy wins from then on. A
// different key in the asset therefore leaves the pass phrases of existing installations
// unchanged.
DatabaseKey GetKey() {
  const std::filesystem::path own = engine::Device::GetDataFolder() / "database_key.json";
  if (const auto key = ReadKey(own)) return *key;
  const std::string shipped = "settings/database_key.json";
  const auto key = engine::ParseAsset<DatabaseKey>(shipped);
  if (!IsWhole(key)) throw std::runtime_error(shipped + ": both must have eight letters");
  engine::WritePrivateFile(own, engine::WriteJson(key));
  return key;
}

const unsigned char* Bytes(const std::string& text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// A file shorter than 16 bytes fails the read and counts as having no salt, just like a missing
// one.
std::optional<std::string> ReadSalt(const std::filesystem::path& file) {
  std::string salt(SaltSize, '\0');
  const bool isThere(std::ifstream(file, std::ios::binary).read(salt.data(), SaltSize));
  return isThere ? std::optional(salt) : std::nullopt;
}

std::string MakeSalt() {
  std::string salt(SaltSize, '\0');
  if (RAND_bytes(Bytes(salt), SaltSize) != 1) throw std::runtime_error("no random numbers");
  return salt;
}

// Two digits per byte, with leading zeros, make 32 characters of a salt. FindKeptKey relies on
// this fixed length.
std::string ToHex(const std::string& bytes) {
  return fmt::format("{:02x}", fmt::join(Bytes(bytes), Bytes(bytes) + bytes.size(), ""));
}

// Returns the key in the form that sqlite3_key accepts. May be called on any thread.
std::string MakeFileKey(const std::string& passPhrase, const std::string& salt) {
  std::string key(FileKeySize, '\0');
  if (PKCS5_PBKDF2_HMAC(passPhrase.data(), static_cast<int>(passPhrase.size()), Bytes(salt),
                        SaltSize, Rounds, EVP_sha1(), FileKeySize, Bytes(key)) != 1) {
    throw std::runtime_error("the database's key could not be made");
  }
  // The literal has 64 digits of key and 32 of salt, 99 characters with x and the quotes.
  // Including the salt makes a new file use the one the key was derived with.
  return fmt::format("x'{}{}'", ToHex(key), ToHex(salt));
}

// Returns the stored key if it belongs to this pass phrase and file. If there is no file yet, any
// key of the pass phrase will do, because the file's salt is not chosen yet.
std::optional<std::string> FindKeptKey(const std::filesystem::path& file,
                                       const std::string& passPhrase) {
  const auto kept = engine::DecryptSecret(engine::Preferences::GetString(KeptFileKey));
  // The entry is pass phrase, salt in hex, then key. With a pass phrase of 12 characters, the key
  // begins at 12 + 32 = 44.
  const std::size_t beginning = passPhrase.size() + 2 * SaltSize;
  if (!kept || kept->size() <= beginning || !kept->starts_with(passPhrase)) return std::nullopt;
  const auto salt = ReadSalt(file);
  if (salt && kept->substr(passPhrase.size(), 2 * SaltSize) != ToHex(*salt)) return std::nullopt;
  return kept->substr(beginning);
}

void KeepKey(const std::string& passPhrase, const std::string& salt, const std::string& key) {
  engine::Preferences::SetString(KeptFileKey,
                                 engine::EncryptSecret(passPhrase + ToHex(salt) + key));
}

}  // namespace

std::string GetFileKey(const std::filesystem::path& file, const std::string& passPhrase) {
  if (const auto kept = FindKeptKey(file, passPhrase)) return *kept;
  const std::string salt = ReadSalt(file).value_or(MakeSalt());
  const std::string key = MakeFileKey(passPhrase, salt);
  KeepKey(passPhrase, salt, key);
  return key;
}

// Accepting digits only keeps path separators out of the file name. Other ids give an empty path,
// which PrepareFileKey takes as nothing to do.
std::filesystem::path GetDatabaseFile(const std::string& userId) {
  const bool isNumber =
      !userId.empty() && userId.find_first_not_of("0123456789") == std::string::npos;
  return isNumber ? engine::Device::GetDataFolder() / ("mp4" + userId) : std::filesystem::path();
}

// The id is taken by value so that the coroutine owns it across the suspension.
engine::Task<> PrepareFileKey(std::string userId) {
  const std::filesystem::path file = GetDatabaseFile(userId);
  const std::string passPhrase = file.empty() ? "" : GetPassPhrase(userId);
  if (file.empty() || FindKeptKey(file, passPhrase)) co_return;
  const std::string salt = ReadSalt(file).value_or(MakeSalt());
  engine::Task<std::string> making =
      engine::OnWorker([passPhrase, salt] { return MakeFileKey(passPhrase, salt); });
  const std::string key = co_await making;
  KeepKey(passPhrase, salt, key);
}

std::string GetPassPhrase(const std::string& userId) {
  const DatabaseKey key = GetKey();
  // Triple DES with three equal keys is plain DES. The pass phrases of existing databases were made
  // with it.
  const std::string tripleKey = key.desKey + key.desKey + key.desKey;
  // The line break is part of the encrypted text, so dropping it would change every pass phrase.
  const std::string plain = userId + '\n';
  // Padding adds one to eight bytes. A seven-digit id gives 8 bytes of text and 16 of cipher,
  // which just fills the buffer; a five-digit id gives 6 and 8, and the rest is cut off below.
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
