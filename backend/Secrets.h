#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Zuvo::Backend
{

/// Keys of this installation: made at the first start, in a file that only its owner can read, and handed to the processes
/// we start. ZUVO_WORKER_SECRET and ZUVO_BOT_KEY of the environment come first, for workers that run elsewhere.
struct Secrets
{
    std::string SigningKey;      ///< Signs the tokens of players.
    std::string WorkerSecret;    ///< A game server shows it to register.
    std::string BotKey;          ///< A standby bot shows it to sign in.
    std::string OperatorKey;     ///< For the commands under /dev/v1.

    static Secrets Load(const std::filesystem::path& file);
};

/// Letters and digits in lower case that nobody can guess: ids need 16, secrets 40.
std::string RandomText(int length, std::string_view letters = "abcdefghijklmnopqrstuvwxyz0123456789");
/// 0 up to but not including n, differently after every start.
int RandomBelow(size_t n);
/// For long random secrets only: a password needs HashPassword.
std::string HashSecret(std::string_view secret);
/// Takes the same time wherever the texts differ.
bool SameSecret(std::string_view a, std::string_view b);

/// Argon2id with a salt of its own. Takes some 50 ms and 19 MB, on purpose: never on the core's thread.
std::string HashPassword(const std::string& password);
bool IsPassword(const std::string& hash, const std::string& password);

/// A token that names its user and its end, and can't be made without the key.
namespace AccessToken
{

enum class State
{
    Good,
    Expired,
    Wrong
};

std::string Make(std::string_view key, std::string_view user, int64_t expires);
/// `user` is set unless the token is wrong. Times in seconds.
State Check(std::string_view key, std::string_view token, int64_t now, std::string& user);
/// The second at which a good token ends.
int64_t EndOf(std::string_view token);

}

}
