#pragma once

#include <algorithm>
#include <boost/json/value.hpp>
#include <string>
#include <vector>

#include "engine/data/type_description.h"

namespace google::protobuf {
class Message;
}

// Access to the files of assets/server. All code that reads them is registered at startup, so that
// unused members can be reported.
namespace racer::server {

// A string as a template argument.
template <std::size_t Size>
struct Name {
  consteval Name(const char (&name)[Size]) { std::copy_n(name, Size, text); }
  char text[Size];
};

struct DataReader {
  DataReader(const char* file, const char* part);
  DataReader(const char* file, engine::TypeGetter rules);
};
template <Name File, Name Part>
inline const DataReader partReader{File.text, Part.text};

// Returns the content of a file. It is read only once.
const boost::json::object& GetServerData(const std::string& file);
// Returns a member of a file: GetServerData<"clans.json", "teamLimit">().
template <Name File, Name Part>
const boost::json::value& GetServerData() {
  static_cast<void>(&partReader<File, Part>);
  return GetServerData(File.text).at(Part.text);
}
// Converts a part of an asset to a message. Errors name the file, the line and the invalid word.
void ReadMessage(const std::string& file, const boost::json::value& data,
                 google::protobuf::Message& message);

// Returns the errors in all files, with file and line. Of the unused members, only the first in
// each file is reported. The server logs the errors when it starts.
std::vector<std::string> FindDataErrors();

}  // namespace racer::server
