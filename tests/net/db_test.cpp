/*
 * Exercises the static DB interface against real encrypted SQLite files, one for each player.
 * DB::New selects the current player's database, and the calls after it work on that one shared
 * choice, so the order of sign-ins matters in each test; DB::New("") leaves no database open and
 * releases the file. Some tests go behind DB's back: they damage the file on disk, limit file
 * sizes or open it with plain sqlite3 calls, then check what DB makes of it. The macro must come
 * before the sqlcipher header, which declares sqlite3_key only if it is defined.
 */
#define SQLITE_HAS_CODEC
#include "net/db/db.h"

#include <sqlcipher/sqlite3.h>
#include <sys/resource.h>

#include <csignal>

#include "engine/data/files.h"
#include "engine/host/device.h"
#include "net/db/db_util.h"
#include "net/db/local_user.h"
#include "net/db/pass_phrase.h"

namespace racer::net {
namespace {

// Equality also compares Laps, although it has no column. A row read back therefore equals the
// original only if the original's Laps were empty.
struct Score {
  static constexpr std::string_view PrimaryKey = "Id";
  static constexpr std::array<std::string_view, 1> Indexed = {"Player"};

  std::int32_t Id = 0;
  std::string Player;
  double Time = 0;
  bool IsBest = false;
  std::uint32_t Seed = 0;
  std::vector<int> Laps;  // not stored

  friend bool operator==(const Score&, const Score&) = default;
  BOOST_DESCRIBE_CLASS(Score, (), (Id, Player, Time, IsBest, Seed, Laps), (), ())
};

namespace earlier {
// Maps to the same table as the other Score, because only the unqualified name counts. It has
// Country, which the other lacks, and lacks Time, IsBest and Seed.
struct Score {
  static constexpr std::string_view PrimaryKey = "Id";
  std::int32_t Id = 0;
  std::string Player, Country;
  BOOST_DESCRIBE_CLASS(Score, (), (Id, Player, Country), (), ())
};
}  // namespace earlier

// Keeps the order of the rows, so comparing the result checks sorting as well as content.
std::vector<int> Ids(const std::vector<Score>& scores) {
  std::vector<int> ids;
  for (const Score& score : scores) ids.push_back(score.Id);
  return ids;
}

// Must match the path that DB itself uses, since tests plant and read files here: player 100 has
// "mp4100" in the data folder.
std::filesystem::path FileOf(const char* userId) {
  return engine::Device::GetDataFolder() / (std::string("mp4") + userId);
}

TEST(DBTest, StoresRowsByTheirKey) {
  DB::New("100");
  // The quotes and the umlaut would suffer if text were pasted into the statement, and the seed is
  // above 2'147'483'647, so it would turn negative in a signed 32-bit column. 61.25 is exact in
  // binary, which allows comparing with ==.
  const Score first{1, "Änne's \"fox\"", 61.25, true, 4'000'000'000};
  DB::InsertItem(first);
  EXPECT_EQ(DB::Get<Score>(1), first);
  EXPECT_THROW(DB::InsertItem(first), DbError);
  DB::InsertOrReplace(Score{1, "Pip", 60});
  EXPECT_EQ(DB::Get<Score>(1)->Player, "Pip");
  DB::UpdateItem(Score{1, "Pip", 59});
  // Updating a missing row neither throws nor inserts it.
  DB::UpdateItem(Score{2, "Momo"});
  EXPECT_EQ(DB::Get<Score>(1)->Time, 59);
  EXPECT_EQ(DB::Get<Score>(2), std::nullopt);

  DB::InsertOrReplaceAll<Score>({{2}, {3}, {4}, {5}});
  DB::DeleteItem(Score{2});
  DB::DeletePrimaryKey<Score>(3);
  // Key 9 has no row and is passed over. Of 1 to 5, the three deletions take 2, 3 and 4.
  DB::DeleteAll<Score>({{4}, {9}});
  EXPECT_EQ(Ids(DB::Query<Score>().ToList()), (std::vector{1, 5}));
  DB::DeleteAll<Score>();
  EXPECT_EQ(DB::Query<Score>().Count(), 0);
}

TEST(DBTest, WatchReevaluatesOnlyAfterWrites) {
  DB::New("121");
  DB::New("120");
  int asked = 0;
  const auto isThere = DB::Watch([&] {
    // Counts how often the condition really runs, which tells a remembered answer from a fresh
    // one.
    ++asked;
    return DB::Get<Score>(1).has_value();
  });
  // The steps build on each other. After "delete one", player 120 still has row 2 but not row 1,
  // so switching back gives false even though player 121 has a row 1 by then.
  const struct {
    const char* change;
    std::function<void()> make;
    bool isThere;
  } changes[] = {{"none", [] {}, false},
                 {"insert", [] { DB::InsertItem(Score{1}); }, true},
                 {"delete all", [] { DB::DeleteAll<Score>(); }, false},
                 {"replace all",
                  [] {
                    DB::ReplaceAll<Score>({Score{2}, Score{1}});
                  },
                  true},
                 {"delete one", [] { DB::DeletePrimaryKey<Score>(1); }, false},
                 {"switch to another player", [] { DB::New("121"); }, false},
                 {"insert for that player", [] { DB::InsertItem(Score{1}); }, true},
                 {"switch back", [] { DB::New("120"); }, false}};
  int count = 0;
  for (const auto& [change, make, expected] : changes) {
    SCOPED_TRACE(change);
    make();
    // Three calls after each step may cost one evaluation: 24 calls, 8 evaluations. The first step
    // changes nothing and pays for the initial answer; a switch of player counts as a change too.
    for (int frame = 0; frame < 3; ++frame) EXPECT_EQ(isThere(), expected);
    EXPECT_EQ(asked, ++count);
  }
}

TEST(DBTest, BatchKeepsSuccessfulWrites) {
  DB::New("100");
  DB::DeleteAll<Score>();
  {
    const DbBatch together;
    DB::InsertAll<Score>({{1}, {2}});
    // The duplicate key 1 undoes this call's row 3 but not the batch around it. Rows 1 and 2 stay,
    // then 2 is deleted and 4 added, which leaves 1 and 4.
    EXPECT_THROW(DB::InsertAll<Score>({{3}, {1}}), DbError);
    DB::DeleteItem(Score{2});
    DB::InsertItem(Score{4});
  }
  DB::New("100");
  EXPECT_EQ(Ids(DB::Query<Score>().ToList()), (std::vector{1, 4}));
  // Stays open to the end of the test, so the sign-in below happens in the middle of the batch.
  // Rows 1, 4 and 5 must all be there.
  const DbBatch together;
  DB::InsertItem(Score{5});
  DB::New("100");
  EXPECT_EQ(DB::Query<Score>().Count(), 3)
      << "must keep the rows if the player signs in again during a batch";
}

struct Meeting {
  static constexpr std::string_view PrimaryKey = "Id";
  std::int32_t Id = 0;
  DbTime Begin;
  DbTicks Length{0};
  friend bool operator==(const Meeting&, const Meeting&) = default;
  BOOST_DESCRIBE_CLASS(Meeting, (), (Id, Begin, Length), (), ())
};

TEST(DBTest, StoresTimesAsTicks) {
  DB::New("100");
  // The 7 extra ticks reveal a detour through double: near 6.4e17 neighbouring doubles are 128
  // apart, so the last digit would be lost.
  const DbTime begin = std::chrono::sys_days(std::chrono::year(2026) / 1 / 1) + DbTicks(7);
  const Meeting meeting{1, begin, std::chrono::minutes(90)};
  DB::ReplaceAll<Meeting>({meeting, {2, begin - std::chrono::hours(1)}});
  EXPECT_EQ(DB::Get<Meeting>(1), meeting);
  // The second meeting fails both conditions: it begins an hour earlier and its length is zero.
  EXPECT_EQ(DB::Query<Meeting>().Where("Begin >= ? and Length > ?", begin, DbTicks(1)).Count(), 1);
  // The numbers as other programs read them.
  EXPECT_EQ(DB::Query<Meeting>().Where("Begin = 639028224000000007").Count(), 1);
  // A tick is 100 nanoseconds: 90 minutes are 5400 seconds, times 10,000,000. Begin counts the
  // same ticks from the start of year 1, which is 739,616 days before 2026.
  EXPECT_EQ(DB::Query<Meeting>().Where("Length = 54000000000").Count(), 1);
}

TEST(DBTest, FiltersAndSortsRows) {
  DB::New("100");
  DB::InsertAll<Score>({{1, "a", 3}, {2, "b", 2}, {3, "a", 1}, {4, "a", 2}, {5, "a' or 1=1 --"}});
  const std::string player = "a";
  const auto ofPlayer = DB::Query<Score>().Where("Player = ?", player);
  EXPECT_EQ(Ids(ofPlayer.ToList()), (std::vector{1, 3, 4}));
  // Each Where must be put in parentheses before they are joined. Otherwise "and" would bind
  // tighter than "or" and let in row 3, whose time is 1. Rows 1, 2 and 4 pass; sorted by time,
  // then by falling id, they are 4, 2, 1, and Take keeps the first two.
  EXPECT_EQ(Ids(DB::Query<Score>()
                    .Where("Player = ? or Id = ?", player, 2)
                    .Where("Time >= ?", 2)
                    .OrderBy("Time, Id desc")
                    .Take(2)
                    .ToList()),
            (std::vector{4, 2}));
  EXPECT_EQ(DB::Query<Score>().OrderBy("Time desc").First()->Id, 1);
  // A query can be run again after ToList; here its condition selects the rows to delete.
  ofPlayer.Delete();
  EXPECT_EQ(Ids(DB::Query<Score>().ToList()), (std::vector{2, 5}));
}

TEST(DBTest, WritesAllOrNothing) {
  DB::New("100");
  DB::ReplaceAll<Score>({{1}, {2}});
  // The repeated key 3 fails only at the third row, when the old rows have already been replaced,
  // so the removal of 1 and 2 has to be undone as well.
  EXPECT_THROW(DB::ReplaceAll<Score>({{3}, {4}, {3}}), DbError);
  EXPECT_THROW(DB::InsertAll<Score>({{3}, {2}}), DbError);
  EXPECT_EQ(Ids(DB::Query<Score>().ToList()), (std::vector{1, 2}));
  // An empty list empties the table but does not drop it.
  DB::ReplaceAll<Score>({});
  EXPECT_TRUE(DB::IsTableExist<Score>());
  EXPECT_EQ(DB::Query<Score>().Count(), 0);
}

TEST(DBTest, ReadsNothingWithoutDatabaseOrTable) {
  const auto countFiles = [] {
    return std::distance(
        std::filesystem::recursive_directory_iterator(engine::Device::GetDataFolder()), {});
  };
  const auto before = countFiles();
  // None of these ids opens a database: one is empty, one contains a path, one a letter. Writes
  // are then dropped without an exception and reads find nothing.
  for (const char* userId : {"", "../100", "10a"}) {
    DB::New(userId);
    DB::InsertOrReplace(Score{1});
    EXPECT_FALSE(DB::EnsureTableExists<Score>()) << userId;
    EXPECT_EQ(DB::Get<Score>(1), std::nullopt);
    EXPECT_EQ(DB::Query<Score>().Count(), 0);
  }
  EXPECT_EQ(countFiles(), before);

  DB::New("100");
  // Writes that have no row to store must not create the table. The check at the end relies on
  // player 100 having no Score table when the test starts.
  DB::InsertAll<Score>({});
  DB::UpdateItem(Score{1});
  DB::DeleteAll<Score>();
  EXPECT_TRUE(DB::Query<Score>().Where("Id > ?", 0).OrderBy("Id").ToList().empty());
  EXPECT_FALSE(DB::IsTableExist<Score>());
}

TEST(DBTest, EncryptsFileOfEachUser) {
  DB::New("100");
  DB::InsertItem(Score{1, "Pip"});
  DB::New("2000000");
  EXPECT_FALSE(DB::IsTableExist<Score>());
  DB::InsertItem(Score{2});
  DB::New("100");
  EXPECT_EQ(Ids(DB::Query<Score>().ToList()), std::vector{1});
  const std::string file = *engine::ReadFile(FileOf("100"));
  EXPECT_EQ(file.find("Pip"), std::string::npos);
  // An unencrypted database begins with the text "SQLite format 3".
  EXPECT_EQ(file.find("SQLite"), std::string::npos);

  using std::filesystem::perms;
  const auto key = std::filesystem::status(engine::Device::GetDataFolder() / "database_key.json");
  // Compares the whole set of permissions, so any right for the group or others fails.
  EXPECT_EQ(key.permissions(), perms::owner_read | perms::owner_write);
}

TEST(DBTest, MovesUnreadableFileAside) {
  ASSERT_TRUE(engine::WriteFile(FileOf("100"), std::string(4096, 'x')));
  // The second case puts a folder with content where the file belongs, which a plain remove could
  // not clear away. Both obstacles must be renamed and a new database created in their place.
  std::filesystem::create_directories(FileOf("200") / "folder");
  for (const char* userId : {"100", "200"}) {
    DB::New(userId);
    DB::InsertItem(Score{1});
    EXPECT_EQ(DB::Query<Score>().Count(), 1);
    EXPECT_TRUE(std::filesystem::is_regular_file(FileOf(userId)));
    EXPECT_TRUE(std::filesystem::exists(FileOf(userId).string() + ".unreadable"));
  }
}

struct Listener : engine::Tracked {
  Listener() { DB::Replaced += engine::Bind<&Listener::OnReplaced>(this); }
  void OnReplaced() { ++count; }
  int count = 0;
};

TEST(DBTest, AnyFlippedBitCreatesNewDatabase) {
  // Page size of the file. 300 names of 50 characters take 15,000 bytes in the table and again in
  // the index on Player, enough for more than five pages.
  constexpr std::size_t Page = 4096;
  std::vector<Score> scores(300);
  for (int i = 0; i < 300; ++i) scores[i] = {i, std::string(50, 'x')};
  DB::New("100");
  DB::InsertAll(scores);
  DB::New("");  // closes the file, which writes its last pages
  const std::string whole = *engine::ReadFile(FileOf("100"));
  ASSERT_GT(whole.size(), 5 * Page);
  for (std::size_t page = 0; page < whole.size() / Page; ++page) {
    std::string damaged = whole;
    // One bit is enough, because SQLCipher keeps an authentication code with each page.
    damaged[page * Page + 1000] ^= 1;
    ASSERT_TRUE(engine::WriteFile(FileOf("100"), damaged));
    const Listener listener;
    DB::New("100");
    // Scanning by Time reads the table's pages and sorting by Player those of the index, so damage
    // in either is met before the insert.
    DB::Query<Score>().Where("Time >= ?", 0).ToList();
    DB::Query<Score>().Where("Player >= ?", "").OrderBy("Player").ToList();
    // The old rows include id 1, so this would throw if any of them had survived as they were.
    DB::InsertItem(Score{1});
    EXPECT_EQ(DB::Query<Score>().Count(), 1) << page;
    // Damage in the first page already shows on opening, so only DB::New raises the event. Damage
    // further on shows in a later read, which replaces the database a second time.
    EXPECT_EQ(listener.count, page == 0 ? 1 : 2) << page;
  }
}

// Simulates a full disk while it exists.
struct FullDisk {
  FullDisk() {
    // Without this, a write beyond the limit would end the process by signal instead of returning
    // an error.
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before);
    // Lowers only the soft limit. The hard limit stays, so the destructor may raise the soft one
    // again.
    const rlimit full{1, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
  rlimit before{};
};

TEST(DBTest, ContinuesInMemoryIfDiskIsFull) {
  DB::New("100");
  DB::InsertItem(Score{1});
  DB::New("");
  // The disk fills up once after the file is opened and once before. Either way the inserts land
  // in an empty database in memory, hence 2 rows and not 3.
  for (const bool isOpenBefore : {true, false}) {
    if (isOpenBefore) DB::New("100");
    const FullDisk disk;
    if (!isOpenBefore) DB::New("100");
    DB::InsertItem(Score{2});
    DB::InsertItem(Score{3});
    EXPECT_EQ(DB::Query<Score>().Count(), 2);
  }
  // The limit is lifted by now, so the file opens again with the row from before; rows 2 and 3 are
  // gone.
  DB::New("100");
  EXPECT_EQ(Ids(DB::Query<Score>().ToList()), std::vector{1});
}

struct Keeper : engine::Tracked {
  void OnReplaced() { isTold = true; }
  bool isTold = false;
};

TEST(DBTest, LostBatchRaisesReplaced) {
  DB::New("100");
  Keeper keeper;
  DB::Replaced += engine::Bind<&Keeper::OnReplaced>(&keeper);
  {
    // The optional lets the batch end while the disk is full. As a plain variable declared before
    // disk, it would be destroyed after it, with the limit already lifted.
    std::optional<DbBatch> together(std::in_place);
    DB::InsertOrReplace(Score{7});
    const FullDisk disk;
    together.reset();
  }
  EXPECT_TRUE(keeper.isTold);
  EXPECT_EQ(DB::Get<Score>(7), std::nullopt);
}

TEST(DBTest, UpgradesTablesOfOlderVersions) {
  DB::New("100");
  DBUtil::CheckUpgrade(1479);
  EXPECT_FALSE(DB::IsTableExist<LocalUserEx>());
  // The second round repeats the upgrade on tables that exist, as a later start of the game does.
  for (int start = 0; start < 2; ++start) {
    DBUtil::CheckUpgrade(1480);
    EXPECT_TRUE(DB::IsTableExist<LocalUserEx>());
    EXPECT_TRUE(DB::IsTableExist<SelfLocalUser>());
    EXPECT_FALSE(DB::IsTableExist<LocalUser>());
  }

  DB::InsertItem(earlier::Score{1, "Pip", "fr"});
  // The table has no Time, IsBest or Seed column yet, so those fields keep their defaults.
  EXPECT_EQ(DB::Get<Score>(1), (Score{1, "Pip"}));
  // Adds the missing columns and keeps the ones Score does not know, so Country is still "fr" at
  // the end.
  DB::AlterTable<Score>();
  DB::InsertItem(Score{2, "Momo", 60});
  EXPECT_EQ(DB::Get<Score>(2)->Time, 60);
  EXPECT_EQ(DB::Get<earlier::Score>(1)->Country, "fr");
}

// The expected values come from another implementation of the cipher.
TEST(DBTest, DerivesTheKnownPassPhrases) {
  EXPECT_EQ(GetPassPhrase("1234567"), "0tn6Qr19kFbe0EH5WlGPqh==");
  EXPECT_EQ(GetPassPhrase("123456789012345"), "ZdMRG/M24/06lxBQQdus4dX/DRsFHkBD");
}

// Programs that open a file with the pass phrase itself, rather than with a derived key, can share
// it with the game.
TEST(DBTest, FilesCanBeOpenedWithThePassPhrase) {
  const std::string passPhrase = GetPassPhrase("101");
  // Uses sqlite3 directly, as another program would. The key must be set before the first
  // statement; a wrong one shows only in the code of sqlite3_exec, because opening does not read
  // the file.
  const auto run = [&](const char* sql) {
    sqlite3* other = nullptr;
    sqlite3_open(FileOf("101").c_str(), &other);
    sqlite3_key(other, passPhrase.data(), static_cast<int>(passPhrase.size()));
    const int code = sqlite3_exec(other, sql, nullptr, nullptr, nullptr);
    sqlite3_close(other);
    return code;
  };
  DB::New("");
  ASSERT_EQ(run("create table Score (Id integer primary key not null, Player text);"
                "insert into Score values (1, 'Pip')"),
            SQLITE_OK);
  // The second round shows that the game can reopen the file after its own first visit, and the
  // update below that the other program still can.
  for (int start = 0; start < 2; ++start) {
    DB::New("101");
    ASSERT_TRUE(DB::Get<Score>(1));
    EXPECT_EQ(DB::Get<Score>(1)->Player, "Pip");
  }
  DB::New("");
  EXPECT_EQ(run("update Score set Player = 'Momo'"), SQLITE_OK);
}

}  // namespace
}  // namespace racer::net
