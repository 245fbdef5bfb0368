// Other ways to sign in, and the way to the game's community. What there is comes from the service; without an answer
// there is nothing.
//
//     social.load_social();
//     social.picked.connect(life, [this](const std::string& provider) { sign_in_with(provider); });
#pragma once

#include "engine/net/http_request.h"
#include "engine/ui/containers.h"

#include <string>

namespace velkor {

using namespace engine;

class SocialPanel final : public Container {
public:
    SocialPanel();

    Event<const std::string&> picked;  // "google" or "facebook"
    Event<> changed;

    // Asks the service, unless the answer is there already. It is asked again a few times when it doesn't answer.
    void load_social();
    // With that answer.
    void build(const Value& answer);
    bool empty() const { return _rows->children().empty(); }

protected:
    void draw(Canvas& canvas) override;

private:
    Task<> ask();
    void add_providers(const List& providers);
    void add_divider(const char* words);
    void add_community(const Value& community);

    Column* _rows;
    HttpRequest _request;
    Life _asking;
    int _failures = 0;
};

}  // namespace velkor
