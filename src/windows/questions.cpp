// The questions of WinLayer: each is a dialog.
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/until_gone.h"
#include "windows/win_layer.h"

#include <memory>

namespace velkor {
namespace {

constexpr float WIDTH = 380;

// The first line is the title, what follows stands below it in smaller letters.
std::pair<std::string, std::string> split_title(const std::string& title) {
    size_t end = title.find('\n');
    return end == std::string::npos ? std::pair(title, std::string())
                                    : std::pair(title.substr(0, end), title.substr(end + 1));
}

}  // namespace

Task<> until_gone(Ref<Dialog> dialog) {
    struct GoesAlong {
        Ref<Dialog> dialog;
        ~GoesAlong() {
            if (dialog) {
                dialog->close();
            }
        }
    } asked{std::move(dialog)};
    while (asked.dialog) {
        co_await next_frame();
    }
}

// The uppermost: another may wait below one that came by itself.
void WinLayer::end_question() {
    std::vector<Dialog*> all = _layer->all<Dialog>();
    auto asked = std::ranges::find(all.rbegin(), all.rend(), QUESTION, &Dialog::name);
    if (asked != all.rend()) {
        (*asked)->close();
    }
}

void WinLayer::confirm(std::string title, std::vector<Choice> choices) {
    ask(std::move(title), std::move(choices), false);
}

void WinLayer::confirm_here(std::string title, std::vector<Choice> choices) {
    ask(std::move(title), std::move(choices), true);
}

void WinLayer::ask(std::string title, std::vector<Choice> choices, bool is_here) {
    constexpr size_t A_SCREENFUL = 5;
    std::pair<std::string, std::string> parts = split_title(title);
    dialog({.name = QUESTION,
            .title = std::move(parts.first),
            .build =
                [this, more = std::move(parts.second), choices = std::move(choices)](Column& body) {
                    if (!more.empty()) {
                        add_text(body, more);
                    }
                    // Many are all in view on a phone when they stand in pairs.
                    Control& list = choices.size() > A_SCREENFUL ? static_cast<Control&>(body.add<Grid>(2, 6)) : body;
                    // Among several none is the one that everybody came for.
                    BoxKind kind = choices.size() > 1 ? BoxKind::BTN : BoxKind::MAIN;
                    for (const Choice& choice : choices) {
                        auto choose = [this, act = choice.act] {
                            std::function<void()> chosen = act;  // the button goes with the question
                            end_question();
                            chosen();
                        };
                        auto& button = list.add(UiKit::btn(choice.label, choose, choice.warns ? BoxKind::WARN : kind,
                                                           13, Dialog::BUTTON_HEIGHT));
                        button.set_share(&list == &body ? 0 : 1);
                    }
                },
            .width = WIDTH,
            .title_color = Color{1, 1, 1},
            .is_here = is_here});
}

Task<bool> WinLayer::sure(std::string title, std::string yes, std::function<void(Column&)> show) {
    auto agreed = std::make_shared<bool>(false);
    Ref<Dialog> question = &dialog({.name = QUESTION,
                                    .title = std::move(title),
                                    .build = std::move(show),
                                    .buttons = {{std::move(yes), [agreed] { *agreed = true; }, BoxKind::WARN}},
                                    .width = WIDTH,
                                    .title_color = Color{1, 1, 1}});
    co_await until_gone(question);
    co_return *agreed;
}

Task<std::optional<size_t>> WinLayer::pick(std::string title, std::vector<PickRow> rows) {
    auto picked = std::make_shared<std::optional<size_t>>();
    Ref<Dialog> question = &dialog({.name = QUESTION,
                                    .title = std::move(title),
                                    .build =
                                        [this, picked, rows = std::move(rows)](Column& body) {
                                            for (size_t i = 0; i < rows.size(); ++i) {
                                                const PickRow& row = rows[i];
                                                auto pick_it = [this, picked, i] {
                                                    *picked = i;
                                                    end_question();
                                                };
                                                add_list_row(body, std::to_string(i),
                                                             {.title = row.title,
                                                              .about = row.about,
                                                              .item = row.item,
                                                              .disabled = !row.can,
                                                              .tapped = pick_it});
                                            }
                                        },
                                    .width = 440});
    co_await until_gone(question);
    co_return *picked;
}

Task<std::optional<int64_t>> WinLayer::number(std::string title, NumberForm form) {
    auto told = std::make_shared<std::optional<int64_t>>();
    ask_number(std::move(title), form, [told](int64_t number) { *told = number; });
    co_await until_gone(top_dialog());
    co_return *told;
}

void WinLayer::num_ask(std::string title, int64_t most, std::function<void(int64_t)> tell) {
    ask_number(std::move(title), {.most = most}, std::move(tell));
}

// Low enough to stand above a phone's keyboard as a whole.
void WinLayer::ask_number(std::string title, const NumberForm& form, std::function<void(int64_t)> tell) {
    struct Asked {
        Ref<TextField> field = {};
        Ref<Dialog> dialog = {};
        bool too_many = false;
    };
    auto asked = std::make_shared<Asked>();
    // The question stays when there isn't as much.
    DialogAct answer = [asked, most = form.most, tell = std::move(tell)] {
        int64_t number = whole_number(asked->field->text());
        asked->too_many = most && number > *most;
        if (asked->too_many) {
            asked->dialog->soon();
        } else if (number > 0) {
            tell(number);
        }
        return asked->too_many;
    };
    static int questions = 0;
    // What was typed into the last question is no answer to this one.
    std::string name = "number " + std::to_string(++questions);
    auto build = [asked, form, answer, name](Column& body) {
        if (!form.about.empty()) {
            add_text(body, form.about);
        }
        if (asked->too_many) {
            add_text(body, "มีแค่ " + with_commas(*form.most), Sizes::TEXT, "#ff8a7a"_color);
        }
        auto& input = body.add<TextField>("0");
        asked->field = &input;
        input.name = name;
        input.set_keyboard(Keyboard::NUMBER);
        input.set_font_size(16);
        input.set_least_size({0, Dialog::BUTTON_HEIGHT});
        if (form.start > 0) {
            input.set_text(std::to_string(form.start));
        }
        input.submitted.connect([asked, answer] { asked->dialog->press(answer); });
        std::vector<std::pair<std::string, int64_t>> offers;
        if (form.most) {
            offers = {{format("ทั้งหมด (%s)", with_commas(*form.most)), *form.most},
                      {format("ครึ่ง (%s)", with_commas(*form.most / 2)), *form.most / 2}};
        }
        for (int64_t offer : form.offers) {
            offers.emplace_back(with_commas(offer), offer);
        }
        if (offers.empty()) {
            return;
        }
        auto& row = body.add<Row>(6);
        for (const auto& [text, number] : offers) {
            auto& button = row.add(UiKit::btn(text, BoxKind::BTN, 12, 40));
            button.set_share(1);
            button.pressed.connect([&input, amount = number] {
                input.select_all();
                input.insert(std::to_string(amount));  // as if it were typed: it outlasts a rebuild
            });
        }
    };
    asked->dialog = &dialog({.name = QUESTION,
                             .title = std::move(title),
                             .build = build,
                             .buttons = {{"ตกลง", answer}},
                             .width = WIDTH,
                             .title_color = Color{1, 1, 1}});
    asked->field->grab_focus();
    asked->field->select_all();  // what is typed takes the place of the number that was proposed
}

}  // namespace velkor
