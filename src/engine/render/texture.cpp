/*
 * Keeps textures on the card within a budget of memory and of upload per call. A loaded texture is
 * read and decoded in the background, waits in the library's queue, and is handed over in pieces
 * by upload_textures; until that is complete its name is 0. When memory runs over the limit, idle
 * ones are dropped, and asking for their name loads them again. Textures made from an image keep
 * their pixels and go to the card whole when their name is first asked for. The limits and
 * counters here are shared by all of them without locks.
 */
#include "engine/render/texture.h"

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/base/workers.h"
#include "engine/files/resources.h"
#include "engine/render/card_pixels.h"
#include "engine/render/card_texture.h"
#include "engine/render/graphics.h"

#include <deque>

namespace engine {
namespace {

// 2 MiB for each call of upload_textures. It can be exceeded by part of a row, since rows are
// handed over whole.
constexpr size_t UPLOAD_PER_FRAME = 2 << 20;
// Whatever was drawn so many frames ago may still be on its way to the screen.
constexpr uint64_t FRAMES_IN_USE = 4;

TextureLimits limits;
size_t bytes_on_card = 0;
int textures_waiting = 0;
bool card_is_away = false;

bool has_mipmaps(Filter filter) { return filter == Filter::MIPMAPS || filter == Filter::ANISOTROPIC; }

// The largest side is the smaller of our own limit and what the card can take.
PixelRules rules_for(const TextureOptions& options) {
    return {options.use, has_mipmaps(options.filter), gl::card().astc,
            std::min(limits.largest, gl::card().texture_size)};
}

// Counts the levels down to a longer side of 1: 256 x 64 has 9, from 256 through 128 and so on to
// 1.
int mipmap_count(int width, int height) {
    int count = 1;
    for (int side = std::max(width, height); side > 1; side /= 2) {
        ++count;
    }
    return count;
}

// Works on the texture that is bound, so gl::edit_texture has to come first. Does nothing on a
// card that offers no more than 1.
void set_anisotropy(int wanted) {
    float most = gl::card().anisotropy;
    if (most > 1) {
        constexpr GLenum ANISOTROPY = 0x84FE;
        glTexParameterf(GL_TEXTURE_2D, ANISOTROPY, std::clamp(float(wanted), 1.f, most));
    }
}

void set_sampling(const TextureOptions& options) {
    // Magnifying never uses mipmaps, so this is the filter without them; only the one for
    // minifying may blend between levels.
    GLint near = options.filter == Filter::NEAREST ? GL_NEAREST : GL_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, has_mipmaps(options.filter) ? GL_LINEAR_MIPMAP_LINEAR : near);
    GLint wrap = options.wrap == Wrap::REPEAT ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

// The pixels of one texture on the card, handed over in pieces.
class Storage : gl::Resident {
public:
    explicit Storage(const TextureOptions& options) : _options(options) {}
    ~Storage() { free(); }

    // 0 until everything was handed over.
    GLuint name() {
        if (!_complete) {
            return 0;
        }
        // A changed limit reaches existing textures here, the next time they are asked for.
        // _anisotropy starts at 0 and goes back to it in lost, so a new texture gets its value
        // too.
        if (_options.filter == Filter::ANISOTROPIC && _anisotropy != limits.anisotropy) {
            _anisotropy = limits.anisotropy;
            gl::edit_texture(_name);
            set_anisotropy(_anisotropy);
        }
        return _name;
    }
    bool complete() const { return _complete; }
    size_t size() const { return _size; }

    void begin(const CardPixels& pixels) {
        // The size and levels given to glTexStorage2D can't be changed afterwards, so new pixels
        // need a new texture.
        free();
        const CardPixels::Level& first = pixels.levels[0];
        // The card can make mipmaps only from uncompressed pixels. Compressed ones bring their own
        // levels, and just those are allocated.
        bool makes_mipmaps = !pixels.compressed && has_mipmaps(_options.filter);
        int levels = makes_mipmaps ? mipmap_count(first.width, first.height) : int(pixels.levels.size());
        glGenTextures(1, &_name);
        gl::edit_texture(_name);
        glTexStorage2D(GL_TEXTURE_2D, levels, pixels.format, first.width, first.height);
        set_sampling(_options);
        // A chain of mipmaps may end early.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, levels - 1);
        // Each level has a quarter of the bytes of the one before, and 1 + 1/4 + 1/16 and so on
        // comes to 4/3: 262144 bytes of pixels count as 349525.
        _size = makes_mipmaps ? pixels.bytes.size() * 4 / 3 : pixels.bytes.size();
        bytes_on_card += _size;
        _level = 0;
        _row = 0;
    }

    // Hands over about so many bytes; gives how many it were.
    size_t continue_with(const CardPixels& pixels, size_t budget) {
        // Other textures may have been bound since the last piece. The place to go on from is in
        // _level and _row, so the pixels must be the same ones that begin was given.
        gl::edit_texture(_name);
        size_t done = 0;
        while (done < budget && _level < pixels.levels.size()) {
            const CardPixels::Level& level = pixels.levels[_level];
            // Rounded up: a height of 10 in blocks of 4 makes 3 rows, the last one only partly
            // filled.
            int rows_of_blocks = (level.height + pixels.block_height - 1) / pixels.block_height;
            size_t row_size = level.size / size_t(rows_of_blocks);
            // At least one row, or a row larger than the rest of the budget would never get done.
            // With rows of 4096 bytes and a budget of 10000, first 2 rows go, then 1808 bytes are
            // left and 1 more goes: 12288 in all.
            int rows = int(std::clamp<size_t>((budget - done) / row_size, 1, size_t(rows_of_blocks - _row)));
            hand_over(pixels, level, rows, row_size);
            done += size_t(rows) * row_size;
            _row += rows;
            if (_row == rows_of_blocks) {
                _row = 0;
                ++_level;
            }
        }
        if (_level == pixels.levels.size()) {
            if (!pixels.compressed && has_mipmaps(_options.filter)) {
                // Only now, as the smaller levels are computed from the finished first one.
                glGenerateMipmap(GL_TEXTURE_2D);
            }
            _complete = true;
        }
        gl::check("handing over a texture");
        return done;
    }

    void free() {
        gl::discard(gl::Thing::TEXTURE, _name);
        lost();
    }

private:
    // Only resets what is remembered here; free discards the texture itself beforehand. With _size
    // at 0, a second call takes nothing more off bytes_on_card.
    void lost() override {
        bytes_on_card -= _size;
        _size = 0;
        _name = 0;
        _complete = false;
        _anisotropy = 0;
    }

    void hand_over(const CardPixels& pixels, const CardPixels::Level& level, int rows, size_t row_size) {
        int top = _row * pixels.block_height;
        // The last row of blocks may reach past the level: at a height of 10 in blocks of 4, the
        // row that starts at 8 hands over 2 lines.
        int height = std::min(rows * pixels.block_height, level.height - top);
        const uint8_t* from = pixels.bytes.data() + level.at + size_t(_row) * row_size;
        if (pixels.compressed) {
            glCompressedTexSubImage2D(GL_TEXTURE_2D, GLint(_level), 0, top, level.width, height, pixels.format,
                                      GLsizei(size_t(rows) * row_size), from);
        } else {
            glTexSubImage2D(GL_TEXTURE_2D, GLint(_level), 0, top, level.width, height, GL_RGBA, GL_UNSIGNED_BYTE, from);
        }
    }

    TextureOptions _options;
    GLuint _name = 0;
    size_t _size = 0;
    size_t _level = 0;
    int _row = 0;  // of blocks
    int _anisotropy = 0;
    bool _complete = false;
};

class ImageTexture final : public CardTexture {
public:
    ImageTexture(Image image, const TextureOptions& options)
        : _image(std::move(image)), _options(options), _storage(options) {}

    Vec2 size() const override { return {float(_image.width), float(_image.height)}; }
    bool ready() const override { return !_image.empty(); }
    bool failed() const override { return false; }
    const std::string& path() const override { return _path; }
    const TextureOptions& options() const override { return _options; }
    const Image* image() const override { return &_image; }

    void update(Image image) override {
        _image = std::move(image);
        // The next call of name uploads the new image. The revision tells those who made a copy
        // that it is out of date.
        _storage.free();
        ++_revision;
    }
    uint32_t revision() const override { return _revision; }

    GLuint name() override {
        // Handed over in one go, whatever the budget per frame. An empty image never gets a name
        // other than 0.
        if (!_storage.complete() && !_image.empty()) {
            CardPixels pixels = pixels_from_image(_image, rules_for(_options));
            _storage.begin(pixels);
            _storage.continue_with(pixels, SIZE_MAX);
        }
        return _storage.name();
    }

private:
    Image _image;
    TextureOptions _options;
    Storage _storage;
    std::string _path;
    uint32_t _revision = 0;
};

class LoadedTexture final : public CardTexture, public std::enable_shared_from_this<LoadedTexture> {
public:
    LoadedTexture(std::string key, std::string_view path, ReadPicture read, const TextureOptions& options)
        : _key(std::move(key)), _path(path), _read(std::move(read)), _options(options), _storage(options) {}
    ~LoadedTexture() override;

    Vec2 size() const override { return _size; }
    // Once uploaded, it counts as ready even after its storage was dropped. While the card is
    // away, decoded pixels are enough.
    bool ready() const override { return _was_ready || (card_is_away && _pixels); }
    bool failed() const override { return _failed; }
    const std::string& path() const override { return _path; }
    const TextureOptions& options() const override { return _options; }
    const Image* image() const override { return nullptr; }
    void update(Image) override { log_warn("a texture that was loaded can't be changed: " + _path); }

    GLuint name() override {
        // Asking for the name counts as drawing; this is what keeps a texture from becoming idle.
        // A dropped one is loaded again here and gives 0 until it is back.
        _last_drawn = frame_number();
        if (!_storage.complete()) {
            load();
        }
        return _storage.name();
    }

    void load();
    // Hands over about so many bytes and takes them off the budget; true when all is done.
    bool upload(size_t& budget);
    void drop() { _storage.free(); }

    size_t bytes() const { return _storage.size(); }
    // Drawn last in frame 10, it is idle from frame 15 on.
    bool idle() const { return _storage.complete() && _last_drawn + FRAMES_IN_USE < frame_number(); }
    uint64_t last_drawn() const { return _last_drawn; }
    // Whether it is worth looking again: files only appear when a pack is mounted.
    bool may_exist_now() const { return _mounts != resources().mounts(); }

private:
    void decoded(std::optional<CardPixels> pixels);

    std::string _key;
    std::string _path;
    ReadPicture _read;
    TextureOptions _options;
    Storage _storage;
    std::optional<CardPixels> _pixels;  // until the card has them
    Vec2 _size;
    uint64_t _last_drawn = 0;
    int _mounts = 0;
    // From load until the last byte is on the card or decoding failed. Just as long, the texture
    // is counted in textures_waiting.
    bool _loading = false;
    bool _was_ready = false;
    bool _failed = false;
};

// All textures that were loaded from somewhere.
class Library {
public:
    TexturePtr load(std::string_view path, ReadPicture read, const TextureOptions& options) {
        std::string key(path);
        // The same path with other options is a texture of its own. The reader is not part of the
        // key: a second call with the same name and options gets the first texture, and its own
        // reader is not used.
        key += {'\n', char(options.filter), char(options.wrap), char(options.use)};
        std::weak_ptr<LoadedTexture>& known = _textures[key];
        std::shared_ptr<LoadedTexture> texture = known.lock();
        // A failed texture is replaced, not revived: those who hold the old one keep it.
        if (!texture || (texture->failed() && texture->may_exist_now())) {
            texture = std::make_shared<LoadedTexture>(key, path, std::move(read), options);
            known = texture;
            // Not in the constructor, because weak_from_this only works once a shared pointer owns
            // the texture.
            texture->load();
        }
        return texture;
    }

    void queue(const std::shared_ptr<LoadedTexture>& texture) { _queue.push_back(texture); }

    void upload() {
        size_t budget = UPLOAD_PER_FRAME;
        while (budget > 0 && !_queue.empty()) {
            // A texture stays at the front until it is complete, so 5 MiB of pixels take three
            // calls. What is left of the budget goes to the next one. Those that nobody holds any
            // more cost nothing.
            std::shared_ptr<LoadedTexture> texture = _queue.front().lock();
            if (!texture || texture->upload(budget)) {
                _queue.pop_front();
            }
        }
        if (bytes_on_card > limits.memory) {
            make_room(limits.memory);
        }
    }

    // What was drawn least recently goes first, until no more than that is left.
    void make_room(size_t most) {
        // Only idle loaded textures can go. Those made from images count in bytes_on_card but are
        // not in this list, so the total may stay above the limit.
        std::vector<std::shared_ptr<LoadedTexture>> idle;
        for (auto& [key, known] : _textures) {
            std::shared_ptr<LoadedTexture> texture = known.lock();
            if (texture && texture->idle()) {
                idle.push_back(std::move(texture));
            }
        }
        std::sort(idle.begin(), idle.end(), [](auto& a, auto& b) { return a->last_drawn() < b->last_drawn(); });
        for (auto& texture : idle) {
            if (bytes_on_card <= most) {
                return;
            }
            texture->drop();
        }
    }

    void forget(const std::string& key) {
        auto known = _textures.find(key);
        // By now the key may belong to a newer texture that took the place of a failed one; that
        // entry has to stay.
        if (known != _textures.end() && known->second.expired()) {
            _textures.erase(known);
        }
    }

private:
    std::unordered_map<std::string, std::weak_ptr<LoadedTexture>> _textures;
    std::deque<std::weak_ptr<LoadedTexture>> _queue;
};

// Never freed: textures may be held by other things that live until the program ends.
Library& library() {
    static Library& library = *new Library;
    return library;
}

LoadedTexture::~LoadedTexture() {
    // Its load will find nobody to report to, so the count is put right here.
    if (_loading) {
        --textures_waiting;
    }
    library().forget(_key);
}

void LoadedTexture::load() {
    if (_loading || _failed) {
        return;
    }
    _loading = true;
    ++textures_waiting;
    _mounts = resources().mounts();
    // Work in the background holds only a weak pointer and so doesn't keep an unwanted texture
    // alive. The reader is copied, as it is needed again after a drop, and the rules are worked
    // out here, before the work leaves this thread.
    std::weak_ptr<LoadedTexture> self = weak_from_this();
    run_in_background(
        [self, read = _read, rules = rules_for(_options)]() -> std::optional<CardPixels> {
            // Nobody wants it any more.
            if (self.expired()) {
                return std::nullopt;
            }
            std::optional<std::string> bytes = read();
            return bytes ? pixels_from_file(*bytes, rules) : std::nullopt;
        },
        [self](std::optional<CardPixels> pixels) {
            if (auto texture = self.lock()) {
                texture->decoded(std::move(pixels));
            }
        });
}

void LoadedTexture::decoded(std::optional<CardPixels> pixels) {
    if (!pixels) {
        log_warn("no picture: " + _path);
        // From now on load does nothing for this texture; only a new request to the library can
        // try again.
        _failed = true;
        _loading = false;
        --textures_waiting;
        return;
    }
    _pixels = std::move(pixels);
    _size = _pixels->source_size;
    // Brings the storage's size to 0, by which upload knows that it has to begin with these
    // pixels. _loading stays set while they wait in the queue, so drawing doesn't start a second
    // load.
    _storage.free();
    library().queue(shared_from_this());
}

bool LoadedTexture::upload(size_t& budget) {
    // Not begun yet, or lost between two pieces: then it starts over from the first row, which
    // works because _pixels is kept until the end.
    if (_storage.size() == 0) {
        _storage.begin(*_pixels);
    }
    // A piece may be larger than the budget, and an unsigned number would wrap around below 0.
    budget -= std::min(budget, _storage.continue_with(*_pixels, budget));
    if (!_storage.complete()) {
        return false;
    }
    // From here on the pixels are only on the card; after a drop they are read and decoded anew.
    _pixels.reset();
    _last_drawn = frame_number();
    _was_ready = true;
    _loading = false;
    --textures_waiting;
    return true;
}

}  // namespace

TexturePtr load_texture(std::string_view path, TextureOptions options) {
    // The path is only a view and reading happens later, so the reader keeps its own copy.
    return library().load(path, [name = std::string(path)] { return resources().read_bytes(name); }, options);
}

TexturePtr load_texture(std::string_view name, ReadPicture read, TextureOptions options) {
    return library().load(name, std::move(read), options);
}

TexturePtr make_texture(Image image, TextureOptions options) {
    return std::make_shared<ImageTexture>(std::move(image), options);
}

void upload_textures() { library().upload(); }
void set_card_away(bool away) { card_is_away = away; }
// Takes effect bit by bit: memory at the next upload, anisotropy when a name is next asked for,
// the largest size only for pixels prepared from now on.
void set_texture_limits(const TextureLimits& wanted) { limits = wanted; }
void drop_idle_textures() { library().make_room(0); }
TextureMemory texture_memory() { return {bytes_on_card, textures_waiting}; }

}  // namespace engine
