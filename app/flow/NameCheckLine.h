#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"
#include "platform/logic/AccountRules.h"

namespace Zuvo::Shell
{

/// Tells beside a name's field, while somebody types, whether the name is free. Whoever builds the field keeps the line.
class NameCheckLine : public Tracked
{
public:
    /// The user's own name is never checked. `keepRoom`: the line keeps its place even while it says nothing.
    NameCheckLine(App& app, TextField& field, std::string_view ownName, bool keepRoom);

    const std::shared_ptr<Label> Line;

    /// Before the name is sent.
    void Stop();
    /// The backend has refused that name.
    void MarkTaken(const std::string& sent);

private:
    void Edited(const std::string& value);
    Task<> Ask();
    void Draw();

    App& _app;
    const Ref<TextField> _field;
    Logic::NameCheck _check;
    const bool _keepRoom;
    bool _holdsRoom = false;
    Subscription _typing;
    std::shared_ptr<ScheduledCall> _pause;
};

}
