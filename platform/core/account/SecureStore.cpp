#include "platform/core/account/SecureStore.h"

#include "engine/device/Secrets.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Platform
{

std::optional<std::string> MemoryStore::Get(const std::string& key)
{
    const auto found = _values.find(key);
    return found == _values.end() ? std::nullopt : std::optional(found->second);
}

void DeviceStore::Put(const std::string& key, const std::string& value) { Secrets::Put(key, value); }
std::optional<std::string> DeviceStore::Get(const std::string& key) { return Secrets::Get(key); }
void DeviceStore::Remove(const std::string& key) { Secrets::Remove(key); }

std::unique_ptr<ISecureStore> SecureStore::Create()
{
    if (LaunchArgs::Has("-zuvo-bot"))
        return std::make_unique<MemoryStore>();
    return std::make_unique<DeviceStore>();
}

}
