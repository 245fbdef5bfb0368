// The page /practice, for the browser and for curl: who is here, and all that can be done to them.
//
//     curl -k 'https://localhost:8443/practice/trouble?who=lom&delay=0.5'
//     curl -k 'https://localhost:8443/practice/close?who=lom&code=4007'
//     curl -k -G https://localhost:8443/practice/say -d who=lom --data-urlencode 'm={"t":"kicked"}'
//     curl -k 'https://localhost:8443/practice/belongings?who=lom'      what the character owns
#pragma once

#include "engine/net/server.h"

namespace gateway {

using namespace engine;

class Gateway;

class Control {
public:
    explicit Control(Gateway& gateway);

private:
    void show(HttpCall& call);
    void set_trouble(HttpCall& call);

    Gateway& _gateway;
};

}  // namespace gateway
