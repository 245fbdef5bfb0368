// Bytes: numbers out of binary records, and the forms in which bytes travel as text. Bytes are kept in strings.
//
//     std::string packet = from_hex(text(m, "hex"));
//     uint32_t id = u32_at(packet, 4);                   // little-endian; 0 past the end
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

uint8_t u8_at(std::string_view bytes, size_t place);
uint16_t u16_at(std::string_view bytes, size_t place);
uint32_t u32_at(std::string_view bytes, size_t place);
int32_t s32_at(std::string_view bytes, size_t place);
int64_t s64_at(std::string_view bytes, size_t place);
float f32_at(std::string_view bytes, size_t place);

std::string u32_bytes(uint32_t n);

// ---- each reader stops at the first sign that doesn't belong, so broken texts give too few bytes
std::string to_hex(std::string_view bytes);
std::string from_hex(std::string_view text);
std::string to_base64(std::string_view bytes);
std::string from_base64(std::string_view text);

// Thai in one byte a letter, as old records hold it. Reading stops at a zero byte; other bytes count as Latin-1.
std::string from_tis620(std::string_view bytes);
// What has no byte becomes "?".
std::string to_tis620(std::string_view text);

// For values in addresses: everything but letters, digits and "-_.~" becomes %XX.
std::string percent_encoded(std::string_view text);
std::string percent_decoded(std::string_view text);

}  // namespace engine
