#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "app/Names.h"
#include "app/probe/ProbeStatistics.h"
#include "engine/world/Component.h"

namespace Zuvo::Platform
{
class SessionCoordinator;
class UiRoot;
}

namespace Zuvo::Shell
{

class ProbeDoor;

/// Answers a developer's questions about the running client, one line each, on a port that only this machine reaches:
///
///     $ build/bin/zuvo -zuvo-probe &
///     $ echo lint | nc -N 127.0.0.1 7999
///
/// README.md lists the questions.
class UiProbe final : public Component
{
public:
    static constexpr int UsualPort = 7999;

    /// Either may be missing.
    UiProbe(Platform::App* app, SessionCoordinator* session) : _app(app), _session(session) {}
    ~UiProbe() override;

    void Created() override;
    void Update() override;
    void Destroyed() override;

    /// The reply to a line, on the main thread. Throws what its command throws.
    std::string Handle(std::string_view line);

private:
    JsonObject Header() const;
    /// A game is seen, with nothing over it.
    bool InPlay() const;
    JsonObject Snapshot(bool lint) const;
    JsonObject State();
    JsonObject Show(std::string_view text) const;
    JsonObject TypeText(std::string_view text) const;
    JsonObject Zones(const UiRoot& ui) const;
    JsonObject Voice() const;

    Platform::App* const _app;
    SessionCoordinator* const _session;
    ProbeStatistics _statistics;
    std::unique_ptr<ProbeDoor> _door;
};

}
