#include "updates/app_cfg.h"

namespace velkor {

IniFile app_cfg() { return {user_files(), "app.cfg"}; }

}  // namespace velkor
