// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/athlete/operate_handler.h"

namespace racer::race {

void OperateHandler::OperateToAttack() {}
void OperateHandler::OperateBeAttack() {}
void OperateHandler::OperateToSlide() {}
void OperateHandler::OperateToSlideEnd() {}
void OperateHandler::OperateToAcc() {}
void OperateHandler::StopAllOperate() {}

}  // namespace racer::race
