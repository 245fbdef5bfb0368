/*
 * Encodes small pictures in memory, requests them as textures by name, and checks the state of
 * loading, what a drawn quad shows and what the card still holds. Decoding runs in the background
 * and is brought to its end with finish_background_work; prepare_graphics then hands pixels to the
 * card, called by frames or by the draw inside shown. Texture limits and the card-away state
 * belong to no fixture object, so a test that changes them needs them put back.
 */
#include "engine/base/time.h"
#include "engine/base/workers.h"
#include "engine/render/astc.h"
#include "engine/render/card_pixels.h"
#include "engine/render/card_texture.h"
#include "world.h"

#include <SDL.h>

namespace engine {
namespace {

class TextureTest : public WorldTest {
protected:
    // The default limits return here, in the destructor, so that a test which fails halfway can't
    // leave its small limit to the next one.
    ~TextureTest() override { set_texture_limits({}); }

    static Image filled(int width, int height, Color color) {
        Image image(width, height);
        for (int i = 0; i < width * height; ++i) {
            image.set(i % width, i / width, color);
        }
        return image;
    }
    // A picture file of that name in memory.
    static TexturePtr load(const std::string& name, const std::string& bytes, TextureOptions options = {}) {
        // The loader captures its own copy of the bytes, because it may be called after the
        // caller's string is gone.
        return load_texture(name, [bytes] { return std::optional(bytes); }, options);
    }
    // So many frames of handing over.
    static void frames(int count) {
        for (int i = 0; i < count; ++i) {
            step_clock(1.0 / 60);
            prepare_graphics();
        }
    }
    Color shown(const TexturePtr& texture) {
        MaterialPtr material = plain({1, 1, 1});
        material->base_texture = texture;
        // The quad has to stay in scope until the picture is drawn. It takes 4 of the 10 units of
        // the view's height, so the middle pixel lies well inside it.
        MeshInstance thing = quad(material);
        return middle();
    }
};

constexpr Color ORANGE{1, 0.6f, 0.2f};

TEST_F(TextureTest, is_decoded_in_the_background_and_shown_when_it_is_there) {
    std::string png = encode_png(filled(8, 4, ORANGE));
    TexturePtr texture = load("orange", png, TextureOptions::surface());
    EXPECT_FALSE(texture->ready());
    EXPECT_EQ(texture, load("orange", png, TextureOptions::surface()));
    // What is not there yet isn't drawn, instead of flashing white.
    expect_color(shown(texture), {0, 0, 0});
    finish_background_work();
    expect_color(shown(texture), ORANGE);
    EXPECT_EQ(texture->size(), Vec2(8, 4));
    // However it was meant to be read, the 3D world shows the colours of the file.
    for (TextureUse use : {TextureUse::PICTURE, TextureUse::VALUES}) {
        TexturePtr other = load("orange", png, {.use = use});
        finish_background_work();
        expect_color(shown(other), ORANGE);
    }
}

TEST_F(TextureTest, large_ones_take_several_frames) {
    TexturePtr texture = load("large", encode_png(filled(1024, 1024, ORANGE)));
    finish_background_work();
    // At four bytes a pixel this is 1024 * 1024 * 4 = 4194304 bytes; one handover isn't enough for
    // them, the second completes it.
    frames(1);
    EXPECT_FALSE(texture->ready());
    frames(1);
    EXPECT_TRUE(texture->ready());
}

// There the system keeps the card to itself: nobody may wait for it, and what it is told is lost.
TEST_F(TextureTest, in_the_background_nobody_needs_the_card) {
    TexturePtr texture = load("away", encode_png(filled(8, 4, ORANGE)));
    set_card_away(true);
    finish_background_work();
    EXPECT_TRUE(texture->ready());
    set_card_away(false);
    expect_color(shown(texture), ORANGE);

    GLuint name = card_name(*texture);
    SDL_Window* screen = SDL_GL_GetCurrentWindow();
    SDL_GLContext context = SDL_GL_GetCurrentContext();
    // Without a current context the release can't reach the card, so the name outlives the texture
    // until the next prepare_graphics. The context must be back before glIsTexture, which needs
    // one itself.
    SDL_GL_MakeCurrent(screen, nullptr);
    texture.reset();
    SDL_GL_MakeCurrent(screen, context);
    EXPECT_TRUE(glIsTexture(name));
    prepare_graphics();
    EXPECT_FALSE(glIsTexture(name));
}

TEST_F(TextureTest, broken_files_fail_and_are_drawn_white) {
    TexturePtr texture = load("broken", "no picture");
    TexturePtr missing = load_texture("no/such/file.webp");
    finish_background_work();
    EXPECT_TRUE(texture->failed());
    EXPECT_TRUE(missing->failed());
    EXPECT_EQ(missing->size(), Vec2());
    expect_color(shown(texture), {1, 1, 1});
}

TEST_F(TextureTest, what_was_not_drawn_for_longest_goes_first_and_comes_back) {
    std::vector<TexturePtr> textures;
    for (int i = 0; i < 4; ++i) {
        textures.push_back(load("part" + std::to_string(i), encode_png(filled(256, 256, ORANGE))));
    }
    finish_background_work();
    frames(1);
    size_t each = texture_memory().used / 4;
    EXPECT_GE(each, size_t(256 * 256 * 4));
    for (int i = 0; i < 10; ++i) {
        frames(1);
        // Asking for the name counts as use: 0 and 3 are touched in ten frames, 1 and 2 are not.
        card_name(*textures[0]);
        card_name(*textures[3]);
    }
    frames(6);
    // Room for two and a half of four equal textures, so two must go. As 0 and 3 are expected to
    // stay, the untouched ones are what is left to drop.
    set_texture_limits({.memory = each * 5 / 2});
    frames(1);
    EXPECT_LE(texture_memory().used, each * 5 / 2);
    EXPECT_TRUE(card_name(*textures[0]));
    EXPECT_TRUE(card_name(*textures[3]));
    EXPECT_FALSE(card_name(*textures[1]));
    finish_background_work();
    frames(1);
    EXPECT_TRUE(card_name(*textures[1]));
}

TEST_F(TextureTest, pixels_can_be_read_back_and_replaced) {
    TexturePtr texture = make_texture(filled(2, 2, {1, 0, 0}), TextureOptions::surface());
    expect_color(shown(texture), {1, 0, 0});
    Image next = *texture->image();
    EXPECT_EQ(next.pixels, filled(2, 2, {1, 0, 0}).pixels);
    texture->update(scaled(filled(1, 1, {0, 0, 1}), 4, 4));
    expect_color(shown(texture), {0, 0, 1});
    EXPECT_EQ(texture->size(), Vec2(4, 4));
}

TEST_F(TextureTest, cut_outs_have_no_dark_seam) {
    Image leaf(4, 4);
    leaf.set(1, 1, ORANGE);
    leaf.set(2, 1, ORANGE);
    MaterialPtr material = plain({1, 1, 1});
    material->transparency = Transparency::BLEND;
    material->base_texture = make_texture(leaf, TextureOptions::surface(Filter::SMOOTH));
    // The view is as high as it is far away, 11 units at the back quad, so its 20 units fill the
    // picture. Wherever the smoothed leaf lets it through, orange lies on orange, and a darker
    // pixel can only come from the leaf's edge.
    MeshInstance back = quad(plain(ORANGE), 20, {0, 0, -1}), front = quad(material, 8);
    Image image = draw();
    for (int i = 0; i < 64 * 64; ++i) {
        expect_color(color_at(image, i % 64, i / 64), ORANGE);
    }
}

TEST_F(TextureTest, compressed_ones_look_alike_on_every_card) {
    std::string astc = encode_astc(filled(32, 16, ORANGE), {.surface = true, .effort = 10});
    TexturePtr texture = load("packed", astc, TextureOptions::surface());
    finish_background_work();
    expect_color(shown(texture), ORANGE, 3.f / 255);
    EXPECT_EQ(texture->size(), Vec2(32, 16));

    PixelRules rules{TextureUse::SURFACE, true, true, 16};
    std::optional<CardPixels> kept = pixels_from_file(astc, rules);
    ASSERT_TRUE(kept);
    EXPECT_TRUE(kept->compressed);
    EXPECT_EQ(kept->levels[0].width, 16);
    EXPECT_EQ(kept->levels.size(), 5);
    // The level is 16 x 8 pixels: 16 / 6 rounds up to 3 blocks across and 8 / 6 to 2 down, hence
    // 96 bytes.
    EXPECT_EQ(kept->levels[0].size, 3 * 2 * 16) << "as the card counts: blocks of 6 x 6 pixels and 16 bytes";
    rules.astc = false;
    rules.largest = 2048;
    std::optional<CardPixels> unpacked = pixels_from_file(astc, rules);
    ASSERT_TRUE(unpacked);
    EXPECT_FALSE(unpacked->compressed);
    EXPECT_EQ(unpacked->levels[0].width, 16);
    EXPECT_EQ(unpacked->source_size, Vec2(32, 16));

    // Whatever part of a file arrives, reading ends well.
    for (size_t size = 0; size < astc.size(); size += 7) {
        // The result is not checked, since a cut file may or may not give pixels; what counts is
        // that the call returns.
        pixels_from_file(astc.substr(0, size), rules);
    }
    std::string huge = astc;
    // In the header of an ASTC file these are the high bytes of the three-byte width and height,
    // so 0x7f claims over eight million pixels each way.
    huge[9] = huge[12] = '\x7f';
    EXPECT_FALSE(pixels_from_file(huge, rules));
}

}  // namespace
}  // namespace engine
