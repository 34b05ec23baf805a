/*
 * Builds one view per activity for a single place and keeps the views in step with the activity
 * data. SetUp creates the whole list, and each EventActivityUpdate then removes, adds, refreshes
 * or rebuilds views. ActivityEntries maps activity IDs to the views and decides which of these
 * happens, so it must change together with the views.
 */
#include "progression/activity/activity_entry_creator.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/base/log.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"

namespace racer::progression {

RACER_COMPONENT(ActivityEntryCreator);

namespace {

const ActivityManager& GetManager() { return core::Context::Services<ActivityManager>(); }

}  // namespace

void ActivityEntryCreator::OnCreated() {
  core::Bus().Subscribe<EventActivityUpdate>(
      engine::Bind<&ActivityEntryCreator::OnActivityUpdate>(this));
}

void ActivityEntryCreator::SetUp(std::function<void()> inOnClose) {
  // Stored first, because CreateItemList passes it to every view that it creates.
  onClose = std::move(inOnClose);
  CreateItemList();
}

void ActivityEntryCreator::CreateItemList() {
  // The exchange empties the map before new views are made. If old IDs stayed in it, CreateItem
  // would take them for duplicates and skip them.
  for (const auto& [id, entry] : std::exchange(ActivityEntries, {})) {
    if (entry) engine::Destroy(&entry->GetObject());
  }
  auto entries = GetManager().GetActivityEntryData(activityDisplayType);
  // Stable, so that equal priorities keep the manager's order: 5, 9, 5 becomes 9, first 5, second
  // 5.
  std::ranges::stable_sort(entries, [](const auto& a, const auto& b) {
    return a.ActivityEntryData.Priority > b.ActivityEntryData.Priority;
  });
  for (const auto& entry : entries) CreateItem(entry);
}

// Shows only the first entry if the activity has several in this place.
void ActivityEntryCreator::CreateItem(const ActivityEntryDataVariants& data) {
  const bool isThere = ActivityEntries.contains(data.ActivityBasicData.ActivityId);
  // A hidden entry gets no view and no place in the map, so a later update that shows it comes
  // through here again.
  if (isThere || !data.ActivityEntryData.IsShown()) return;
  const std::string name = data.ActivityEntryData.GetTemplate();
  const auto* const view = engine::FindTemplate<ActivityCenterItem>(name);
  if (!view) return engine::LogError(fmt::format("There is no template \"{}\"", name));
  ActivityCenterItem& entry = engine::Instantiate(*view, itemContent.Get());
  entry.SetData(data, onClose);
  ActivityEntries[data.ActivityBasicData.ActivityId] = &entry;
}

void ActivityEntryCreator::ClearClosedEntry() {
  for (auto entry = ActivityEntries.begin(); entry != ActivityEntries.end();) {
    // Only checks that the entry exists. One that is merely hidden keeps its view, which
    // OnActivityUpdate deactivates.
    if (GetManager().IsActivityEntryExist(activityDisplayType, entry->first)) {
      ++entry;
    } else {
      if (entry->second) engine::Destroy(&entry->second->GetObject());
      // erase returns the next position, so the loop must not advance again in this branch.
      entry = ActivityEntries.erase(entry);
    }
  }
}

void ActivityEntryCreator::OnActivityUpdate(const EventActivityUpdate& update) {
  // Runs before the lookup, since an update can mean that the activity is gone. Its view is then
  // already removed when the missing data ends the method.
  ClearClosedEntry();
  const auto data = GetManager().GetActivityEntryDataOfId(update.ActivityId, activityDisplayType);
  if (!data) return;
  const auto entry = ActivityEntries.find(update.ActivityId);
  if (entry == ActivityEntries.end()) return CreateItem(*data);
  ActivityCenterItem& view = *entry->second;
  // Compared before SetData gives the view its new data. A change from 3 to 8 affects the order,
  // which only CreateItemList sorts, so the whole list is rebuilt.
  const bool hasMoved =
      view.GetData().ActivityEntryData.Priority != data->ActivityEntryData.Priority;
  if (hasMoved) return CreateItemList();
  view.SetData(*data, onClose);
  view.GetObject().SetActive(data->ActivityEntryData.IsShown());
}

}  // namespace racer::progression
