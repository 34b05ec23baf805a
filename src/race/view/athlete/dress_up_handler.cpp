// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/athlete/dress_up_handler.h"

namespace racer::race {

void DressUpHandler::RefreshDressUp() {}
void DressUpHandler::ClearDressUp() {}

}  // namespace racer::race
