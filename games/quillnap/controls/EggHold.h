#pragma once

#include <optional>

#include "games/quillnap/session/EggRequests.h"

namespace Zuvo::Games::Quillnap
{

class EggAgent;
class EggRunner;

/// Some things take a moment of standing beside them. It runs by itself once it has begun, as long as nothing comes between.
class EggHold
{
public:
    struct What
    {
        EggInteract Kind{};
        int Arg = 0;

        bool operator==(const What&) const = default;
    };

    /// Goes on with what is held already.
    void Start(EggInteract kind, int arg);
    void Cancel();
    /// Each frame. Gives what was held for, once its time is over.
    std::optional<What> Update(const EggRunner& room, const EggAgent& me);

    bool Holding() const { return _what.has_value(); }
    bool Holding(EggInteract kind) const { return _what && _what->Kind == kind; }
    EggInteract Kind() const { return _what ? _what->Kind : EggInteract{}; }
    /// 0 to 1; stays 1 after a hold that was finished.
    float Progress() const { return _progress; }
    /// The last one broke off for no other reason than that the player went on.
    bool WalkedOff() const { return _walkedOff; }

private:
    std::optional<What> _what;
    double _since = 0.0;
    float _progress = 0.0f;
    bool _walkedOff = false;
};

}
