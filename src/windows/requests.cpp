#include "windows/requests.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "ui_toolkit/sizes.h"
#include "ui_toolkit/ui_kit.h"
#include "windows/dialog.h"

#include <algorithm>

namespace velkor {
namespace {

// Runs from full to empty.
class TimeBar final : public Control {
public:
    TimeBar(double length, double ends) : _length(length), _ends(ends) {
        set_updating(true);
        set_least_size({0, HEIGHT});
    }

protected:
    void update(double) override { redraw(); }
    void draw(Canvas& canvas) override {
        auto left = float(std::clamp((_ends - now()) / _length, 0., 1.));
        canvas.box({.fill = "#2a2a2a"_color, .radius = HEIGHT / 2}, {0, 0, size().x, HEIGHT});
        canvas.box({.fill = UiKit::GOLD, .radius = HEIGHT / 2}, {0, 0, size().x * left, HEIGHT});
    }

private:
    static constexpr float HEIGHT = 10;
    double _length, _ends;
};

bool needs_answer(const Prompts::Request& request) { return request.counts_down || request.must_be_answered; }

}  // namespace

void Requests::add(Prompts::Request request) {
    // Who asks again and again asks once: neither a row of questions nor one that never holds still.
    auto known = std::ranges::find_if(_pending, [&request](const Pending& pending) {
        return !request.name.empty() && pending.request.name == request.name && pending.request.title == request.title;
    });
    if (known != _pending.end() && !needs_answer(request)) {
        known->ends = now() + request.seconds;
        known->request = std::move(request);  // the answer is to the latest one
        return;
    }
    take_back(request.name);
    uint64_t id = ++_last_id;
    bool runs_out = request.seconds > 0;
    double ends = now() + request.seconds;
    _pending.push_back({id, std::move(request), ends, nullptr});
    if (_pending.back().request.counts_down) {
        show(_pending.back());
    }
    show_next();
    if (runs_out) {
        _life.start(refuse_later(id));
    }
}

void Requests::take_back(std::string_view name) {
    auto found = std::ranges::find(_pending, name, [](const Pending& p) { return p.request.name; });
    if (!name.empty() && found != _pending.end()) {
        end(found->id, nullptr);
    }
}

void Requests::clear() {
    _life.cut();
    for (Pending& pending : std::exchange(_pending, {})) {
        if (pending.dialog) {
            pending.dialog->close();
        }
    }
}

bool Requests::shown() const {
    return std::ranges::any_of(_pending, [](const Pending& pending) { return bool(pending.dialog); });
}

bool Requests::leave() {
    if (std::ranges::any_of(_pending, [](const Pending& p) { return p.dialog && needs_answer(p.request); })) {
        return true;
    }
    auto open = std::ranges::find_if(_pending, [](const Pending& p) { return bool(p.dialog); });
    if (open == _pending.end()) {
        return false;
    }
    open->dialog->leave();
    return true;
}

void Requests::show_next() {
    if (!shown() && !_pending.empty()) {
        show(_pending.front());
    }
}

void Requests::show(Pending& pending) {
    // So long a finger may still be on its way to something else.
    constexpr double ASLEEP = 0.7;
    // Who has little time needs larger buttons.
    constexpr float LARGE_BUTTON = 60, LARGE_TEXT = 17, WIDTH = 400, LARGE_WIDTH = 500;
    const Prompts::Request& request = pending.request;
    uint64_t id = pending.id;
    DialogForm form{.name = "request " + std::to_string(id),
                    .title = request.title,
                    .width = request.counts_down ? LARGE_WIDTH : WIDTH};
    form.way_out = needs_answer(request) ? "" : "ยกเลิก";
    form.build = [this, id, request, ends = pending.ends](Column& body) {
        if (request.counts_down) {
            body.add<TimeBar>(request.seconds, ends);
        }
        if (request.build) {
            request.build(body);
        }
        auto& row = body.add<Row>(8);
        for (auto [choice, kind] :
             {std::pair(&Prompts::Request::refuse, BoxKind::BTN), {&Prompts::Request::accept, BoxKind::MAIN}}) {
            const std::string& label = (request.*choice).label;
            auto answer = [this, id, which = choice] {
                auto asked = std::ranges::find(_pending, id, &Pending::id);
                if (asked != _pending.end()) {
                    end(id, (asked->request.*which).act);
                }
            };
            auto& button = row.add(UiKit::btn(label, answer, kind, request.counts_down ? LARGE_TEXT : Sizes::TEXT,
                                              request.counts_down ? LARGE_BUTTON : Dialog::BUTTON_HEIGHT));
            button.name = format("%s %d", label, int(id));  // no press is handed over to it
            button.set_share(1);
        }
    };
    Dialog& dialog = _show(std::move(form));
    dialog.wake_after(ASLEEP);
    dialog.left.connect([this, id] { end(id, nullptr); });
    pending.dialog = &dialog;
}

void Requests::end(uint64_t id, const std::function<void()>& answer) {
    auto found = std::ranges::find(_pending, id, &Pending::id);
    if (found == _pending.end()) {
        return;
    }
    std::function<void()> tell = answer;
    if (found->dialog) {
        found->dialog->close();
    }
    _pending.erase(found);
    if (tell) {
        tell();
    }
    show_next();
}

// Who is asked again in the meantime has as much time again.
Task<> Requests::refuse_later(uint64_t id) {
    for (;;) {
        auto found = std::ranges::find(_pending, id, &Pending::id);
        if (found == _pending.end()) {
            co_return;
        }
        double left = found->ends - now();
        if (left <= 0) {
            const Prompts::Request& request = found->request;
            end(id, std::function(request.too_late ? request.too_late : request.refuse.act));
            co_return;
        }
        co_await seconds(left);
    }
}

}  // namespace velkor
