/*
 * Checks object pools, a size-limited cache and an option panel by what they leave behind in the
 * scene or in a log string. The pool tests take cells from a pool, number them and read the list
 * back as a string of digits, so reuse, order and visibility show up in one comparison. The cache
 * reports evicted values through an event that a small subclass joins into text. The option tests
 * click generated options and compare the marked ones with the values sent to the callback.
 */
#include "engine/base/log.h"
#include "support/engine_test.h"
#include "ui/pools/instantiate_pool.h"
#include "ui/pools/lru_cache.h"
#include "ui/pools/object_pool.h"
#include "ui/widgets/editor_option.h"

namespace racer::ui {
namespace {

using engine::SceneObject;

class Cell : public engine::Component {
 public:
  int number = 0;
  BOOST_DESCRIBE_CLASS(Cell, (Component), (number), (), ())
};
RACER_COMPONENT(Cell);

class PoolsTest : public test::EngineTest {
 protected:
  // Returns the numbers of the visible cells in the container.
  static std::string Read(const SceneObject& container) {
    // Digits are joined without a separator, so a result is unambiguous only while the numbers
    // stay below ten. Each active child must carry a Cell, because the component is used without a
    // check.
    std::string text;
    for (const SceneObject* child : container.GetChildren()) {
      if (child->IsActive()) text += std::to_string(child->GetComponent<Cell>()->number);
    }
    return text;
  }

  // The template has no parent, so Read does not see it unless a test moves it into the list.
  Cell& cellTemplate = SceneObject::Create("cell").AddComponent<Cell>();
  SceneObject& list = SceneObject::Create("list");
};

TEST_F(PoolsTest, ListsReuseTheirCells) {
  InstantiatePool<Cell> cells(&cellTemplate);
  // Numbers follow the order of the returned cells while Read follows the order of the children,
  // so "123" also proves that the two orders agree.
  const auto fill = [&](int count) {
    int number = 0;
    for (Cell* cell : cells.InstantiateAll(count, list)) cell->number = ++number;
    return Read(list);
  };
  EXPECT_EQ(fill(3), "123");
  EXPECT_EQ(fill(1), "1");
  EXPECT_EQ(cells.GetAllActivationItem().size(), 1u);
  // Adds to the one cell in use instead of starting over, hence "17".
  cells.InstantiateOne(list).number = 7;
  EXPECT_EQ(Read(list), "17");
  EXPECT_EQ(fill(4), "1234");
  // The first fill made three cells, and filling with four adds one more; without reuse there
  // would be more children.
  EXPECT_EQ(list.GetChildren().size(), 4u);

  // The list of cells in use closes up after a removal, so index 0 now means the cell numbered 2,
  // which is the one destroyed below.
  cells.Hide(*cells.GetAllActivationItem()[0]);
  EXPECT_EQ(Read(list), "234");
  EXPECT_EQ(cells.GetAllActivationItem()[0]->number, 2);
  cells.Destroy(*cells.GetAllActivationItem()[0]);
  EXPECT_EQ(Read(list), "34");
  // Destroys a cell without telling the pool, which must notice the dead entry and still deliver
  // three working cells.
  engine::Destroy(list.GetChildren().back());
  EXPECT_EQ(fill(3), "123");
  cells.HideAll();
  EXPECT_EQ(Read(list), "");
  // Unlike HideAll, this removes the cells from the scene, including those already hidden.
  cells.Destroy();
  EXPECT_TRUE(list.GetChildren().empty());
}

TEST_F(PoolsTest, TemplateInsideListIsNotCounted) {
  cellTemplate.GetObject().SetParent(&list, false);
  // A visible template would add a 9 to the text. It must stay hidden even when no cells are
  // requested.
  cellTemplate.number = 9;
  InstantiatePool<Cell> cells(&cellTemplate);
  for (Cell* cell : cells.InstantiateAll(2, list)) cell->number = 1;
  EXPECT_EQ(Read(list), "11");
  cells.InstantiateAll(0, list);
  EXPECT_EQ(Read(list), "");
}

TEST_F(PoolsTest, EffectsAreReusedByName) {
  using Pool = ObjectPool<Cell>;
  // A name without a prefab yields null, not an error.
  EXPECT_EQ(Pool::PopObject("dust", &list), nullptr);
  Pool::AddObjectPrefab("dust", &cellTemplate);
  Cell* first = Pool::PopObject("dust", &list);
  Cell* second = Pool::PopObject("dust");
  Pool::PushObject("dust", first);
  // The second push of the same object must not store it twice; otherwise both pops below would
  // return first, and two users would share one object.
  Pool::PushObject("dust", first);
  EXPECT_FALSE(first->GetObject().IsActive());
  EXPECT_EQ(Pool::PopObject("dust"), first);
  EXPECT_NE(Pool::PopObject("dust"), first);
  Pool::PushObject("dust", second);
  // The object dies while it is in the pool and is then pushed again dead. The next pop must skip
  // it and return a live, active one.
  engine::Destroy(&second->GetObject());
  Pool::PushObject("dust", second);
  const Cell* made = Pool::PopObject("dust");
  EXPECT_TRUE(made->IsAlive() && made->GetObject().IsActive());
  Pool::PushObject("dust", first);
  // Destroys the pooled object and forgets the prefab too, so the last pop is null again. The
  // named pools are static and would otherwise keep their contents beyond this test.
  Pool::ClearAll(true);
  EXPECT_FALSE(first->IsAlive());
  EXPECT_EQ(Pool::PopObject("dust"), nullptr);
}

TEST_F(PoolsTest, ObjectsArePreallocatedAndReturnedTogether) {
  ObjectPool<Cell> cells(&cellTemplate, &list, PoolBehaviour::Inactive, 2);
  EXPECT_EQ(list.GetChildren().size(), 2u);
  EXPECT_EQ(Read(list), "");
  bool isNew = true;
  // The two preallocated objects are handed out first; the third request finds the pool empty and
  // creates one.
  for (const bool expected : {false, false, true}) {
    cells.GetObject(nullptr, &isNew);
    EXPECT_EQ(isNew, expected);
  }
  // Three objects are out but two show in the list. After the return the list has three children,
  // so it is returning that brings the last one under the pool's parent.
  EXPECT_EQ(Read(list), "00");
  cells.ReturnAllObjectsToPool();
  EXPECT_EQ(Read(list), "");
  EXPECT_EQ(list.GetChildren().size(), 3u);
  // The temporary pool is gone after this statement, but its cell lives on. Returning the cell to
  // a pool that did not hand it out leaves it visible.
  Cell* stranger = ObjectPool<Cell>(&cellTemplate).GetObject(&list);
  cells.ReturnObjectToPool(*stranger);
  EXPECT_EQ(Read(list), "0");
}

TEST_F(PoolsTest, HiddenCellsCanStayActive) {
  ObjectPool<Cell> cells(&cellTemplate, {}, PoolBehaviour::CanvasGroup);
  Cell* cell = cells.GetObject();
  // The template has no CanvasGroup, so the pool must have added this one. The object stays active
  // and is hidden by transparency and by refusing input.
  const auto& group = *cell->GetObject().GetComponent<engine::CanvasGroup>();
  cells.ReturnObjectToPool(*cell);
  EXPECT_TRUE(cell->GetObject().IsActive());
  EXPECT_TRUE(group.GetAlpha() == 0 && !group.isInteractable && !group.blocksTouches);
  // Taking the same object out again must come before the last check, since this is what restores
  // the group.
  EXPECT_EQ(cells.GetObject(), cell);
  EXPECT_TRUE(group.GetAlpha() == 1 && group.isInteractable && group.blocksTouches);
}

// Joins evicted values in order of eviction, so "baC" records both which entries left and when.
struct Names : LruCache<int, std::shared_ptr<std::string>> {
  explicit Names(int size) : LruCache(size) {
    entryEvicted += engine::Bind<&Names::OnEvicted>(this);
  }
  void OnEvicted(const int&, const std::shared_ptr<std::string>& name) { evicted += *name; }
  void Add(int key, const char* name) { Put(key, std::make_shared<std::string>(name)); }
  std::string evicted;
};

TEST(LruCacheTest, EvictsLeastRecentlyUsed) {
  Names cache(3);
  cache.Add(1, "a");
  cache.Add(2, "b");
  cache.Add(3, "c");
  // Reading key 1 makes key 2 the oldest, so adding a fourth entry evicts "b" and not "a".
  EXPECT_EQ(*cache.Get(1), "a");
  cache.Add(4, "d");
  EXPECT_EQ(cache.evicted, "b");
  cache.Add(3, "C");  // replaced, not evicted
  EXPECT_EQ(cache.evicted, "b");
  EXPECT_EQ(cache.Get(2), nullptr);
  EXPECT_EQ(*cache.Remove(4), "d");
  // Two hits and one miss give 200 / 3 = 66, rounded down. One Get above found its key, so another
  // of the calls also counts as a hit.
  EXPECT_EQ(cache.ToString(), "LruCache[maxSize=3,hits=2,misses=1,hitRate=66]");
  // Lowering the limit evicts nothing by itself. The next Put trims the cache, dropping "a" and
  // then "C" to make room for "e".
  cache.SetMaxSize(1);
  EXPECT_EQ(cache.GetSize(), 2);
  cache.Add(5, "e");
  EXPECT_EQ(cache.evicted, "baC");
  EXPECT_EQ(cache.GetEvictionCount(), 3);
  // Replacing key 3 counts as a put, which makes six.
  EXPECT_EQ(cache.GetPutCount(), 6);
  EXPECT_EQ(cache.GetCreateCount(), 1);
  // The snapshot is a copy and keeps its entry after the cache is emptied.
  const auto before = cache.Snapshot();
  cache.EvictAll();
  EXPECT_EQ(cache.evicted, "baCe");
  EXPECT_TRUE(before.contains(5) && !cache.ContainsValue(before.at(5)));
  EXPECT_EQ(cache.GetSize(), 0);
}

class NumberOption : public InternalEditorOption {
 public:
  // The panel's callback turns an id into text such as "<7>". Storing it as the object's name lets
  // Marked report which options are selected.
  void Setup(int id) override { GetObject().SetName(onSetup(id)); }
  BOOST_DESCRIBE_CLASS(NumberOption, (InternalEditorOption), (), (), ())
};
RACER_COMPONENT(NumberOption);

class OptionsTest : public test::EngineTest {
 protected:
  // The panel member is initialized before this body runs, although it is declared further down.
  // The mark must be the option's first child, because Marked looks at index 0.
  OptionsTest() {
    auto& option = SceneObject::Create("option").AddComponent<NumberOption>();
    option.selectMark = &SceneObject::Create("mark", &option.GetObject());
    panel.optionTemplate = &option;
    panel.container = &panel.GetObject();
    panel.optionGroup = &panel.GetObject().AddComponent<EditorOptionGroup>();
    panel.SetCallback([](int id) { return fmt::format("<{}>", id); });
  }
  void Offer(int value) {
    panel.Setup({5, 7, 9}, value, [this](int chosen) { received += fmt::format("{} ", chosen); });
  }
  void Click(int index) {
    panel.GetObject().GetChildren()[index]->GetComponent<EditorOption>()->OnClickEvent();
  }
  std::string Marked() {
    std::string names;
    for (const SceneObject* option : panel.GetObject().GetChildren()) {
      if (option->GetChildren()[0]->IsActive()) names += option->GetName();
    }
    return names;
  }

  InternalEditorPanel& panel = SceneObject::Create("panel").AddComponent<InternalEditorPanel>();
  std::string received;
};

TEST_F(OptionsTest, SelectsOneOptionAtATime) {
  // 6 is not among the choices, so nothing is marked. Offering a value does not call back either,
  // as received holds no 7 at the end.
  Offer(6);
  EXPECT_EQ(Marked(), "");
  Offer(7);
  EXPECT_EQ(Marked(), "<7>");
  Click(2);
  // Clicking the selected option again keeps it marked and reports it again, hence "9 9".
  Click(2);
  EXPECT_EQ(Marked(), "<9>");
  panel.Refresh(5);
  // A value that is not offered removes the mark without a report.
  panel.Refresh(6);
  EXPECT_EQ(Marked(), "");
  panel.Clear(true);
  EXPECT_EQ(received, "9 9 5 ");
}

TEST_F(OptionsTest, SelectsSeveralOptionsAsAMask) {
  panel.optionGroup->multiSelect = true;
  Offer(0);
  // Each option stands for the bit of its index, not for its id: index 0 gives 1, adding index 2
  // gives 1 + 4 = 5, and removing index 0 leaves 4. Clear(false) then reports the empty mask, 0.
  Click(0);
  Click(2);
  EXPECT_EQ(Marked(), "<5><9>");
  Click(0);
  panel.Clear(false);
  EXPECT_EQ(received, "1 5 4 0 ");
  EXPECT_EQ(Marked(), "");
}

}  // namespace
}  // namespace racer::ui
