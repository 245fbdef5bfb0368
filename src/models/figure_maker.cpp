/*
 * Builds a figure when a look is new, or when the number of mounts has changed while parts were
 * lacking.
 */
#include "models/figure_maker.h"

#include "engine/files/resources.h"
#include "models/pc_model.h"

namespace velkor {

void FigureMaker::dress(const Look& look) {
    _look = look;
    _is_new = true;
}

std::optional<Own<Node3D>> FigureMaker::made() {
    bool may_be_better = !_lacks.empty() && _mounts != resources().mounts();
    if ((!_is_new && !may_be_better) || !pc_model().ready(_look)) {
        return std::nullopt;
    }
    // Noted even if the figure is thrown away below, or it would be built again in each frame.
    _mounts = resources().mounts();
    Own<Node3D> figure = pc_model().build(_look);
    std::vector<std::string> lacked = std::exchange(_lacks, {});
    if (figure) {
        _lacks = pc_model().last_pending();
    }
    if (!std::exchange(_is_new, false) && _lacks == lacked) {
        return std::nullopt;  // the pack was for somebody else
    }
    return figure;
}

}  // namespace velkor
