// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "progression/analytics/game_analyzer.h"

namespace racer::progression {

// The header only declares these static methods, so each needs a definition here for its callers
// to link, even an empty one.
void GameAnalyzer::RecordSend(const proto::Msg& msg) {}
void GameAnalyzer::RecordReceive(const proto::Msg& msg) {}
void GameAnalyzer::RecordWhistleUsed() {}
void GameAnalyzer::RecordItemUsed(const response::ItemState& itemState) {}
void GameAnalyzer::SendRunReport() {}

}  // namespace racer::progression
