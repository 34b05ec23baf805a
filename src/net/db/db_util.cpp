#include "net/db/db_util.h"

#include "net/db/db.h"
#include "net/db/local_user.h"

namespace racer::net {
namespace {

void UpgradeV148() {
  DB::AlterTable<LocalUserEx>();
  DB::AlterTable<SelfLocalUser>();
}

struct DBVersion {
  int MinVerCode;
  void (*UpgradeAction)();
};
// These run after each opening of a database, so running them again must be harmless.
constexpr DBVersion versions[] = {{1480, &UpgradeV148}};

}  // namespace

void DBUtil::CheckUpgrade(int versionCode) {
  for (const DBVersion& version : versions) {
    if (version.MinVerCode <= versionCode) version.UpgradeAction();
  }
}

}  // namespace racer::net
