#include "lobby/session_texts.h"

#include "core/ask.h"
#include "engine/base/text.h"

#include <algorithm>
#include <span>

namespace velkor {
namespace {

struct CodeText {
    int64_t code;
    std::string_view text;
};

std::string_view find_text(std::span<const CodeText> texts, int64_t code) {
    auto found = std::ranges::find(texts, code, &CodeText::code);
    return found == texts.end() ? std::string_view() : found->text;
}

}  // namespace

std::string close_text(int code, std::string_view reason) {
    static constexpr CodeText OURS[] = {
        {-1, "เชื่อมต่อเซิร์ฟเวอร์เกมไม่ได้"},   {1002, "ข้อมูลจากเซิร์ฟเวอร์ผิดพลาด"}, {1006, "สัญญาณอินเทอร์เน็ตขาดหาย"},
        {1007, "ข้อมูลจากเซิร์ฟเวอร์ผิดพลาด"}, {1009, "ข้อมูลจากเซิร์ฟเวอร์ผิดพลาด"},
    };
    if (std::string_view ours = find_text(OURS, code); !ours.empty()) {
        return std::string(ours);
    }
    static constexpr CodeText TEXTS[] = {
        {4001, "กรุณาเข้าสู่ระบบใหม่"}, {4002, "เซิร์ฟเวอร์ไม่ว่าง"}, {4004, "บัญชีนี้ถูกเปิดจากที่อื่น"},
        {4007, "ปิดปรับปรุง"},        {4009, "origin ไม่ผ่าน"},
    };
    return engine::trimmed(engine::format("%s %s", find_text(TEXTS, code), reason));
}

std::string login_text(int64_t code) {
    static constexpr CodeText TEXTS[] = {
        {1, "ไอดีหรือรหัสผ่านไม่ถูกต้อง"}, {3, "บัญชียังค้างอยู่ในเกม รอสักครู่แล้วลองใหม่"},
        {4, "บัญชีนี้กำลังออนไลน์อยู่"},    {5, "ไอดีหรือรหัสผ่านไม่ถูกต้อง"},
        {6, "IP นี้ถูกระงับ"},          {7, "บัญชีถูกระงับ"},
        {15, "เซิร์ฟเวอร์เต็ม"},
    };
    std::string_view known = find_text(TEXTS, code);
    return known.empty() ? engine::format("เข้าสู่เกมไม่สำเร็จ (%d)", code) : std::string(known);
}

std::string create_text(int64_t code) {
    static constexpr CodeText TEXTS[] = {
        {2, "ชื่อนี้มีผู้ใช้แล้ว"},
        {3, "ชื่อยาวหรือสั้นเกินไป"},
        {4, "สร้างตัวละครเต็มจำนวนแล้ว"},
        {5, "ชื่อนี้ใช้ไม่ได้ (มีอักขระพิเศษหรือมีผู้ใช้แล้ว)"},
        {6, "ชื่อมีตัวอักษรไทยที่ใช้ไม่ได้"},
        {7, "ชื่อมีตัวอักษรที่ใช้ไม่ได้"},
        {8, "ชื่อนี้ไม่อนุญาตให้ใช้"},
        {9, "ชื่อนี้ไม่อนุญาตให้ใช้"},
        {10, "ชื่อนี้ไม่อนุญาตให้ใช้"},
        {11, "ชื่อนี้สงวนไว้สำหรับ GM"},
    };
    std::string_view known = find_text(TEXTS, code);
    std::string shown = code < 0 ? "?" : std::to_string(code);
    return known.empty() ? engine::format("สร้างไม่สำเร็จ (รหัส %s)", shown) : std::string(known);
}

std::string_view delete_text(std::string_view result) {
    struct ResultText {
        std::string_view result, text;
    };
    static constexpr ResultText TEXTS[] = {
        {"error", "การลบตัวละครไม่สำเร็จ — ตรวจรหัสผ่านชั้นที่ 2"},
        {"ok", "การลบตัวละครสำเร็จแล้ว"},
        {"club", "กรุณายกเลิกคลับก่อน แล้วค่อยลองใหม่"},
        {"tries", "ลองผิดหลายครั้งเกินไป — ออกจากระบบแล้วเข้าใหม่"},
        {"timeout", ASK_AGAIN},
        {"state", "ลบตัวละครได้เฉพาะที่หน้าเลือกตัวละคร"},
        {"bad_char", "ไม่พบตัวละครนี้ในบัญชี"},
    };
    auto found = std::ranges::find(TEXTS, result, &ResultText::result);
    return found == std::end(TEXTS) ? TEXTS[0].text : found->text;
}

}  // namespace velkor
