#pragma once

#include <boost/asio/ip/tcp.hpp>

#include "server/http/ClientSocket.h"

struct IncomingRequest;

/// Answers a request for a WebSocket. `opened` runs once the socket is open; it does not run for a client that has gone
/// meanwhile. A request that does not ask for a WebSocket gets the status 400.
void AcceptSocket(boost::asio::ip::tcp::socket connection, const IncomingRequest& request,
                  std::function<void(std::shared_ptr<ClientSocket>)> opened);
