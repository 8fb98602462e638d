#include "framework/core/kit.h"
#include "framework/toolkit.h"

#include <fmt/format.h>
#include <openssl/evp.h>

namespace Brindlekit {

static constexpr std::size_t longestBytes = 3072;

static std::optional<std::string> FromBase64(const std::string& text) {
    std::string bytes(text.size() / 4 * 3, '\0');
    const int length =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                        reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    if (text.size() % 4 != 0 || length < 0) return {};
    bytes.resize(static_cast<std::size_t>(length));
    for (std::size_t i = text.size(); i > 0 && text[i - 1] == '=' && !bytes.empty(); --i) bytes.pop_back();
    return bytes;
}

static std::string ToBase64(const std::string& bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // it writes a zero behind it
    const int length =
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                        reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
    text.resize(static_cast<std::size_t>(length));
    return text;
}

// Three times DES with the same key is DES, which OpenSSL no longer has by itself.
static std::optional<std::string> Des(const std::string& input, const std::string& key, const Vector& iv,
                                      bool encrypts) {
    if (key.size() < 8) return {};
    const std::string first = key.substr(0, 8), keys = first + first + first;
    const auto bytes = [](const std::string& text) { return reinterpret_cast<const unsigned char*>(text.data()); };
    std::string output(input.size() + 8, '\0');
    unsigned char* const start = reinterpret_cast<unsigned char*>(output.data());
    int length = 0, rest = 0;
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    const bool done = EVP_CipherInit_ex(cipher.get(), EVP_des_ede3_cbc(), nullptr, bytes(keys), iv.data(), encrypts) &&
                      EVP_CipherUpdate(cipher.get(), start, &length, bytes(input), static_cast<int>(input.size())) &&
                      EVP_CipherFinal_ex(cipher.get(), start + length, &rest);
    if (!done) return {};
    output.resize(static_cast<std::size_t>(length + rest));
    return output;
}

Text jm_decryptUseDesByKey(const std::string& text, const std::string& key, const Vector& iv, std::size_t longest) {
    const auto bytes = FromBase64(text);
    const auto plain = bytes ? Des(*bytes, key, iv, false) : std::nullopt;
    if (!plain || plain->size() > longest || !IsUtf8(*plain)) return {};
    return plain;
}

Text jm_encryptUseDESByKey(const std::string& text, const std::string& key, const Vector& iv) {
    const auto bytes = Des(text, key, iv, true);
    return bytes ? Text(ToBase64(*bytes)) : Text();
}

std::string jm_urlEncode(const std::string& text) {
    std::string encoded;
    for (const char each : text) {
        if (std::string_view("!*'();:@&=+$,/?%#[]").find(each) == std::string_view::npos) encoded += each;
        else encoded += fmt::format("%{:02X}", static_cast<unsigned char>(each));
    }
    return encoded;
}

static int HexDigit(char digit) {
    if (digit >= '0' && digit <= '9') return digit - '0';
    const char small = static_cast<char>(digit | 0x20);
    return small >= 'a' && small <= 'f' ? small - 'a' + 10 : -1;
}

static int HexByte(std::string_view digits) {
    const int high = digits.size() < 2 ? -1 : HexDigit(digits[0]), low = digits.size() < 2 ? -1 : HexDigit(digits[1]);
    return high < 0 || low < 0 ? -1 : high * 16 + low;
}

Text jm_urlDecode(const std::string& text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '%') {
            decoded += text[i];
            continue;
        }
        const int byte = HexByte(std::string_view(text).substr(i + 1));
        if (byte < 0) return {};
        decoded += static_cast<char>(byte);
        i += 2;
    }
    return IsUtf8(decoded) ? Text(decoded) : Text();
}

std::optional<std::string> jm_hexStringConvertToBytesData(const std::string& text) {
    std::string bytes;
    for (std::size_t i = 0; i < text.size(); i += 2) {
        const int byte = HexByte(std::string_view(text).substr(i));
        if (byte < 0 || bytes.size() == longestBytes) {
            Log("当前字符串为异常字符串");
            return {};
        }
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

Text convertToNSString(const std::string& bytes) {
    std::string text;
    for (const char each : bytes) text += fmt::format("{:02x}", static_cast<unsigned char>(each));
    return bytes.empty() ? Text() : text;
}

std::pair<char*, int> decryptConfusionCS(char* bytes, int length) {
    const char mask = static_cast<char>(TheKit().settings.value("mask", 0));
    for (char* each = bytes; *each; ++each) *each = static_cast<char>(*each ^ mask);
    return {bytes, length};
}

std::string decryptConstString(char* bytes) { return decryptConfusionCS(bytes, 0).first; }

}
