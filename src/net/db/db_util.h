#pragma once

namespace racer::net {

// Brings the tables of older versions up to date.
struct DBUtil {
  // After each opening of a database, with the app's version code.
  static void CheckUpgrade(int versionCode);
};

}  // namespace racer::net
