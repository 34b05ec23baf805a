#pragma once

// pb::MailSync is short for a message of the main socket. Its fields need "proto/<schema>.pb.h",
// which belongs into .cpp files.
namespace server_api_params {
class GeneralMsgData;
class Req;
class Resp;
enum TopicType : int;
}  // namespace server_api_params

namespace google::protobuf {
class MessageLite;
}

namespace racer {
namespace pb = server_api_params;
}
