// What time it is at the server. All that ends at a moment ends by its clock: events, rents, bonuses. The device's own
// may be wrong, or be put right while one plays.
//
//     if (double(end) > server_time()) label.set_text(TimeLeft(double(end) - server_time()).text());
//
// Until a server has said something, it is the device's time.
#pragma once

#include "engine/base/time.h"

namespace engine {
struct HttpAnswer;
}

namespace velkor {

// Seconds since 1970. Also for an earlier moment of `unix_time()`.
double server_time(double at = engine::unix_time());

// What an answer or a message says that it is now. One that is far behind the others doesn't count: it lay in wait
// while the program slept.
void hear_server_time(double unix_seconds);
// What was heard so far counts no more.
void forget_server_time();
// The date of the answer to a sign-in, with which all of this begins anew.
void begin_server_time(const engine::HttpAnswer& sign_in);

}  // namespace velkor
