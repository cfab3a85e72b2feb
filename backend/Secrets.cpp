#include "backend/Secrets.h"

#include <cstdlib>
#include <stdexcept>

#include <argon2.h>
#include <openssl/crypto.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include "base/Text.h"
#include "engine/web/Json.h"
#include "engine/world/Files.h"

namespace Zuvo::Backend
{

BOOST_DESCRIBE_STRUCT(Secrets, (), (SigningKey, WorkerSecret, BotKey, OperatorKey))

namespace
{

// The least that is recommended for Argon2id: 19 MB, two passes, one lane.
constexpr uint32_t PasswordPasses = 2, PasswordKilobytes = 19 << 10, PasswordLanes = 1;

std::string Hex(const unsigned char* bytes, size_t count)
{
    static constexpr char Digits[] = "0123456789abcdef";
    std::string out;
    for (size_t i = 0; i < count; ++i)
        out.append({Digits[bytes[i] >> 4], Digits[bytes[i] & 15]});
    return out;
}

std::string Sign(std::string_view key, std::string_view text)
{
    unsigned char mac[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(text.data()),
         text.size(), mac, &size);
    return Hex(mac, size);
}

}

Secrets Secrets::Load(const std::filesystem::path& file)
{
    Secrets secrets;
    const auto text = ReadFile(file);
    try
    {
        if (text)
            ReadJson(ParseJson(*text), secrets, JsonNames::Exact);
    }
    catch (const JsonError& failure)
    {
        throw std::runtime_error(file.string() + " is damaged: " + failure.what() +
                                 ". Delete it: new keys are made, and players stay signed in.");
    }
    bool made = false;
    for (std::string* key : {&secrets.SigningKey, &secrets.WorkerSecret, &secrets.BotKey, &secrets.OperatorKey})
        if (key->empty())
        {
            *key = RandomText(40);
            made = true;
        }
    if (made)
        WriteFile(file, ToJson(secrets, JsonNames::Exact), true);
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

    if (const char* given = std::getenv("ZUVO_WORKER_SECRET"); given && *given)
        secrets.WorkerSecret = given;
    if (const char* given = std::getenv("ZUVO_BOT_KEY"); given && *given)
        secrets.BotKey = given;
    return secrets;
}

std::string RandomText(int length, std::string_view letters)
{
    std::string out;
    const unsigned fair = 256 / static_cast<unsigned>(letters.size()) * static_cast<unsigned>(letters.size());
    while (out.size() < static_cast<size_t>(length))
    {
        unsigned char bytes[64];
        if (RAND_bytes(bytes, sizeof bytes) != 1)
            throw std::runtime_error("No random numbers");
        for (const unsigned char byte : bytes)
            if (byte < fair && out.size() < static_cast<size_t>(length))
                out.push_back(letters[byte % letters.size()]);
    }
    return out;
}

int RandomBelow(size_t n)
{
    uint64_t number = 0;
    RAND_bytes(reinterpret_cast<unsigned char*>(&number), sizeof number);
    return static_cast<int>(number % n);
}

std::string HashSecret(std::string_view secret)
{
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), digest);
    return Hex(digest, sizeof digest);
}

bool SameSecret(std::string_view a, std::string_view b)
{
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

std::string HashPassword(const std::string& password)
{
    const std::string salt = RandomText(22);
    char encoded[160];
    const int result = argon2id_hash_encoded(PasswordPasses, PasswordKilobytes, PasswordLanes, password.data(), password.size(),
                                             salt.data(), salt.size(), 32, encoded, sizeof encoded);
    if (result != ARGON2_OK)
        throw std::runtime_error(argon2_error_message(result));
    return encoded;
}

bool IsPassword(const std::string& hash, const std::string& password)
{
    return argon2id_verify(hash.c_str(), password.data(), password.size()) == ARGON2_OK;
}

std::string AccessToken::Make(std::string_view key, std::string_view user, int64_t expires)
{
    const std::string claim = std::string(user) + "." + std::to_string(expires);
    return claim + "." + Sign(key, claim);
}

AccessToken::State AccessToken::Check(std::string_view key, std::string_view token, int64_t now, std::string& user)
{
    const auto parts = Split(token, '.');
    const size_t end = token.rfind('.');
    if (parts.size() != 3 || !SameSecret(parts[2], Sign(key, token.substr(0, end))))
        return State::Wrong;
    user = parts[0];
    return EndOf(token) > now ? State::Good : State::Expired;
}

int64_t AccessToken::EndOf(std::string_view token)
{
    const auto parts = Split(token, '.');
    return parts.size() == 3 ? ParseNumber<int64_t>(parts[1]).value_or(0) : 0;
}

}
