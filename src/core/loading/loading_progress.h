#pragma once

#include <cstdint>
#include <string>

#include "engine/tween/tween.h"

namespace racer::core {

// One source of what the loading bar shows.
struct ILoadingHandler : engine::Tracked {
  bool InLoading = false;
  float Progress = 0;  // to 1
  std::string MainText, SubText;
};

// Launch, login and the loading of scenes. Nobody knows how long they take: the bar first runs to a
// point of its own choice and then follows what is reported.
class NormalLoading : public ILoadingHandler {
 public:
  // Without force a running one goes on undisturbed; with it the bar starts anew.
  void ShowNormalLoading(bool forcePlay);
  // Slower, and with a text of its own unless that is empty.
  void ShowNormalAutoLoading(const std::string& mainText, bool forcePlay);
  // The percent of the way from the first point to the end. Too late once the bar fills.
  void AddNormalProgress(int value);
  // Fills the bar; the loading is over when it is full.
  void EndNormalLoading(float time);

 private:
  void UpdateNormalLoading(float progress, float time, engine::Ease ease = engine::Ease::Linear);
  void Start(const std::string& text, int firstPoint);

  int initVirtualValue = 0;  // the first point, in percent
  bool isEnding = false;
  engine::Tween loadingTweener;
};

// Check, download and preparation of assets. The bar stands exactly where they are.
class AssetLoading : public ILoadingHandler {
 public:
  void ShowAssetLoading(float progress);
  void EndAssetLoading();
  // Bytes and bytes a second; maxSize is never 0.
  void ShowDownloadVersionsProgress(std::int64_t curSize, std::int64_t maxSize);
  void ShowPreloadProgress(std::int64_t curSize, std::int64_t maxSize, std::int64_t speed);
};

}  // namespace racer::core
