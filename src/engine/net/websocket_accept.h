// The server's side of a web socket.
#pragma once

#include "engine/net/tls_stream.h"
#include "engine/net/websocket.h"

namespace engine {

// `request` is the whole head of the HTTP request that asked for it. The socket opens once the answer is out.
std::unique_ptr<WebSocket> accept_websocket(TlsStream stream, std::string request, const WebSocket::Limits& limits);

}  // namespace engine
