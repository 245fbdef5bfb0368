/*
 * Builds small HTML pages as strings, all in one frame. page() inserts title and body as they are,
 * so callers pass plain text through escaped() first.
 */
#include "gateway/page.h"

#include "engine/base/text.h"

namespace gateway {

using namespace engine;

const Headers HTML{{"Content-Type", "text/html; charset=utf-8"}}, JSON{{"Content-Type", "application/json"}};

std::string escaped(std::string_view text) {
    // The ampersand has to go first: after the others, it would turn "&lt;" into "&amp;lt;".
    std::string safe = replaced(replaced(text, "&", "&amp;"), "<", "&lt;");
    return replaced(replaced(safe, "\"", "&quot;"), "'", "&#39;");
}

std::string page(std::string_view title, std::string_view body) {
    constexpr std::string_view PATTERN = R"(<!doctype html><html lang="th"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>%s</title>
<style>body{font:18px/1.6 sans-serif;max-width:36em;margin:3em auto;padding:0 1em;background:#fbf3e2;color:#3b2a30}
h1{color:#d0683f}a,button{color:#2f928b}input{font:inherit;margin:.2em}li{margin:.4em 0}</style>
<h1>%s</h1>%s)";
    return format(PATTERN, title, title, body);
}

}  // namespace gateway
