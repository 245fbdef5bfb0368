#include "launcher/code_facts.h"

namespace velkor {

using namespace engine;

Record code_facts(const Value& entry) {
    return {{"cv", integer(entry, "cv")},
            {"apk_min", integer(entry, "apk_min")},
            {"apk_max", integer(entry, "apk_max", -1)},
            {"play", truth(entry, "play")}};
}

}  // namespace velkor
