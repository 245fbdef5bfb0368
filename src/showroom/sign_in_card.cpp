/*
 * Builds the sign-in form inside a card and wires its controls together. Submitting the name moves
 * the focus to the password; submitting that, or pressing the button, runs one shared check, which
 * answers in the note below the button and does no more than that.
 */
#include "showroom/sign_in_card.h"

#include "engine/base/text.h"
#include "engine/ui/check_box.h"
#include "engine/ui/text_field.h"
#include "showroom/style.h"

namespace showroom {

using namespace engine;

void build_sign_in_card(Control& into) {
    Column& form = card(into, "เข้าสู่ระบบ");
    auto& user = form.add<TextField>("ชื่อผู้ใช้");
    user.name = "user";
    user.set_max_length(20);
    user.add_clear_button();
    auto& password = form.add<TextField>("รหัสผ่าน");
    password.name = "password";
    password.set_max_length(40);
    password.set_masked(true);
    auto& save = form.add<CheckBox>("จำชื่อผู้ใช้", true);
    auto& enter = form.add<Button>("เข้าสู่ระบบ");
    enter.name = "enter";
    enter.set_look(main_button());
    auto& message = note(form, "ยังไม่มีบัญชี? สมัครได้ที่หน้าเว็บ");

    // The form's parts live as long as each other, so they may speak of each other.
    auto sign_in = [&] {
        // Only the name is trimmed, so a name of spaces counts as empty while a password of spaces
        // does not.
        std::string name = trimmed(user.text());
        if (name.empty() || password.text().empty()) {
            message.set_text("ใส่ไอดีและรหัสผ่าน");
            message.set_color("#ff8080"_color);
            return;
        }
        message.set_text(format("ยินดีต้อนรับ %s%s", name, save.on() ? " (จำชื่อไว้แล้ว)" : ""));
        message.set_color("#8ff0b0"_color);
    };
    user.submitted.connect([&] { password.grab_focus(); });
    // The captures of sign_in refer to the controls, not to this function's locals, so they still
    // hold after it returns.
    password.submitted.connect(sign_in);
    enter.pressed.connect(sign_in);
}

}  // namespace showroom
