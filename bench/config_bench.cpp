// Measures how long the configuration tables that ship with the game delay the first start. The
// server announces all tables, the game confirms them, applies the language's texts and reads every
// table into its records. "ratio" divides this time by the time for only parsing the files.
#include <benchmark/benchmark.h>

#include <boost/json.hpp>
#include <chrono>

#include "core/events/event_bus.h"
#include "engine/data/asset_files.h"
#include "engine/data/localisation.h"
#include "engine/loop/engine.h"
#include "net/config/boot_config_manager.h"
#include "net/config/config_manager.h"
#include "net/config/config_type.h"

namespace racer::net {
namespace {

using Clock = std::chrono::steady_clock;

constexpr double MaxSeconds = 0.5;

pb::ConfigControllerPush AnnounceAll() {
  pb::ConfigControllerPush push;
  for (std::string name : engine::ListAssetFiles("tables/", ".json")) {
    name = std::filesystem::path(name).stem();
    push.add_configmetas()->set_key(name);
    push.mutable_configmetas()->rbegin()->mutable_value()->set_modelname(name);
  }
  push.add_configmetas()->set_key("lang");
  push.mutable_configmetas()->rbegin()->mutable_value()->set_modelname("lang");
  return push;
}

template <class... Holders>
void ReadAll(const Holders&... holders) {
  (benchmark::DoNotOptimize(holders.GetValue()), ...);
}

void ParseAll() {
  for (const std::string& name : engine::ListAssetFiles("tables/", ".json")) {
    benchmark::DoNotOptimize(boost::json::parse(*engine::ReadAssetFile(name)));
  }
}

// Runs once per process, because the holders keep what they have read.
void FirstStart(benchmark::State& state) {
  engine::Engine running(engine::MakeNullHost());
  engine::SceneObject& object = engine::SceneObject::Create("bus");
  object.AddComponent<core::EventBusObj>().MyEventBus =
      &object.AddComponent<core::EngineEventBus>();
  engine::Localisation::Instance();
  ParseAll();  // so that the files are cached for both measurements
  const auto manager = core::MakeManager<ConfigManager>();
  const pb::ConfigControllerPush push = AnnounceAll();
  for (auto _ : state) {
    const auto start = Clock::now();
    manager->HandleConfigController(push);
    using Boot = BootConfigManager;
    ReadAll(Boot::Animal, Boot::AnimalTrait, Boot::Cosmetics, Boot::Map, Boot::Battle, Boot::Pvp,
            Boot::StageCfg, Boot::Arena, Boot::DrawCard, Boot::Social, Boot::PlayerLevel,
            Boot::Module, Boot::Resource, Boot::BasicResource, Boot::BeatRun);
    const auto middle = Clock::now();
    ParseAll();
    const std::chrono::duration<double> total = middle - start, parsing = Clock::now() - middle;
    state.SetIterationTime(total.count());
    state.counters["ratio"] = total / parsing;
    state.counters["seconds"] = total.count();
    state.counters["limit"] = MaxSeconds;
  }
  manager->Dispose();
}
BENCHMARK(FirstStart)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace racer::net

BENCHMARK_MAIN();
