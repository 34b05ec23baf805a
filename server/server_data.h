#pragma once

#include <algorithm>
#include <boost/json/value.hpp>
#include <string>
#include <vector>

#include "engine/data/type_description.h"

namespace google::protobuf {
class Message;
}

// What the files of assets/server say. All that reads them is known before it does, so that their
// authors hear of words that nobody reads.
namespace racer::server {

// A text as an argument of templates.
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

// A file as it stands, read once.
const boost::json::object& GetServerData(const std::string& file);
// A part of one: GetServerData<"clans.json", "teamLimit">().
template <Name File, Name Part>
const boost::json::value& GetServerData() {
  static_cast<void>(&partReader<File, Part>);
  return GetServerData(File.text).at(Part.text);
}
// A part of an asset as a message. Its author is told the file, the line and the word that is
// wrong.
void ReadMessage(const std::string& file, const boost::json::value& data,
                 google::protobuf::Message& message);

// The first word of each file that nobody reads, and all that cannot be read, with file and line.
// Authors are told when the server starts.
std::vector<std::string> FindDataMistakes();

}  // namespace racer::server
