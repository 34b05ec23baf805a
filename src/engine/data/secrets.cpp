/*
 * Seals short secrets with AES-256-GCM and turns them into text: a mark, then the Base64 form of
 * nonce, seal and ciphertext. Encryption and decryption both begin with StartCipher, which takes
 * the key from GetKey. GetKey keeps the key in memory and calls FindKey on first use or when the
 * data folder changes. FindKey tries the key file, then the secret service, and finally writes a
 * new key file.
 */
#include "engine/data/secrets.h"

#include <libsecret/secret.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <future>

#include "engine/base/log.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/host/device.h"

namespace racer::engine {
namespace {

constexpr std::string_view Mark = "sealed:";
// These sizes fix the layout of the decoded bytes: nonce at 0 to 11, seal at 12 to 27, ciphertext
// from 28. Changing one makes stored secrets unreadable.
constexpr std::size_t KeySize = 32, NonceSize = 12, SealSize = 16;
// Leaves the user time to enter a password if the secret service is locked.
constexpr std::chrono::seconds ServiceTimeout{20};

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

std::string MakeRandom(std::size_t size) {
  std::string bytes(size, '\0');
  if (RAND_bytes(Bytes(bytes), static_cast<int>(size)) != 1) {
    throw std::runtime_error("no random numbers for a key");
  }
  return bytes;
}

std::string ReadKey(std::string_view text) {
  // Bad Base64 and a key of the wrong length both become empty, so that callers need only one
  // test.
  const std::string key = DecodeBase64(text).value_or(std::string());
  return key.size() == KeySize ? key : std::string();
}

const SecretSchema schema = {
    "racer.client.key", SECRET_SCHEMA_NONE, {{"use", SECRET_SCHEMA_ATTRIBUTE_STRING}}};

// The key in the secret service, created there on first use. Empty if there is no service.
std::string AskService(GCancellable* cancellation) {
  GError* error = nullptr;
  gchar* kept =
      secret_password_lookup_sync(&schema, cancellation, &error, "use", "storage", nullptr);
  std::string key = ReadKey(kept ? kept : "");
  secret_password_free(kept);
  // A failed lookup does not prove that there is no key, so a new one is stored only if there was
  // no error.
  if (!error && key.empty()) {
    key = MakeRandom(KeySize);
    const std::string label = Device::GetPackageIdentifier();
    secret_password_store_sync(&schema, SECRET_COLLECTION_DEFAULT, label.c_str(),
                               EncodeBase64(key).c_str(), cancellation, &error, "use", "storage",
                               nullptr);
  }
  // A key that could not be stored is dropped, because the next start would not find it. FindKey
  // then falls back to a file.
  if (!error) return key;
  g_error_free(error);
  return {};
}

std::string AskServiceWithTimeout() {
  const std::unique_ptr<GCancellable, void (*)(void*)> cancellation(g_cancellable_new(),
                                                                    g_object_unref);
  std::future<std::string> answer = std::async(std::launch::async, AskService, cancellation.get());
  if (answer.wait_for(ServiceTimeout) != std::future_status::ready) {
    g_cancellable_cancel(cancellation.get());
  }
  // Waits for the thread even after cancelling, so the cancellable outlives its use there.
  return answer.get();
}

// Prefers an existing key file to the secret service. Otherwise, the secrets that were encrypted
// with its key would be lost.
std::string FindKey(const std::filesystem::path& file) {
  if (const auto text = ReadFile(file)) {
    if (const std::string key = ReadKey(*text); !key.empty()) return key;
    LogWarning("The key file is damaged: stored logins are lost");
  } else if (const std::string key = AskServiceWithTimeout(); !key.empty()) {
    return key;
  }
  const std::string key = MakeRandom(KeySize);
  if (!WritePrivateFile(file, EncodeBase64(key))) {
    LogWarning("The key file cannot be written: logins last until the program ends");
  }
  return key;
}

const std::string& GetKey() {
  static std::filesystem::path file;
  static std::string key;
  const std::filesystem::path wanted = Device::GetDataFolder() / "secrets.key";
  if (file != wanted) {
    // The path is assigned after the key, so that the next call searches again if FindKey throws.
    key = FindKey(wanted);
    file = wanted;
  }
  return key;
}

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)>;

Cipher StartCipher(std::string_view nonce, bool isEncrypting) {
  Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  if (!cipher ||
      EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(std::string_view(GetKey())),
                        Bytes(nonce), isEncrypting ? 1 : 0) != 1) {
    throw std::runtime_error("the cipher for secrets is not available");
  }
  return cipher;
}

// Works in place, because the cipher keeps the length.
bool RunCipher(EVP_CIPHER_CTX* cipher, std::string& text) {
  int size = 0;
  return EVP_CipherUpdate(cipher, Bytes(text), &size, Bytes(std::string_view(text)),
                          static_cast<int>(text.size())) == 1;
}

}  // namespace

std::string EncryptSecret(std::string_view secret) {
  // Repeating a nonce under the same key would break GCM, so each call draws a new one.
  const std::string nonce = MakeRandom(NonceSize);
  const Cipher cipher = StartCipher(nonce, true);
  std::string text(secret), seal(SealSize, '\0'), none(SealSize, '\0');
  int size = 0;
  // The seal can be read only after the final step. That step writes no bytes in GCM, so `none`
  // merely gives it a valid output pointer.
  if (!RunCipher(cipher.get(), text) || EVP_CipherFinal_ex(cipher.get(), Bytes(none), &size) != 1 ||
      EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, SealSize, seal.data()) != 1) {
    throw std::runtime_error("a secret cannot be encrypted");
  }
  // A secret of 5 bytes gives 12 + 16 + 5 = 33 bytes, which is 44 characters of Base64 after the 7
  // of the mark.
  return std::string(Mark) + EncodeBase64(nonce + seal + text);
}

std::optional<std::string> DecryptSecret(std::string_view stored) {
  if (!stored.starts_with(Mark)) return std::string(stored);
  const std::string bytes = DecodeBase64(stored.substr(Mark.size())).value_or(std::string());
  // Also catches failed decoding, which leaves no bytes. Exactly 28 bytes is valid: an empty
  // secret.
  if (bytes.size() < NonceSize + SealSize) return std::nullopt;
  const Cipher cipher = StartCipher(std::string_view(bytes).substr(0, NonceSize), false);
  std::string seal = bytes.substr(NonceSize, SealSize), none(SealSize, '\0');
  std::string text = bytes.substr(NonceSize + SealSize);
  int size = 0;
  // The seal must be set before the final step, which verifies it. Until then the decrypted text
  // is unverified, so it is returned only afterwards.
  if (!RunCipher(cipher.get(), text) ||
      EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, SealSize, seal.data()) != 1 ||
      EVP_CipherFinal_ex(cipher.get(), Bytes(none), &size) != 1) {
    return std::nullopt;
  }
  return text;
}

}  // namespace racer::engine
