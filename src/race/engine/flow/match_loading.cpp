// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/flow/match_loading.h"

namespace racer::race {

// Shows and hides nothing. The callbacks onCancel and onHide are dropped uncalled, and
// CloseLoadingAsync hands back a default Completion.
void MatchLoading::ShowLoading(MatchType matchType) {}
void MatchLoading::ShowCancel(std::function<void()> onCancel) {}
void MatchLoading::HideCancel(std::function<void()> onHide) {}
void MatchLoading::CloseLoading() {}
engine::Completion<> MatchLoading::CloseLoadingAsync() { return {}; }
void MatchLoading::Dispose() {}

}  // namespace racer::race
