// Where the service is, and how the app introduces itself there.
//
//     HttpAnswer answer = co_await request.get(game_address("/play-api/social"), {{"User-Agent", user_agent()}});
//     open_url(web_address("/register"));
//
// The build names both hosts (GAME_HOST, WEB_HOST). `VK_HOST` and `VK_WEB` name others for one run, and `VK_CERT` a
// PEM file with certificates to trust besides those of the system. Certificates are always checked.
#pragma once

#include <string>
#include <string_view>

namespace velkor {

// The app's version as players know it.
constexpr const char* APP_VERSION = "0.2";

// "play.example" or "localhost:8443".
std::string game_host();
std::string web_host();

// "https://play.example/play-api/login"
std::string game_address(std::string_view path);
// A page for the browser.
std::string web_address(std::string_view path);

// What the player can do about an answer that nobody we trust vouches for: certificates begin and end.
constexpr std::string_view WRONG_DATE = "ตรวจวันที่และเวลาของเครื่อง";

std::string user_agent();
// The gateway also wants to know the version of what the app runs on.
std::string gateway_user_agent();

// Before the first connection.
void trust_chosen_certificates();

}  // namespace velkor
