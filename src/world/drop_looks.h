// What a thing on the ground looks like: a pile of coins, a model or the item's icon, with its name and a gleam.
//
//     looks.show_item(node, item, font);
//     looks.show_money(node, 1250, font);
#pragma once

#include "engine/scene/mesh_node.h"
#include "engine/scene/sprite_node.h"
#include "engine/text/font.h"
#include "items/id.h"
#include "models/model_shelf.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {

class DropLooks {
public:
    DropLooks();

    // All of it hangs in the node, which stands where the thing lies.
    // Where an effect plays, nothing but the name is added.
    void show_item(Node3D& drop, Id item, const FontPtr& font, bool name_only);
    void show_money(Node3D& drop, int64_t amount, const FontPtr& font);

private:
    // Null when there is none for such an amount.
    MeshPtr coin_pile(int64_t amount);
    void add_gleam(Node3D& drop, const MaterialPtr& color) const;
    // As soon as it is loaded. The icon makes room for it.
    Task<> add_model(Ref<Node3D> drop, Ref<SpriteNode> icon, std::string path);

    ModelShelf _shelf;
    std::optional<std::vector<MeshPtr>> _coin_piles;  // the smallest first; read when the first money drops
    MeshPtr _square;
    MaterialPtr _item_gleam, _money_gleam;
};

}  // namespace velkor
