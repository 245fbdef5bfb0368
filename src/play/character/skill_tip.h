// What is said about a skill.
//
//     for (const TipLine& line : sk_tip_lines(tree, "0,1")) add_text(body, line.text, Sizes::SMALL, line.color);
#pragma once

#include "items/tip_line.h"
#include "play/character/skill_tree.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor {

// None for an unknown skill.
std::vector<TipLine> sk_tip_lines(const SkillTree& tree, std::string_view key);

}  // namespace velkor
