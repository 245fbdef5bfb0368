#include "engine/base/value.h"
