#include "platform/core/account/SecureStore.h"

#include <algorithm>

#include "engine/device/Secrets.h"
#include "platform/core/AppConfig.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Platform
{

std::optional<std::string> MemoryStore::Get(const std::string& key)
{
    const auto found = _values.find(key);
    return found == _values.end() ? std::nullopt : std::optional(found->second);
}

void DeviceStore::Put(const std::string& key, const std::string& value) { Secrets::Put(_prefix + key, value); }
std::optional<std::string> DeviceStore::Get(const std::string& key) { return Secrets::Get(_prefix + key); }
void DeviceStore::Remove(const std::string& key) { Secrets::Remove(_prefix + key); }

std::unique_ptr<ISecureStore> SecureStore::Create(const AppConfig& config)
{
    if (LaunchArgs::Has("-zuvo-bot"))
        return std::make_unique<MemoryStore>();
    return std::make_unique<DeviceStore>(config.HasStrangersAddress ? AsKey(config.BackendUrl) + "." : "");
}

std::string SecureStore::AsKey(std::string address)
{
    constexpr std::string_view Allowed = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789.-";
    std::ranges::replace_if(address, [&](char c) { return Allowed.find(c) == std::string_view::npos; }, '_');
    return address;
}

}
