/*
 * Builds the sprite sheets of the icons. Each target given to `workshop` hands `make_sheet` its
 * rows of drawing functions; every function draws onto a fresh `Relief`, which is shrunk, checked
 * for a clear margin and copied into its cell. Nothing is shared between icons, so their order
 * matters only for the cell they land in: the index of a row is the row of the sheet, the index
 * within it the column.
 */
#include "assets/icons/icons.h"
#include "assets/kit/webp.h"
#include "assets/kit/workshop.h"

namespace assets {
namespace {

// A sheet is 512 wide, with a cell every 35 of which 34 are the icon. Ours are twice as fine.
constexpr int FINE = 2, CELL = 35 * FINE, ICON = 34 * FINE;

// Nothing may reach the edge: there a picture was cut off.
void check_margin(const Image& icon, const std::string& where) {
    // Walks the four outer lines of the icon at once. Faint alpha up to 60 of 255 is let through,
    // so a soft shadow or glow may fade out there.
    for (int i = 0; i < ICON; ++i) {
        for (const uint8_t* pixel : {icon.at(i, 0), icon.at(i, ICON - 1), icon.at(0, i), icon.at(ICON - 1, i)}) {
            if (pixel[3] > 60) {
                fail(where + " does not fit its cell");
            }
        }
    }
}

void make_sheet(const std::filesystem::path& file, const std::vector<Row>& rows) {
    // 512 * 2 = 1024 pixels hold 14 cells of 70; the 44 left over at the right stay empty.
    Image sheet(512 * FINE, CELL * int(rows.size()));
    for (size_t row = 0; row < rows.size(); ++row) {
        if (rows[row].size() > size_t(sheet.width / CELL)) {
            fail(file.string() + " has no room for all icons of row " + std::to_string(row));
        }
        for (size_t column = 0; column < rows[row].size(); ++column) {
            // Drawn at 2.04 pixels a unit, so 100 units become 204 pixels, three times the 68 of
            // an icon. `picture` needs such a whole multiple and averages 3 by 3 pixels into one.
            Relief icon({100, 100}, float(ICON) * 3 / 100);
            rows[row][column](icon);
            Image small = icon.picture(ICON).image();
            check_margin(small, file.string() + ", icon " + std::to_string(column) + " of row " + std::to_string(row));
            for (int y = 0; y < ICON; ++y) {
                // Copies 68 pixels of 4 bytes into a cell of 70, which leaves a gap of 2 pixels to
                // the next icon on the right and below.
                std::copy_n(small.at(0, y), ICON * 4, sheet.at(int(column) * CELL, int(row) * CELL + y));
            }
        }
    }
    save_webp(file, sheet, 100);
}

}  // namespace
}  // namespace assets

int main(int count, char** words) {
    using namespace assets;
    using Folder = std::filesystem::path;
    return workshop(count, words,
                    {{"gear",
                      [](const Folder& to) {
                          make_sheet(to / "data/itemicon/gear.webp",
                                     {large_weapons(), small_weapons(), clothes(), trinkets(), cuts()});
                      }},
                     {"goods",
                      [](const Folder& to) {
                          make_sheet(to / "data/itemicon/goods.webp",
                                     {supplies(), finds(), companions(), scooter_parts(), brews(), surprises()});
                      }},
                     {"cards", [](const Folder& to) { make_sheet(to / "data/itemicon/cards.webp", cards()); }},
                     {"skills", [](const Folder& to) { make_sheet(to / "ui/skillicon/skills.webp", skills()); }}});
}
