/*
 * Reads XML templates into scene objects and checks the results on copies of them. Lamp and Hall
 * are small components whose described members cover the kinds of fields, events and handlers that
 * a template can set. The fixture's Make reads and copies a template, and AddPart registers
 * further ones that templates can include with Use. Other tests compare the reported problems word
 * by word, and the last two cover finding templates by name and reading them ahead in small steps.
 */
#include <fstream>

#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/template_event.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/scene/rect_transform.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

// This is no component, so a field of type Ref<Lit> has to be matched through a component that
// implements it.
struct Lit {
  virtual ~Lit() = default;
};

class Lamp : public Component, public Lit {
 public:
  TemplateEvent<> click;
  TemplateEvent<int> changed;
  Color color;
  std::string text;
  // Templates know the members by the names listed here. Whatever is not in the list can't be set,
  // as "colour" in a test below.
  BOOST_DESCRIBE_CLASS(Lamp, (Component), (click, changed, color, text), (), ())
};
RACER_COMPONENT(Lamp);

// A plain struct that is filled from the <item> elements of a list.
struct Page {
  Ref<SceneObject> panel;
  int number = 0;
  BOOST_DESCRIBE_CLASS(Page, (), (panel, number), (), ())
};

// The interface is the first base class, so that the Component part is not at the start of the
// object.
class Hall : public Lit, public Component {
 public:
  // The tests don't set door and lamp in the XML: a reference without an attribute is filled with
  // the object that has the field's name.
  Ref<SceneObject> door;
  Ref<Lamp> lamp;
  Ref<Lit> light;
  std::vector<Ref<Lamp>> lamps;
  std::vector<Page> pages;
  std::map<std::string, int> prices;
  std::vector<Vector2> points;
  // Each handler appends its name and arguments, so one comparison shows which were called, in
  // which order and on which copy. It is not described, so templates can't set it.
  std::string calls;

  void Close() { calls += "Close;"; }
  void Select(int index) { calls += fmt::format("Select {};", index); }
  void Say(const std::string& text, bool isLoud) { calls += fmt::format("{} {};", text, isLoud); }
  // The argument is written as a name in the template, but must arrive as the component.
  void Dim(Ref<Lamp> which) { calls += fmt::format("Dim {};", which->GetName()); }
  BOOST_DESCRIBE_CLASS(Hall, (Component),
                       (door, lamp, light, lamps, pages, prices, points, Close, Select, Say, Dim),
                       (), ())
};
RACER_COMPONENT(Hall);

class TemplateTest : public test::EngineTest {
 protected:
  // Returns a copy of the template, which must have no problems.
  SceneObject& Make(std::string_view xml) {
    std::vector<std::string> problems;
    SceneObject* source = ReadTemplate(xml, "test", problems);
    for (const std::string& problem : problems) ADD_FAILURE() << problem;
    // The source is destroyed after copying, so a reference that still led to it instead of the
    // copy would fail in the tests.
    SceneObject& copy = Instantiate(*source);
    Destroy(source);
    return copy;
  }
  ~TemplateTest() override {
    // The registered names would otherwise outlive the test and refer to deleted files.
    for (const auto& [name, file] : parts) {
      SetAssetFile(name, {});
      std::filesystem::remove(file);
    }
  }
  void AddPart(const std::string& path, std::string_view xml) {
    // The process number keeps test programs that run at the same time from sharing a file.
    const std::string file = fmt::format("{}racer_{}_{}.xml", testing::TempDir(), getpid(), path);
    // The temporary stream closes at the end of this statement, so the file is complete before it
    // is registered.
    std::ofstream(file) << xml;
    parts.emplace_back("templates/" + path + ".xml", file);
    SetAssetFile(parts.back().first, file);
  }

 private:
  std::vector<std::pair<std::string, std::string>> parts;
};

TEST_F(TemplateTest, FieldsAcceptValuesTargetsAndLists) {
  SceneObject& root = Make(R"xml(
    <Object name="hall" tag="t" layer="5" rect="center 400x300">
      <Hall lamps="lamp, far/lamp" prices="milk=3, gem=8" points="1,2; 3,4" light="far/lamp">
        <pages>
          <item panel="door" number="1"/>
          <item panel="far" number="2"/>
        </pages>
      </Hall>
      <Object name="far" active="false">
        <Object name="lamp"><Lamp color="#FF0000" text="{0} left"/></Object>
      </Object>
      <Object name="door" position="1,2,3" rotation="0,90,0" scale="2"/>
      <Object name="lamp"><Lamp enabled="false"/></Object>
    </Object>)xml");
  const Hall& hall = *root.GetComponent<Hall>();
  EXPECT_EQ(hall.door, root.Find("door"));
  // The door sets no layer of its own and takes over the 5 of the root.
  EXPECT_EQ(hall.door->GetLayer(), 5);
  // The door has a position in space and no rect, while the far lamp, which gives neither, fills
  // the 400 x 300 of the root (checked below).
  EXPECT_FALSE(hall.door->GetRect());
  EXPECT_EQ(hall.door->GetTransform().GetLocalPosition(), Vector3(1, 2, 3));
  EXPECT_EQ(&hall.lamp->GetObject(), root.GetChildren()[2])
      << "must choose the nearest object with this name";
  EXPECT_FALSE(hall.lamp->IsEnabled());
  ASSERT_EQ(hall.lamps.size(), 2u);
  EXPECT_EQ(hall.lamps[0], hall.lamp);
  EXPECT_EQ(hall.lamps[1]->color, (Color{1, 0, 0, 1}));
  EXPECT_EQ(hall.lamps[1]->text, "{0} left");
  // The two references have different types. Lit is the second base of Lamp, so its address
  // differs from that of the Lamp, and the comparison only works if the field holds the correctly
  // converted pointer.
  EXPECT_EQ(hall.light.Get(), hall.lamps[1].Get());
  // Targets are found even if they lie in an inactive object.
  EXPECT_FALSE(hall.lamps[1]->GetObject().GetParent()->IsActive());
  EXPECT_EQ(hall.lamps[1]->GetRect().GetSize(), Vector2(400, 300));
  ASSERT_EQ(hall.pages.size(), 2u);
  EXPECT_EQ(hall.pages[1].panel, root.Find("far"));
  EXPECT_EQ(hall.pages[1].number, 2);
  EXPECT_EQ(hall.prices, (std::map<std::string, int>{{"milk", 3}, {"gem", 8}}));
  EXPECT_EQ(hall.points, (std::vector<Vector2>{{1, 2}, {3, 4}}));
}

TEST_F(TemplateTest, EventsCallMethodsOfTheCopy) {
  // "Leave?" has no handler, and the question mark permits that. The comma in 'so, what' belongs
  // to the text and doesn't separate arguments. "Select" without arguments takes the event's own
  // value.
  SceneObject& root = Make(R"xml(
    <Object name="hall">
      <Hall/>
      <Object name="lamp">
        <Lamp click="Close; Leave?; Select(2); hall.Say('so, what', true); Dim(lamp)" changed="Select"/>
      </Object>
    </Object>)xml");
  // This is a copy of a copy, and its events must call its own Hall, so that the first one's calls
  // stay empty.
  SceneObject& other = Instantiate(root);
  const Lamp& lamp = *other.GetComponentInChildren<Lamp>();
  lamp.click.Raise();
  lamp.changed.Raise(7);
  EXPECT_EQ(other.GetComponent<Hall>()->calls, "Close;Select 2;so, what true;Dim lamp;Select 7;");
  EXPECT_EQ(root.GetComponent<Hall>()->calls, "");
  // Raising an event whose handler is gone must do nothing.
  Destroy(other.GetComponent<Hall>());
  lamp.click.Raise();
}

TEST_F(TemplateTest, PartsAcceptParametersAndContent) {
  // The parameters come with defaults, "dark" and two empty texts. The part has a Hall of its own,
  // so that a handler given by the user could be bound to the wrong one. The Slot marks where the
  // content of the Use element goes.
  AddPart("part_lamp", R"xml(
    <Object name="part" rect="center 10x10">
      <Parameters text="dark" color="" click=""/>
      <Hall/>
      <Object name="inner"><Lamp text="a {text} lamp" color="{color}" click="{click}"/></Object>
      <Object name="lamp"><Slot/></Object>
    </Object>)xml");
  SceneObject& root = Make(R"xml(
    <Object name="hall" rect="stretch">
      <Hall/>
      <Use template="part_lamp" name="first" rect="center 20x20" text="red" color="#FF0000"
           click="Close"/>
      <Use template="part_lamp"><Lamp text="mine"/></Use>
    </Object>)xml");
  const SceneObject& first = *root.GetChildren()[0];
  EXPECT_EQ(first.GetName(), "first");
  // The name and rect at the Use element replace those of the part's outermost object, while the
  // second use, which sets neither, keeps the name "part".
  EXPECT_EQ(first.GetRect()->GetSize(), Vector2(20, 20));
  const Lamp& red = *first.GetComponentInChildren<Lamp>();
  EXPECT_EQ(red.text, "a red lamp");
  EXPECT_EQ(red.color.g, 0);
  red.click.Raise();
  EXPECT_EQ(root.GetComponent<Hall>()->calls, "Close;")
      << "must call the handler of the user, not of the part";
  const SceneObject& second = *root.GetChildren()[1];
  EXPECT_EQ(second.GetName(), "part");
  const std::vector<Lamp*> lamps = second.GetComponentsInChildren<Lamp>();
  ASSERT_EQ(lamps.size(), 2u);
  EXPECT_EQ(lamps[0]->text, "a dark lamp");
  // An empty parameter leaves the field at its default instead of being reported as an invalid
  // color.
  EXPECT_EQ(lamps[0]->color, Color());
  // This lamp is the content of the second use. It comes after the inner one, as the Slot does in
  // the part.
  EXPECT_EQ(lamps[1]->text, "mine");
}

TEST_F(TemplateTest, ProblemsAreReportedWithTheirLine) {
  AddPart("part_door", R"xml(<Object name="p">
    <Parameters click="" color=""/><Lamp click="{click}" color="{color}"/></Object>)xml");
  // It passes its own parameter on to another part, so a wrong handler shows two levels below the
  // template that names it.
  AddPart("part_hall", R"xml(<Object name="p"><Parameters open=""/>
    <Use template="part_door" click="{open}"/></Object>)xml");
  // A template that includes itself must end in a problem and not in endless recursion.
  AddPart("part_loop", R"xml(<Object name="p"><Use template="part_loop"/></Object>)xml");
  struct Case {
    std::string_view xml, problem;
  };
  for (const Case& c : std::initializer_list<Case>{
           {"<Object>\n<Lamp>", "test:2: Start-end tags mismatch"},
           {"<Lamp/>", "test: the outermost element must be an <Object>"},
           {"<Object>\n\n<Lump/></Object>", "test:3: there is no component \"Lump\""},
           {"<Object>\n<Lamp colour='#FF0000'/></Object>", "test:2: Lamp has no \"colour\""},
           {"<Object><Lamp color='red'/></Object>", "test:1: \"red\" is not a valid Color"},
           {"<Object rect='middle'/>", "test:1: \"middle\" is not a valid rect"},
           {"<Object colour='red'/>", "test:1: an object has no \"colour\""},
           {"<Object><Hall lamp='x'/></Object>", "test:1: there is no Lamp \"x\""},
           {"<Object><Lamp click='Open'/></Object>", "test:1: nothing here handles \"Open\""},
           {"<Object><Hall/><Lamp click='Select'/></Object>",
            "test:1: \"Select\" has wrong arguments"},
           {"<Object><Hall/><Lamp click='Select(a)'/></Object>",
            "test:1: \"Select(a)\" has wrong arguments"},
           {"<Object><Lamp text='{size}'/></Object>", "test:1: there is no parameter \"size\""},
           {"<Object><Use template='../x'/></Object>", "test:1: there is no template \"../x\""},
           {"<Object><Use template='part_loop' a='1'/></Object>",
            "test:1: templates/part_loop.xml has no parameter \"a\""},
           {"<Object>\n<Use template='part_hall' open='Shut'/></Object>",
            "test:2: templates/part_hall.xml:2: templates/part_door.xml:2: nothing here handles "
            "\"Shut\""},
           {"<Object>\n<Use template='part_door' color='red'/></Object>",
            "test:2: templates/part_door.xml:2: \"red\" is not a valid Color"},
           {"<Object><Use template='part_loop'/></Object>",
            "templates/part_loop.xml:1: the template uses itself"},
       }) {
    std::vector<std::string> problems;
    Destroy(ReadTemplate(c.xml, "test", problems));
    // More problems may follow the first one, which is the one compared. The assertion stops the
    // test before an empty list is accessed.
    ASSERT_FALSE(problems.empty()) << c.xml;
    EXPECT_EQ(problems[0], c.problem) << c.xml;
  }
}

TEST_F(TemplateTest, MissingTemplatesAreReportedOnce) {
  std::vector<std::string> log;
  // The listener refers to the local log and must be replaced before that goes out of scope.
  const LogListener earlier =
      SetLogListener([&](LogLevel, std::string_view text) { log.emplace_back(text); });
  AddPart("part_hall", "<Object name='hall'><Hall/></Object>");
  // The second round repeats each search, but must add nothing to the log.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(FindOptionalTemplate("part_hall") && FindOptionalTemplate<Hall>("part_hall"));
    EXPECT_FALSE(FindTemplate("part_hal"));
    // The first search has to fail for the second one to run. An optional template may be missing,
    // but one that exists without the wanted component is still logged.
    EXPECT_FALSE(FindOptionalTemplate("part_hal") || FindOptionalTemplate<Lamp>("part_hall"));
  }
  SetLogListener(earlier);
  EXPECT_EQ(log, (std::vector<std::string>{"There is no template \"part_hal\"",
                                           "There is no template \"part_hall\" with a Lamp"}));
}

TEST_F(TemplateTest, PreloadingDoesNotBlockFrames) {
  // So many objects make reading long enough to be measured in steps.
  constexpr int Lamps = 5000;
  std::string street = "<Object name='street'><Hall/>";
  for (int i = 0; i < Lamps; ++i) street += "<Object name='house'><Lamp text='on'/></Object>";
  AddPart("part_street", street + "</Object>");
  AddPart("part_hall", "<Object name='hall'><Hall/></Object>");
  double longest = 0, whole = 0;
  // Adds up the time of all steps and remembers the longest one.
  const auto measure = [&](auto&& action) {
    const double start = Time::Worked();
    action();
    longest = std::max(longest, Time::Worked() - start);
    whole += Time::Worked() - start;
  };
  measure([] { ReadTemplateAhead("part_street"); });
  // This template is requested ahead and then needed at once, while the large one is still being
  // read. FindTemplate must deliver it now, and the pending request must not replace it later.
  ReadTemplateAhead("part_hall");
  const SceneObject* const neededNow = FindTemplate("part_hall");
  while (!HasLoaded<SceneObject>("part_street")) measure([&] { RunFrames(1); });
  // With one or two steps, the longest would take at least half of the time, so this demands three
  // or more.
  EXPECT_LT(longest, whole / 2);
  // These frames give leftover reading ahead the chance to do harm before the pointers are
  // compared.
  RunFrames(2);
  EXPECT_EQ(FindTemplate("part_hall"), neededNow);
  const std::vector<Lamp*> lamps = FindTemplate("part_street")->GetComponentsInChildren<Lamp>(true);
  ASSERT_EQ(lamps.size(), std::size_t{Lamps});
  EXPECT_EQ(lamps.back()->text, "on");
}

}  // namespace
}  // namespace racer::engine
