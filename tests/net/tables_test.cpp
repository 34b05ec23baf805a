/*
 * Checks CSV parsing into described structs, tables that look rows up by key, and the binder that
 * creates or shares objects. Most CSV checks go through Read, which turns the parsed rows back
 * into JSON, so one string comparison also reveals fields that were set by mistake. Within a test,
 * later checks depend on the binds, unbinds and table updates before them, so their order matters.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "net/tables/broadcast_model.h"
#include "net/tables/csv_cells.h"
#include "support/engine_test.h"

namespace racer::net {
namespace {

// Rain and Snow are separate bits, so the cell "Rain,snow" gives 2 | 4 = 6, which has no name and
// is written as a number.
enum class Weather { Sun, Rain = 2, Snow = 4 };
BOOST_DESCRIBE_ENUM(Weather, Sun, Rain, Snow)

struct Lap {
  // The defaults differ from what an empty cell yields. An id of 7 means that nothing was written,
  // while 0 means that an empty cell was read.
  std::int32_t id = 7;
  std::string name = "none";
  float pace = 1;
  bool isOpen = true;
  Weather weather = Weather::Rain;
  std::vector<std::int32_t> turns;
  std::vector<std::string> words;
  engine::Vector3 start{1, 2, 3};

  std::int32_t Key() const { return id; }
};
BOOST_DESCRIBE_STRUCT(Lap, (), (id, name, pace, isOpen, weather, turns, words, start))

std::string Read(const std::string& text) {
  std::string rows;
  for (const Lap& lap : CsvHelper::ReadContent<Lap>(text)) {
    rows += engine::WriteJson(lap, engine::JsonEnums::Names) + '\n';
  }
  return rows;
}

// Reads a row with a single column. Returns its value as JSON, without the closing bracket.
std::string Row(const std::string& title, const std::string& cells) {
  const std::string rows = Read(title + "\n" + cells);
  // Skips the quoted title and the colon, title.size() + 3 characters in all, which makes 5 for
  // id.
  const std::size_t begin = rows.find('"' + title + '"') + title.size() + 3;
  // Lists end at their bracket because they contain commas. Other values end at the first comma or
  // brace, so a string or vector with a comma comes back cut off.
  return rows.substr(
      begin, rows.find_first_of(title == "turns" || title == "words" ? "]" : ",}", begin) - begin);
}

TEST(CsvTest, ReadsEachKindOfCell) {
  struct Case {
    std::string title, cell, value;
  };
  // An empty cell is a value: it gives 0, an empty string or a list with one 0. Blanks around a
  // value are dropped even inside quotes. A backslash keeps the next character as it is, so \,
  // does not split a list. The cell for start is not used, and x stays 1.
  for (const Case& c : std::initializer_list<Case>{
           {"id", " +12 ", "12"},
           {"id", ",", "0"},
           {"name", R"(" a ""b"" ")", R"("a \"b\"")"},
           {"name", R"("a,b")", R"("a)"},
           {"name", R"(a\\b\c)", R"("a\\bc")"},
           {"name", R"("")", R"("")"},
           {"pace", R"("1,250.5")", "1250.5"},
           {"pace", "1e-2", "0.01"},
           {"isOpen", "FALSE", "false"},
           {"weather", "snow", R"("Snow")"},
           {"weather", "2", R"("Rain")"},
           {"weather", R"("Rain,snow")", R"("6")"},
           {"turns", R"("3, 4,5")", "[3,4,5"},
           {"turns", R"("")", "[0"},
           {"words", R"("a\,b,c")", R"(["a,b","c")"},
           {"start", "5", R"({"x":1)"},
       }) {
    EXPECT_EQ(Row(c.title, c.cell), c.value) << c.title << ": " << c.cell;
  }
}

TEST(CsvTest, HandlesCommentsAndAllLineEndings) {
  const std::string rows = Read("id,name\n1,a\n2,b");
  // A row whose first cell begins with #, quoted or not, is skipped before and after the titles,
  // but only those before them are kept as notes. The third cell of 1,a,more has no title and is
  // dropped.
  EXPECT_EQ(Read("#x,\"y,z\"\r\n\"#\"\r\rid,name\r\n1,a,more\n\n#2,b\r2,b\n"), rows);
  EXPECT_EQ(CsvHelper::LastFileTitleNote(),
            (std::vector<std::vector<std::string>>{{"#x", "y,z"}, {"#"}}));
  EXPECT_EQ(Read("\xEF\xBB\xBFid,name\n1,a\n2,b"), rows);
  EXPECT_EQ(Read("id, pace,name\n1,no number,a\n2,,b"), rows);  // " pace" is not a member
}

TEST(CsvTest, RejectsMalformedText) {
  for (const char* text :
       {"", "# notes", "\"", "id,name\n1", "id,name\n1,\"a,b", "name\na\\", "name\n\"a\"b\""}) {
    EXPECT_THROW(Read(text), std::out_of_range) << text;
  }
  for (const char* text : {"id\n1x", "id\n3000000000", "isOpen\n1", "weather\nFog"}) {
    EXPECT_THROW(Read(text), std::invalid_argument) << text;
  }
  std::string logged;
  const auto earlier =
      engine::SetLogListener([&](engine::LogLevel, std::string_view text) { logged = text; });
  // A bad item in a list is logged and becomes 0, while bad text in a plain int cell throws, as
  // above.
  EXPECT_EQ(Row("turns", R"("1,x ,3")"), "[1,0,3");
  EXPECT_EQ(logged, "int\nx\n\"x\" is not a valid int");
  engine::SetLogListener(earlier);
}

struct Ticket {
  static constexpr CsvColumn WriteValue[] = {{"Price (gems)", "price"}};
  static constexpr std::string_view NonWriteValue[] = {"owner"};

  CsvCharacter seat;
  CsvDecimal price = 9;
  std::string owner = "nobody";
  std::vector<CsvCharacter> neighbours;
};
BOOST_DESCRIBE_STRUCT(Ticket, (), (seat, price, owner, neighbours))

TEST(CsvTest, RecordsDefineColumnsAndCellTypes) {
  const std::string title = "seat,Price (gems),owner,neighbours\n";
  const std::filesystem::path file = testing::TempDir() + "tickets.csv";
  // The byte B5 alone is not valid UTF-8, so this row is read correctly only if ReadFile honours
  // the encoding.
  engine::WriteFile(file, title + "\xB5,\"1,234.0000000000000000000001\",Pip,\"a,b\"\n,,,");
  const std::vector<Ticket> tickets = CsvHelper::ReadFile<Ticket>(file, "ISO-8859-1");
  ASSERT_EQ(tickets.size(), 2u);
  EXPECT_EQ(tickets[0].seat.unit, u'µ');
  EXPECT_EQ(tickets[0].price - 1234, CsvDecimal("0.0000000000000000000001"));
  EXPECT_EQ(tickets[0].owner, "nobody");
  EXPECT_EQ(tickets[0].neighbours, (std::vector<CsvCharacter>{{u'a'}, {u'b'}}));
  EXPECT_EQ(tickets[1].price, 0);
  // The fox takes two UTF-16 units and one CsvCharacter holds one. Unlike the float pace, a
  // CsvDecimal accepts no exponent.
  for (const char* cells : {"ab,1,,", "🦊,1,,", "a,1.2.3,,", "a,1e5,,", "a,.,,"}) {
    EXPECT_THROW(CsvHelper::ReadContent<Ticket>(title + cells), std::invalid_argument) << cells;
  }
  EXPECT_THROW(CsvHelper::ReadFile<Ticket>(file.string() + "x"), std::runtime_error);
}

TEST(CsvTest, SurvivesRandomDamage) {
  const std::string whole = "#n,\"o\"\nid,name,pace,weather\n1,\"a,\"\"b\",2.5,Sun\n2,\\\\c,,2\n";
  std::minstd_rand random(1);
  int readable = 0;
  for (int i = 0; i < 10'000; ++i) {
    std::string text = whole;
    for (int changes = 0; changes < 3; ++changes) {
      text[random() % text.size()] = "\"\\,\n#x0\xFF"[random() % 8];
    }
    try {
      // The text has 55 characters, so a length of 55 or more leaves it uncut, and roughly a
      // quarter of the rounds shorten it. An exception not derived from std::logic_error would
      // fail the test.
      readable += !CsvHelper::ReadContent<Lap>(text.substr(0, random() % 200)).empty();
    } catch (const std::logic_error&) {
      // Rejected, as expected.
    }
  }
  EXPECT_GT(readable, 100);
}

TEST(TableTest, FindsRowsByTheirKey) {
  EXPECT_EQ(Table<Lap>::Ins(), nullptr);
  Binder::Bind<Table<Lap>>().ToSingle();
  Table<Lap>& table = *Table<Lap>::Ins();
  EXPECT_TRUE(table.GetAllModel().empty());
  // Key 1 has three rows, keys 2 and 3 have one each. GetModel finds only keys with a single row,
  // GetModelList only repeated ones, and GetAllModel both. Without a key it puts the single rows
  // first, hence bdace.
  table.UpdateTable("id,name\n1,a\n2,b\n1,c\n3,d\n1,e");
  const auto names = [](const Table<Lap>::Rows& rows) {
    std::string joined;
    for (const auto& row : rows) joined += row->name;
    return joined;
  };
  EXPECT_EQ(table.GetModel(1), nullptr);
  EXPECT_EQ(table.GetModel(3)->name, "d");
  EXPECT_EQ(names(*table.GetModelList(1)), "ace");
  EXPECT_EQ(table.GetModelList(2), nullptr);
  EXPECT_EQ(names(table.GetAllModel(2)), "b");
  EXPECT_EQ(names(table.GetAllModel()), "bdace");
  EXPECT_EQ(names(table.GetAllModel([](const Lap& lap) { return lap.name > "b"; })), "dce");

  table.GetModelList(1)->pop_back();
  EXPECT_EQ(names(table.GetAllModel(1)), "ac");

  const auto row = table.GetModel(2);
  EXPECT_THROW(table.UpdateTable("id\nx"), std::invalid_argument);
  EXPECT_EQ(table.GetModel(2), row);
  table.UpdateTable("id,name\n1,z");
  EXPECT_EQ(names(table.GetAllModel()), "z");
  // An update replaces row objects instead of changing them, so a pointer taken earlier keeps the
  // old values.
  EXPECT_EQ(row->name, "b");
  EXPECT_EQ(Table<Lap>::Ins().get(), &table);
}

class AnnouncerTableTest : public test::EngineTest {};

TEST_F(AnnouncerTableTest, IsLoadedFromAssets) {
  EXPECT_EQ(Table<BroadcastModel>::Ins()->GetModel(2)->key, "announcer_2");
  EXPECT_EQ(Table<BroadcastModel>("tables", "BroadcastModel").GetModel(2)->key, "announcer_2");
  EXPECT_TRUE(Table<BroadcastModel>("", "BroadcastModel").GetData().empty());
}

struct Shoe {
  virtual ~Shoe() = default;
  virtual std::string GetName() const { return "plain"; }
};
// The binder matches its arguments against this list. A default argument is not part of a
// signature, so the form without size needs its own entry.
struct Spike : Shoe {
  using Constructors = boost::mp11::mp_list<void(std::string), void(std::string, int)>;
  explicit Spike(std::string maker, int size = 40) : name(fmt::format("{} {}", maker, size)) {}
  std::string GetName() const override { return name; }
  std::string name;
};
struct Runner {
  static auto Inject() {
    return std::tuple(InjectField(&Runner::left), InjectField(&Runner::right, "right"));
  }
  // This starts with an object so that the test can see injection overwrite it with null when no
  // binding has the name "right".
  std::shared_ptr<Shoe> left, right = std::make_shared<Shoe>();
};
struct Mirror {
  Mirror() : other(Binder::GetInstance<Mirror>()) {}
  std::shared_ptr<Mirror> other;
};

std::string GetError(const std::function<void()>& action) {
  try {
    action();
    return "none";
  } catch (const std::exception& error) {
    return error.what();
  }
}

TEST(BinderTest, CreatesBoundTypes) {
  EXPECT_EQ(Binder::GetInstance<Shoe>(), nullptr);
  // "plain" gives a new Shoe per request, "spike" one shared Spike. The first request with fitting
  // arguments creates it, and later ones need no arguments.
  Binder::Bind<Shoe>().ToName("plain").To<Spike>().ToSingle("spike");
  EXPECT_NE(Binder::GetInstance<Shoe>("plain"), Binder::GetInstance<Shoe>("plain"));
  EXPECT_EQ(GetError([] { Binder::GetInstance<Shoe>("spike"); }),
            "没有找到与参数匹配的构造函数 Type：Spike");
  EXPECT_EQ(GetError([] { Binder::GetInstance<Shoe>("spike", 4.5); }),
            "没有找到与参数匹配的构造函数 Type：Spike");
  const auto spike = Binder::GetInstance<Shoe>("spike", std::string("Swift"), 42);
  EXPECT_EQ(spike->GetName(), "Swift 42");
  EXPECT_EQ(Binder::GetInstance<Shoe>("spike"), spike);
  EXPECT_THROW(Binder::Bind<Shoe>().ToSingle("spike"), std::invalid_argument);

  Binder::Bind<Shoe>().To(spike);
  Runner runner;
  Binder::InjectObj(runner);
  EXPECT_EQ(runner.left, spike);
  EXPECT_EQ(runner.right, nullptr);

  Binder::UnBind<Shoe>("spike");
  EXPECT_EQ(Binder::GetInstance<Shoe>("spike"), nullptr);
  Binder::UnBind<Shoe>();
  EXPECT_EQ(Binder::GetInstance<Shoe>("plain"), nullptr);
  EXPECT_EQ(Binder::GetBind<Shoe>(), nullptr);
  Binder::Bind<Shoe>().ToName(Weather::Rain);
  EXPECT_NE(Binder::GetInstance<Shoe>("Rain"), nullptr);
  EXPECT_EQ(Binder::GetInstance<Shoe>(Weather::Sun), nullptr);
  Binder::GetBind<Shoe>()->UnBindAll();
  EXPECT_EQ(Binder::GetInstance<Shoe>(Weather::Rain), nullptr);
  Binder::Bind<Shoe>().ToSingleForAll().ToName("all");
  EXPECT_EQ(Binder::GetInstance<Shoe>("all"), Binder::GetInstance<Shoe>("all"));
}

TEST(BinderTest, StopsCircularInjection) {
  Binder::Bind<Mirror>().ToSingle();
  // The second round shows that a failed request does not change the outcome of the next one.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(GetError([] { Binder::GetInstance<Mirror>(); }),
              "注入递归异常，递归出现循环。超出递归最大次数：100");
  }
}

}  // namespace
}  // namespace racer::net
