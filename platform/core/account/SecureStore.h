#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

namespace Zuvo::Platform
{

struct AppConfig;

/// Where the saved sign-in lies.
class ISecureStore
{
public:
    virtual ~ISecureStore() = default;
    /// Whether it outlives the process.
    virtual bool IsPersistent() const = 0;
    virtual void Put(const std::string& key, const std::string& value) = 0;
    virtual std::optional<std::string> Get(const std::string& key) = 0;
    virtual void Remove(const std::string& key) = 0;
};

/// For test bots: many run on one machine, and none may find another's sign-in.
class MemoryStore final : public ISecureStore
{
public:
    bool IsPersistent() const override { return false; }
    void Put(const std::string& key, const std::string& value) override { _values[key] = value; }
    std::optional<std::string> Get(const std::string& key) override;
    void Remove(const std::string& key) override { _values.erase(key); }

private:
    std::map<std::string, std::string> _values;
};

/// The device's own place for secrets, which other apps can't read. Failures throw.
class DeviceStore final : public ISecureStore
{
public:
    /// Sees only what was put under the same prefix.
    explicit DeviceStore(std::string prefix = {}) : _prefix(std::move(prefix)) {}

    bool IsPersistent() const override { return true; }
    void Put(const std::string& key, const std::string& value) override;
    std::optional<std::string> Get(const std::string& key) override;
    void Remove(const std::string& key) override;

private:
    const std::string _prefix;
};

namespace SecureStore
{

/// The right one for this process.
std::unique_ptr<ISecureStore> Create(const AppConfig& config);
/// An address as part of a key, without the signs that keys have no room for.
std::string AsKey(std::string address);

}

}
