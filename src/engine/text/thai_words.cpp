/*
 * Splits Thai letters into words by looking for the cheapest way through them. The list is cut up
 * once; each call of `begins` then puts right some letters typed with look-alike keys and lets a
 * Search fill a table from the last letter to the first, with the best next step and the cost of
 * the rest for places where a word may begin. Reading that table forward gives the borders, which
 * are turned back into places among the typed letters.
 */
#include "engine/text/thai_words.h"

#include "engine/base/text.h"

#include <algorithm>
#include <limits>
#include <span>
#include <tuple>

namespace engine {
namespace {

constexpr char32_t FIRST_LETTER = 0x0E00;

bool between(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

bool is_consonant(char32_t c) { return between(c, U'ก', U'ฮ'); }
bool stands_before(char32_t c) { return between(c, U'เ', U'ไ'); }
// Vowels and signs that are written above, below or behind their consonant.
bool stands_with(char32_t c) {
    // The silencing sign is left out, because `may_begin` and `offer_syllable` have rules of their
    // own for it.
    return between(c, U'ะ', 0x0E3A) || c == U'ๅ' || (between(c, 0x0E47, 0x0E4E) && c != U'์');
}
constexpr char32_t SILENT = U'์', AGAIN = U'ๆ', SHORTENED = U'ฯ';

// What was meant by keys that look alike, and which of the typed letters it was.
struct Meant {
    std::u32string letters;
    std::vector<uint32_t> places;

    explicit Meant(std::u32string_view typed) {
        auto at = [typed](size_t i) { return i < typed.size() ? typed[i] : U'\0'; };
        auto add = [this](char32_t c, size_t place) {
            letters += c;
            places.push_back(uint32_t(place));
        };
        for (size_t i = 0; i < typed.size(); ++i) {
            bool has_tone = between(at(i + 1), U'่', U'๋');
            if (at(i) == U'เ' && at(i + 1) == U'เ') {
                // `i++` hands over the first of the two places and skips the second, so `places`
                // keeps rising.
                add(U'แ', i++);
            } else if (at(i) == U'ํ' && at(i + (has_tone ? 2 : 1)) == U'า') {
                // A tone typed between the two halves goes before the joined vowel: น ํ ้ า at 0
                // to 3 becomes น ้ ำ with the places 0, 1 and 2.
                if (has_tone) {
                    add(at(i + 1), i);
                    ++i;
                }
                add(U'ำ', i++);
            } else {
                add(at(i), i);
            }
        }
    }
};

}  // namespace

// Leaves out the baht sign at 0x0E3F and the digits from 0x0E50 on.
bool is_thai_letter(char32_t c) { return between(c, 0x0E01, 0x0E3A) || between(c, 0x0E40, 0x0E4E); }

ThaiWords::ThaiWords(std::string_view list) {
    std::vector<size_t> ends;
    for (char32_t c : code_points(list)) {
        if (is_thai_letter(c)) {
            // Thai letters become 0x01 to 0x4E, which fits a char and leaves 0 free for "the word
            // is over" in `go_on_with_words`.
            _letters.push_back(char(c - FIRST_LETTER));
        } else if (_letters.size() > (ends.empty() ? 0 : ends.back())) {
            ends.push_back(_letters.size());
        }
    }
    // The views are made only now, since `_letters` may move its block while it grows. Moving a
    // whole ThaiWords keeps the block, so they stay valid.
    for (size_t begin = 0; size_t end : ends) {
        _words.emplace_back(&_letters[begin], end - begin);
        begin = end;
    }
}

// The way from the end to the begin that leaves the fewest letters unknown, and then has the fewest words.
class ThaiWords::Search {
public:
    Search(const ThaiWords& list, std::u32string_view letters)
        : _list(list), _letters(letters), _steps(letters.size() + 1), _ends(letters.size() + 1) {
        _steps.back() = {0, 0, KNOWN, 0};
        for (size_t i = letters.size(); i-- > 0;) {
            // Where the run of equal letters ends: กาาา gives 1, 4, 4, 4.
            _ends[i] = at(i) == at(i + 1) ? _ends[i + 1] : i + 1;
            // The first place needs a step whatever stands there, and `may_begin` would read the
            // letter before it.
            if (i == 0 || may_begin(i)) {
                go_on_with_words(i);
                go_on_with_syllable(i);
                go_on_somehow(i);
            }
        }
    }

    // Place 0 is never in the result, nor is a border that touches unreadable letters. Syllables
    // in a row count as one name, unless the list is empty: then the borders between them are
    // reported.
    std::vector<uint32_t> begins() const {
        std::vector<uint32_t> all;
        Kind before = NOTHING;
        for (uint32_t i = 0; i < _letters.size(); i = _steps[i].next) {
            Kind kind = _steps[i].kind;
            bool is_name = before == SYLLABLE && kind == SYLLABLE && !_list._words.empty();
            if (before != NOTHING && kind != NOTHING && !is_name) {
                all.push_back(i);
            }
            before = kind;
        }
        return all;
    }

private:
    // What is better comes first.
    enum Kind : uint8_t { KNOWN, SYLLABLE, NOTHING };
    struct Step {
        uint32_t unknown = std::numeric_limits<uint32_t>::max();
        uint32_t words = 0;
        Kind kind = NOTHING;
        uint32_t next = 0;
    };

    char32_t at(size_t i) const { return i < _letters.size() ? _letters[i] : U'\0'; }
    bool may_begin(size_t i) const {
        // A silenced letter belongs to what comes before it. In การ์ด nothing begins at ร, so a
        // listed กา can't end there.
        return !stands_with(at(i)) && !stands_before(at(i - 1)) && at(i) != AGAIN && at(i) != SHORTENED &&
               at(i + 1) != SILENT && at(i) != SILENT;
    }

    void offer(size_t from, size_t next, uint32_t unknown, Kind kind) {
        if (next < _letters.size() && !may_begin(next)) {
            return;
        }
        // This step is finished already, because the table is filled from the end and
        // `go_on_somehow` finds a way on from each place that may begin.
        const Step& rest = _steps[next];
        Step step{rest.unknown + unknown, rest.words + 1, kind, uint32_t(next)};
        // One unknown letter weighs more than any number of words. The minus makes the longer step
        // win when all else is equal.
        auto rank = [](const Step& s) { return std::tuple(s.unknown, s.words, s.kind, -int64_t(s.next)); };
        if (rank(step) < rank(_steps[from])) {
            _steps[from] = step;
        }
    }

    // Signs that say a word again or shorten it belong to it. So does a last letter that somebody drew ouuuut.
    void go_on_after(size_t from, size_t next, uint32_t unknown, Kind kind) {
        while (at(next) == AGAIN || at(next) == SHORTENED) {
            ++next;
        }
        offer(from, next, unknown, kind);
        // It takes three of a letter: if the word ends with the one at 2, `next` is 3, and a run
        // up to 5 passes the test while one up to 4 doesn't.
        if (_ends[next - 1] > next + 1) {
            offer(from, _ends[next - 1], unknown, kind);
        }
    }

    // Narrows the sorted list by one letter a round. The words left share their first n letters,
    // so they are in order by the next one too, and a word that is over sorts first. So a full
    // match stands at the front: การ offers a listed กา and then การ itself.
    void go_on_with_words(size_t from) {
        std::span<const std::string_view> words = _list._words;
        for (size_t n = 0; !words.empty() && from + n < _letters.size(); ++n) {
            auto letter = [n](std::string_view word) { return n < word.size() ? word[n] : '\0'; };
            auto fitting = std::ranges::equal_range(words, char(at(from + n) - FIRST_LETTER), {}, letter);
            words = {fitting.begin(), fitting.end()};
            if (!words.empty() && words.front().size() == n + 1) {
                go_on_after(from, from + n + 1, 0, KNOWN);
            }
        }
    }

    // A letter that ends a syllable: it has no vowel of its own.
    bool closes(size_t i) const { return is_consonant(at(i)) && !stands_with(at(i + 1)) && at(i + 1) != SILENT; }

    // Tries a vowel written in front, a consonant, perhaps a second one, the signs, and up to two
    // closing letters, and offers each length that can be spoken: กรุง gives กรุ and กรุง.
    void go_on_with_syllable(size_t from) {
        bool speaks = stands_before(at(from));
        size_t end = from + (speaks ? 1 : 0);
        if (!is_consonant(at(end++))) {
            return;
        }
        bool is_double = at(end) == U'ร' || at(end) == U'ล' || at(end) == U'ว';
        // Without a sign behind it, the second consonant is left for the closing letters below.
        end += is_double && stands_with(at(end + 1)) ? 1 : 0;
        for (; stands_with(at(end)); ++end) {
            speaks = true;
        }
        if (speaks) {
            offer_syllable(from, end);
        }
        // Some vowels are written with letters, so one more may follow.
        if (closes(end)) {
            // คน has no written vowel and stops after one closing letter. In กอง the อ can be the
            // vowel, so ง may follow.
            bool is_vowel = speaks || at(end) == U'อ' || at(end) == U'ว' || at(end) == U'ร';
            offer_syllable(from, ++end);
            if (is_vowel && closes(end)) {
                offer_syllable(from, end + 1);
            }
        }
    }

    // With one or two letters behind it that are written and not spoken.
    void offer_syllable(size_t from, size_t end) {
        // After จัน this takes the three characters of ทร์, and after พัน those of ธุ์, where the
        // silenced letter has a vowel sign.
        for (size_t letters = 1; letters <= 2; ++letters) {
            bool has_vowel = stands_with(at(end + letters));
            if (is_consonant(at(end)) && at(end + letters + (has_vowel ? 1 : 0)) == SILENT) {
                end += letters + (has_vowel ? 2 : 1);
                break;
            }
        }
        // The one on top makes fewer, longer syllables win: four letters cost 5 as one syllable
        // and 6 as two.
        go_on_after(from, end, uint32_t(end - from + 1), SYLLABLE);
    }

    // Letters that nobody can read stay with their neighbours.
    void go_on_somehow(size_t from) {
        constexpr uint32_t LAST_CHOICE = 10;
        size_t end = from + 1;
        while (end < _letters.size() && !may_begin(end)) {
            ++end;
        }
        // A lone letter costs 11 here, while a syllable of three letters costs 4.
        offer(from, end, uint32_t(end - from) + LAST_CHOICE, NOTHING);
    }

    const ThaiWords& _list;
    std::u32string_view _letters;
    std::vector<Step> _steps;
    std::vector<size_t> _ends;  // of those that are the same
};

std::vector<uint32_t> ThaiWords::begins(std::u32string_view letters) const {
    // Has to outlive the Search, which only holds a view of its letters.
    Meant meant(letters);
    std::vector<uint32_t> all = Search(*this, meant.letters).begins();
    std::ranges::transform(all, all.begin(), [&meant](uint32_t i) { return meant.places[i]; });
    return all;
}

}  // namespace engine
