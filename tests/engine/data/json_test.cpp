/*
 * Writes described structs as JSON and reads them back, with Prize and Road standing for nested,
 * inherited, optional and container members. ReadJson is lenient about spelling and types, but
 * leaves the target alone and logs the problem if a value does not fit. ReadAuthoredJson and
 * ParseAsset are stricter: they also refuse unknown members and name the word and its line.
 */
#include "engine/data/json.h"

#include <gtest/gtest.h>

#include "engine/data/read_asset.h"
#include "support/temporary_asset.h"

namespace racer::engine {
namespace {

// Silver has the value 3 and not its position 1, so that the tests notice if the two are confused.
enum class Grade { None, Silver = 3, Gold };
BOOST_DESCRIBE_ENUM(Grade, None, Silver, Gold)

struct Prize {
  // The defaults differ from zero and from an empty text, so that an untouched member can be told
  // from one that was read.
  int Id = -1;
  std::string Name = "none";
};
BOOST_DESCRIBE_STRUCT(Prize, (), (Id, Name))

struct Road : Prize {
  bool IsOpen = true;
  float Length = 1.5f;
  // The type is a character type in C++, but must be written as a number. 255 is the largest value
  // that fits, and 256 is rejected below.
  std::uint8_t Lanes = 8;
  Grade Best = Grade::None;
  Vector3 Start{0};
  Color Paint;
  std::vector<Prize> Prizes;
  std::set<int> Days;
  std::map<int, std::string> Names;
  std::map<Grade, int> Counts;
  std::shared_ptr<Prize> Extra;
  std::optional<std::string> Note;
};
BOOST_DESCRIBE_STRUCT(Road, (Prize),
                      (IsOpen, Length, Lanes, Best, Start, Paint, Prizes, Days, Names, Counts,
                       Extra, Note))

TEST(Json, RoundTripsInMemberOrder) {
  // The text lists the inherited members first and the others as described, because the result is
  // compared as a whole. An enum is a number as a value (3) but a name as a key ("Gold").
  const std::string text =
      R"({"Id":7,"Name":"\"Höhe\"\n","IsOpen":false,"Length":0.1,"Lanes":255,"Best":3,)"
      R"("Start":{"x":1,"y":-2.5,"z":0},"Paint":"#FF8800FF","Prizes":[{"Id":1,"Name":"a"},)"
      R"({"Id":2,"Name":""}],"Days":[1,5],"Names":{"-1":"x","10":"y"},"Counts":{"Gold":2},)"
      R"("Extra":{"Id":3,"Name":"b"},"Note":null})";
  Road road;
  ASSERT_TRUE(ReadJson(text, road));
  EXPECT_EQ(WriteJson(road), text);
  EXPECT_EQ(WriteJson(road.Best, JsonEnums::Names), "\"Silver\"");
  // JSON has no NaN, so it is written as null, while the sign of a negative zero is kept.
  EXPECT_EQ(WriteJson(std::vector<double>{4.99, 1e300, -0.0, std::nan("")}),
            "[4.99,1e+300,-0,null]");
}

TEST(Json, AcceptsOtherSpellingsAndTypes) {
  Road road;
  // Member names match in any case and the last duplicate wins: "id" gives 1, then "Id" gives 2.
  // Texts and numbers are converted into each other, 2.9 is cut to 2, and unknown members are
  // skipped.
  ASSERT_TRUE(
      ReadJson(R"({"id":1,"Id":2,"name":12,"isopen":1,"Lanes":"3","Length":"2.5","Best":"Gold",
                          "Start":[1,2,3],"Names":null,"Unknown":{"a":[1]},"Counts":{"3":1},"Days":[2.9]})",
               road));
  EXPECT_EQ(road.Id, 2);
  EXPECT_EQ(road.Name, "12");
  EXPECT_TRUE(road.IsOpen);
  EXPECT_EQ(road.Lanes, 3);
  EXPECT_EQ(road.Length, 2.5f);
  EXPECT_EQ(road.Best, Grade::Gold);
  EXPECT_EQ(road.Start, Vector3(1, 2, 3));
  EXPECT_EQ(road.Counts[Grade::Silver], 1);
  EXPECT_EQ(road.Days, std::set<int>{2});
  EXPECT_EQ(road.Extra, nullptr);
}

TEST(Json, RejectsMismatchesAndKeepsTheValue) {
  std::string logged;
  // The listener refers to a local variable, so the earlier one must be put back before the test
  // ends.
  const LogListener earlier =
      SetLogListener([&](LogLevel, std::string_view text) { logged = text; });
  struct Case {
    std::string text, problem;
  };
  for (const Case& c : std::initializer_list<Case>{
           {"", "invalid JSON in line 1: incomplete JSON"},
           {"{\"Id\":1,}", "invalid JSON in line 1: syntax error"},
           {std::string(100, '['), "invalid JSON in line 1: too deep"},
           {"[]", "not an object"},
           {"{\"Lanes\":256}", "Lanes: not a valid unsigned char"},
           {"{\"Id\":3000000000}", "Id: not a valid int"},
           {"{\"Id\":1e300}", "Id: not a valid int"},
           {"{\"Best\":\"Bronze\"}", "Best: not a valid Grade"},
           {"{\"Prizes\":[{\"Id\":1},{\"Id\":\"x\"}]}", "Prizes: Id: not a valid int"},
           {"{\"Names\":{\"a\":\"b\"}}", "Names: a key that is not a valid int"},
       }) {
    Road road;
    road.Id = 5;
    EXPECT_FALSE(ReadJson(c.text, road, "road.json")) << c.text;
    EXPECT_EQ(logged, "road.json: " + c.problem) << c.text;
    // In the case {"Id":1,} a valid Id comes before the syntax error, and still the old 5 must
    // remain.
    EXPECT_EQ(road.Id, 5);
  }
  SetLogListener(earlier);
}

TEST(Json, ErrorsNameTheWordAndItsLine) {
  const std::pair<const char*, const char*> cases[] = {
      {"{\n\"Id\": 1\n\"Name\": \"a\"}", "invalid JSON in line 3: syntax error"},
      {"{\"Id\": 1,\n\"Nmae\": \"a\"}", "unknown member of Road: \"Nmae\" in line 2"},
      {"{\"Id\": 1,\n\n\"Best\": \"Bronze\"}", "Best: not a valid Grade: \"Bronze\" in line 3"},
      {"{\"Prizes\": [\n{\"Id\": \"x\"}]}", "Prizes: Id: not a valid int: \"x\" in line 2"},
      {"{\"//\": \"a note\", \"Names\": {\"// 1\": 0},\n\"hint\": \"\"}",
       "unknown member of Road: \"hint\" in line 2"}};
  for (const auto& [text, expected] : cases) {
    Road road;
    std::string problem;
    EXPECT_FALSE(ReadAuthoredJson(text, TypeOf<Road>(), &road, problem));
    EXPECT_EQ(problem, expected);
  }
}

TEST(Json, MisspelledMembersAreReportedDespiteNotes) {
  const auto read = [](std::string_view text) -> std::string {
    // The file exists just during this call, so that the last check of the test finds it missing.
    const test::TemporaryAsset file("test/road.json", text);
    try {
      return ParseAsset<Road>("test/road.json", UnknownMembers::Some).Name;
    } catch (const std::runtime_error& mistake) {
      return mistake.what();
    }
  };
  // With UnknownMembers::Some, "note" passes, but "Nam" is reported, as it is so close to "Name".
  // The byte order mark at the start is skipped.
  EXPECT_EQ(read("\xEF\xBB\xBF{\"note\": \"steep\", \"Name\": \"Hill\"}"), "Hill");
  EXPECT_EQ(read("{\"note\": \"steep\",\n\"Nam\": \"Hill\"}"),
            "test/road.json: unknown member of Road: \"Nam\" in line 2");
  EXPECT_EQ(read("{\"Length\":\n\"far\"}"),
            "test/road.json: Length: not a number: \"far\" in line 2");
  EXPECT_THROW(ParseAsset<Road>("test/road.json"), std::runtime_error)
      << "must throw if the file is missing";
}

}  // namespace
}  // namespace racer::engine
