// Asks the system's name service for the addresses of a host, without ever holding up the frame.
//
// IPv4 and IPv6 are asked for apart, because some routers never answer for the one: whoever wants both at once waits
// for it with the other in his hands.
#pragma once

#include <boost/asio/ip/tcp.hpp>

#include <functional>
#include <string>
#include <vector>

namespace engine {

using Places = std::vector<boost::asio::ip::tcp::endpoint>;

// `found` is called on the main thread once for each of the two, with nothing where there is none.
void look_up(const std::string& host, int port, std::function<void(const Places& places, bool last)> found);

}  // namespace engine
