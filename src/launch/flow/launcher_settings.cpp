/*
 * Gathers the templates whose preference is not yet 1 and looks them up one per frame, in a
 * coroutine started on the component.
 */
#include "launch/flow/launcher_settings.h"

#include "core/settings/player_prefs.h"
#include "engine/data/templates.h"
#include "engine/task/waits.h"

namespace racer::launch {

RACER_COMPONENT(LauncherSettings);

// Takes the list by value, since the coroutine outlives the call that starts it.
static engine::Task<> Read(std::vector<std::string> templates) {
  for (const std::string& name : templates) {
    engine::FindTemplate(name);
    co_await engine::NextFrame();
  }
}

void LauncherSettings::PreloadAsset() {
  std::vector<std::string> templates;
  for (const LauncherPreloadData& data : preloadDataArray) {
    const core::DeviceKey key{data.PreloadKey};
    if (key.name.empty() || core::CPlayerPrefs::GetInt(key) == 1) continue;
    templates.insert(templates.end(), data.PreloadAssets.begin(), data.PreloadAssets.end());
    // Set within the loop, so a later entry with the same key is skipped.
    core::CPlayerPrefs::SetInt(key, 1);
  }
  engine::StartTask(*this, Read(std::move(templates)));
}

}  // namespace racer::launch
