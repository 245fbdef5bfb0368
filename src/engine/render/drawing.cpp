/*
 * Lends drawings their memory and takes it back. A drawing gets its data on the first fresh_data()
 * and empties the same data on later ones; when it lets go, the deleter returns them to a shared
 * stock, from which the next new drawing is served.
 */
#include "engine/render/drawing_data.h"
#include "engine/render/sheet.h"

namespace engine {
namespace {

// Windows are rebuilt all the time: the memory of old drawings goes to new ones.
class SpareData {
public:
    std::unique_ptr<DrawingData> take() {
        if (_spare.empty()) {
            return std::make_unique<DrawingData>();
        }
        std::unique_ptr<DrawingData> data = std::move(_spare.back());
        _spare.pop_back();
        return data;
    }

    void give(DrawingData* data) {
        // Both bounds limit what lies idle: at most 500 sets, none with room for 2000 letters or
        // more. What is not kept is freed when `old` goes.
        constexpr size_t MOST = 500, MOST_LETTERS = 2000;
        std::unique_ptr<DrawingData> old(data);
        if (_spare.size() < MOST && old->letters.capacity() < MOST_LETTERS) {
            old->clear();
            _spare.push_back(std::move(old));
        }
    }

private:
    std::vector<std::unique_ptr<DrawingData>> _spare;
};

SpareData& spare_data() {
    // Never freed: drawings may go later than it would.
    static SpareData& spare = *new SpareData;
    return spare;
}

}  // namespace

// Vectors keep their capacity when cleared, which is what makes reuse worthwhile.
void DrawingData::clear() {
    steps.clear();
    letters.clear();
    texts.clear();
    boxes.clear();
    quads.clear();
    pictures.clear();
    effects.clear();
    placements.clear();
}

Drawing::Drawing() = default;
Drawing::~Drawing() = default;
Drawing::Drawing(Drawing&&) noexcept = default;
Drawing& Drawing::operator=(Drawing&&) noexcept = default;

bool Drawing::empty() const { return !_data || _data->steps.empty(); }
void Drawing::clear() { _data.reset(); }

DrawingData& Drawing::fresh_data() {
    if (_data) {
        _data->clear();
    } else {
        _data = {spare_data().take().release(), [](DrawingData* data) { spare_data().give(data); }};
    }
    return *_data;
}

}  // namespace engine
