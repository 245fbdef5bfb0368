/*
 * Blends two sets of four bone weights into one, adding up the shares of a bone found in both,
 * keeping the four largest and scaling them to a sum of one.
 */
#include "assets/kit/blends.h"

#include <map>

namespace assets {

BoneWeights mix(const BoneWeights& a, const BoneWeights& b, float t) {
    std::map<uint8_t, float> shares;
    for (size_t i = 0; i < 4; ++i) {
        shares[a.binds[i]] += a.weights[i] * (1 - t);
        shares[b.binds[i]] += b.weights[i] * t;
    }
    std::vector<std::pair<float, uint8_t>> order;
    order.reserve(shares.size());
    for (auto [bind, share] : shares) {
        // Negated, so that the ascending sort puts the largest share first; equal shares go by the
        // lower bone number.
        order.emplace_back(-share, bind);
    }
    std::sort(order.begin(), order.end());
    order.resize(std::min<size_t>(4, order.size()));
    float sum = 0;
    for (auto [share, bind] : order) {
        sum -= share;
    }
    BoneWeights result;
    for (size_t i = 0; i < order.size(); ++i) {
        result.binds[i] = order[i].second;
        result.weights[i] = sum > 0 ? -order[i].first / sum : 0;
    }
    return result;
}

}  // namespace assets
