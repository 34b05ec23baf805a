/*
 * Registers report events with handlers that do nothing, so that Route::Find has an action for
 * each of them, and that action returns true without parsing the message.
 */
#include "server/route.h"

// Reports that need no answer.
namespace racer::server {
namespace {

const Route reports[] = {{Events::ReportPageOpen, +[](Player&) {}},
                         {Events::ReportPrivacyClick, +[](Player&) {}},
                         {Events::ReportPrivacyCheck, +[](Player&) {}},
                         {Events::ReportPrivacyCheckService, +[](Player&) {}},
                         {Events::ReportNetworkStatus, +[](Player&) {}},
                         {Events::ReportHotUpdateDlBuild, +[](Player&) {}},
                         {Events::ReportHotUpdateDlAsset, +[](Player&) {}}};

}  // namespace
}  // namespace racer::server
