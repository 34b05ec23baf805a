#pragma once

#include <boost/json/object.hpp>
#include <string>

namespace google::protobuf {
class Message;
}

namespace racer::server {

// A file of assets/server, read once.
const boost::json::object& GetServerData(const std::string& file);
// A part of an asset as a message. Its author is told the file, the line and the word that is
// wrong.
void ReadMessage(const std::string& file, const boost::json::value& data,
                 google::protobuf::Message& message);

}  // namespace racer::server
