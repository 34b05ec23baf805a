#pragma once

namespace racer::net {

// Upgrades the tables that older versions of the app have created.
struct DBUtil {
  // Call after opening a database, with the app's version code.
  static void CheckUpgrade(int versionCode);
};

}  // namespace racer::net
