#pragma once

#include "engine/ui/Panel.h"
#include "engine/world/Component.h"

namespace Zuvo
{

/// A panel on the screen, over the finished frame, for as long as its object lives. It hears of fingers and keys before
/// anything else does its work, and is laid out after everything else has.
class UiDocument final : public Component
{
public:
    Zuvo::Panel Panel;

    void Created() override;
    void LateUpdate() override;
    int LateOrder() const override { return 10000; }
    void Paused(bool paused) override;

private:
    Subscription _events;
    Subscription _drawing;
};

}
