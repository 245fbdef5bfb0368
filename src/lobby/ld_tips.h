// Advice for those who wait.
#pragma once

#include <string>

namespace velkor {

std::string random_tip();

}  // namespace velkor
