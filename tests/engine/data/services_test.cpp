/*
 * Tests helpers that don't depend on each other: encodings, ZIP archives, pictures, the word
 * filter, secrets and files. No engine is running, and the tests work with real files in the data
 * folder. Archives and JPEGs are built here with libzip and TurboJPEG, and many inputs are then
 * cut or changed to check that damage leads to an empty result or an exception and not to wrong
 * data.
 */
#include <gtest/gtest.h>
#include <turbojpeg.h>
#include <zip.h>

#include "engine/data/bad_words.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/data/images.h"
#include "engine/data/secrets.h"
#include "engine/data/zip.h"
#include "engine/host/device.h"

namespace racer::engine {
namespace {

TEST(Encoding, Base64AndMd5) {
  std::string all;
  for (int i = 0; i < 256; ++i) all += static_cast<char>(i);
  // The small sizes cover each length of padding, and 256 covers each byte value. Size 0 must give
  // an empty text, which differs from the nullopt for bad input.
  for (std::size_t size : {0, 1, 2, 3, 4, 255, 256}) {
    EXPECT_EQ(DecodeBase64(EncodeBase64(all.substr(0, size))), all.substr(0, size));
  }
  EXPECT_EQ(EncodeBase64("any"), "YW55");
  EXPECT_EQ(DecodeBase64(" YW\r\n55 "), "any");
  // These have a wrong length, padding in the wrong place, a foreign character, nothing but
  // padding, or more text after the padding.
  for (const char* bad : {"YW5", "Y===", "YW=5", "YW5!", "====", "YQ==YQ=="}) {
    EXPECT_EQ(DecodeBase64(bad), std::nullopt) << bad;
  }
  EXPECT_EQ(GetMd5("any"), "100b8cad7cf2a56f6df78f171f97a1ec");
}

std::string Pack(const std::map<std::string, std::string>& files) {
  const std::string path = Device::GetDataFolder() / "packed.zip";
  zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  for (const auto& [name, content] : files) {
    // The last argument 0 leaves the buffer with the caller. libzip reads it as late as in
    // zip_close, so the contents must live until then, as the map does.
    zip_source_t* source = zip_source_buffer(archive, content.data(), content.size(), 0);
    zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8);
  }
  zip_close(archive);
  return *ReadFile(path);
}

TEST(Zip, UnpacksOneFileWithinTheLimit) {
  const std::string archive = Pack({{"tw.csv", "a,b"}, {"big", std::string(300'000, 'x')}});
  EXPECT_EQ(ReadZipFile(archive, "tw.csv"), "a,b");
  // A missing name gives nullopt, while an archive that can't be read or a file above the limit
  // throws.
  EXPECT_EQ(ReadZipFile(archive, "zh.csv"), std::nullopt);
  EXPECT_EQ(ReadZipFile(archive, "big", 300'000)->size(), 300'000u);
  // The limit counts unpacked bytes and includes its own value: 300,000 bytes pass with a limit of
  // 300,000 and throw with 299,999. The packed size would say little, since equal letters shrink
  // to almost nothing.
  EXPECT_THROW(std::ignore = ReadZipFile(archive, "big", 299'999), std::runtime_error);
  EXPECT_THROW(std::ignore = ReadZipFile("", "a"), std::runtime_error);
  EXPECT_THROW(std::ignore = ReadZipFile("no archive", "a"), std::runtime_error);
  // A ZIP archive has its directory at the end, so the first half alone is unusable.
  EXPECT_THROW(std::ignore = ReadZipFile(archive.substr(0, archive.size() / 2), "big"),
               std::runtime_error);
}

TEST(Images, ReadsPngsThatItHasSaved) {
  Picture picture{2, 3, {}};
  // 2 x 3 pixels have 24 bytes. Each fourth one is an opaque alpha, and the others are all
  // different (0 to 220), so that swapped rows or channels would be noticed.
  for (int i = 0; i < 24; ++i)
    picture.pixels.push_back(static_cast<std::uint8_t>(i % 4 == 3 ? 255 : i * 10));
  const auto file = Device::GetDataFolder() / "picture.png";
  SavePng(picture, file);
  const auto read = ReadPicture(*ReadFile(file));
  ASSERT_TRUE(read);
  EXPECT_EQ(read->width, 2);
  EXPECT_EQ(read->pixels, picture.pixels);
  EXPECT_FALSE(ReadPicture("no picture"));
  // The PNG itself is valid, but a width of 4097 is more than the reader accepts.
  SavePng({4097, 1, std::vector<std::uint8_t>(4097 * 4)}, file);
  EXPECT_FALSE(ReadPicture(*ReadFile(file)));
}

// Returns a gray image that is dark in the upper half and light in the lower one.
std::string MakeJpeg() {
  const std::vector<unsigned char> grey = [] {
    std::vector<unsigned char> rows(16 * 16, 40);
    // 128 bytes are 8 rows of 16 pixels, half of the image.
    std::fill(rows.begin() + 128, rows.end(), 200);
    return rows;
  }();
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  tjhandle encoder = tjInitCompress();
  tjCompress2(encoder, grey.data(), 16, 0, 16, TJPF_GRAY, &bytes, &size, TJSAMP_GRAY, 90, 0);
  // The bytes are copied before tjFree releases the buffer that TurboJPEG has allocated.
  std::string jpeg(reinterpret_cast<char*>(bytes), size);
  tjFree(bytes);
  tjDestroy(encoder);
  return jpeg;
}

TEST(Images, ReadsJpegsAndRejectsMaliciousOnes) {
  const std::string jpeg = MakeJpeg();
  const auto read = ReadPicture(jpeg);
  ASSERT_TRUE(read);
  // Rows count from the bottom, so y = 12 lies in the dark upper half and y = 3 in the light one.
  // JPEG is lossy, hence the tolerance of 3.
  EXPECT_NEAR(read->At(3, 12)[0], 40, 3);
  EXPECT_NEAR(read->At(3, 3)[2], 200, 3);
  EXPECT_EQ(read->At(3, 3)[3], 255);

  // A Huffman table that claims more codes than there are symbols.
  const std::size_t table = jpeg.find("\xFF\xC4");
  // The segment's length is correct, so that only the counts are wrong: 0x1003 = 4099 = 2 bytes
  // for the length, 1 for the table's number, 16 counts and 16 * 255 = 4080 symbols. A table can
  // have 256 at most.
  std::string malicious = jpeg.substr(0, table) + "\xFF\xC4" + '\x10' + '\x03' + '\0';
  malicious += std::string(16, '\xFF') + std::string(16 * 255, 'x') + jpeg.substr(table);
  EXPECT_FALSE(ReadPicture(malicious));
  // The result doesn't matter here, as a cut image may still be partly readable. No length may
  // cause a crash or an exception.
  for (std::size_t size = 0; size < jpeg.size(); ++size)
    std::ignore = ReadPicture(jpeg.substr(0, size));
}

TEST(BadWords, AreFoundInAllLanguagesAsWholeWords) {
  // Words must be found despite capitals, underscores, full-width letters, separate accents and
  // invisible characters, and also within Chinese, Japanese or Korean text without spaces.
  for (const char* bad :
       {"shit", "You SHIT!", "x_fuck_y", "СУКА", "OROSPU", "你他妈的说", "Scheiße", "SCHEISSE",
        "connard", "cazzo", "야씨발놈아", "真他妈的快", "このクソ野郎", "encule\u0301", "ｓｈｉｔ",
        "sh\u00ADit", "SİK\u200BTİR"}) {
    EXPECT_TRUE(HasBadWord(bad)) << bad;
  }
  // Harmless words may contain a bad one, and invalid UTF-8 must not confuse the search.
  for (const char* good :
       {"", "Pip", "Class of Essex", "Assassin", "grass", "Damnation", "con mucho gusto", "stupid",
        "Scunthorpe", "Regina", "pesce", "Me at the bite", "kum", "el gato negro", "\xFF\xFE"}) {
    EXPECT_FALSE(HasBadWord(good)) << good;
  }
  for (const char* good : {"你好", "奶奶的牛奶", "妈妈的手机", "体操比赛", "早くそこへ",
                           "グローバル", "번호로 가보지 마"}) {
    EXPECT_FALSE(HasBadWord(good)) << good;
  }
  // Names are often written without spaces, so HasBadWordInName also looks inside words, where
  // HasBadWord does not.
  for (const char* bad : {"ILoveShit", "xfuckx", "Supermotherfucker", "Yamashitshita"}) {
    EXPECT_TRUE(HasBadWordInName(bad)) << bad;
    EXPECT_FALSE(HasBadWord(bad)) << bad << " is allowed in a sentence";
  }
  for (const char* good :
       {"Peacock", "Grape", "Grasshopper", "Titan", "Spike", "Essex", "Cassie", "Yamashita",
        "Kinoshita", "Smoky", "SwiftRaccoons", "Tycoons", "Cummings"}) {
    EXPECT_FALSE(HasBadWordInName(good)) << good;
  }
}

TEST(Secrets, WorkWithoutReadableKeyFile) {
  Device::SetDataFolder(Device::GetDataFolder() / "damaged");
  // A folder with contents takes the place of the key file, so no key can be read from there.
  // Secrets must still work during this run.
  std::filesystem::create_directories(Device::GetDataFolder() / "secrets.key" / "folder");
  EXPECT_EQ(DecryptSecret(EncryptSecret("token")), "token");
}

TEST(Secrets, OnlyTheSameKeyRevealsThem) {
  Device::SetDataFolder(Device::GetDataFolder() / "own");
  const std::string stored = EncryptSecret("token");
  EXPECT_EQ(stored.find("token"), std::string::npos);
  // Encrypting the same text twice gives different results, so stored secrets can't be compared to
  // find out whether they are equal.
  EXPECT_NE(stored, EncryptSecret("token"));
  EXPECT_EQ(DecryptSecret(stored), "token");
  EXPECT_EQ(DecryptSecret(EncryptSecret("")), "");
  // A text that doesn't have the form of an encrypted secret is returned as it is; nullopt means
  // an encrypted one that can't be revealed.
  EXPECT_EQ(DecryptSecret("kept in the clear by an older version"),
            "kept in the clear by an older version");
  std::string changed = stored;
  // A single changed bit must be detected and not lead to a different secret.
  changed[changed.size() - 5] ^= 1;
  EXPECT_EQ(DecryptSecret(changed), std::nullopt);
  EXPECT_EQ(DecryptSecret(stored.substr(0, 20)), std::nullopt);
  const auto key = Device::GetDataFolder() / "secrets.key";
  EXPECT_EQ(std::filesystem::status(key).permissions(), std::filesystem::perms(0600));
  // Another data folder has another key, so the secret from the first one stays closed.
  Device::SetDataFolder(Device::GetDataFolder() / "other");
  EXPECT_EQ(DecryptSecret(stored), std::nullopt);
}

TEST(Files, AreReplacedAtomically) {
  const auto path = Device::GetDataFolder() / "new/folder/file";
  EXPECT_EQ(ReadFile(path), std::nullopt);
  EXPECT_TRUE(WriteFile(path, "one"));
  // The length is needed because the text contains a zero byte, at which a plain literal would
  // end.
  EXPECT_TRUE(WriteFile(path, std::string("t\0o", 3)));
  EXPECT_EQ(ReadFile(path), std::string("t\0o", 3));
  // A file above the limit is refused as a whole, not cut.
  EXPECT_EQ(ReadFile(path, 2), std::nullopt);
  EXPECT_EQ(ReadFile(path.parent_path()), std::nullopt);
  // The folder holds just the file, so no temporary file was left behind by the two writes.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(path.parent_path()), {}), 1);

  // The folder still contains a file, but must give way. Afterwards its path is a file, so nothing
  // can be created below it and the next write fails.
  EXPECT_TRUE(WriteFile(path.parent_path(), "a folder is in the way"));
  EXPECT_EQ(ReadFile(path.parent_path()), "a folder is in the way");
  EXPECT_FALSE(WriteFile(path, "a file is in the way"));
  // The result is ignored because an earlier test may already have taken the report.
  TakeSaveFailure();  // reported once per run of the program
  EXPECT_FALSE(TakeSaveFailure()) << "must be reported only once";
  EXPECT_EQ(
      std::distance(std::filesystem::directory_iterator(path.parent_path().parent_path()), {}), 2);
}

TEST(Files, OldUnfinishedFilesAreRemoved) {
  const auto folder = Device::GetDataFolder() / "new";
  for (const char* name : {"kept", "old.a1b2c3.unfinished", "young.a1b2c3.unfinished"}) {
    ASSERT_TRUE(WriteFile(folder / name, "x"));
  }
  // Age decides: a young unfinished file may belong to a write that is still going on. So "kept"
  // and the young one remain, which makes 2.
  last_write_time(folder / "old.a1b2c3.unfinished",
                  std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
  RemoveUnfinishedFiles(Device::GetDataFolder());
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 2);
  EXPECT_FALSE(exists(folder / "old.a1b2c3.unfinished"));
}

}  // namespace
}  // namespace racer::engine
