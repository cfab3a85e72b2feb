#pragma once

#include "app/skins/SkinPicker.h"
#include "app/tabs/TabPage.h"

namespace Zuvo::Shell
{

/// The costumes on a page of their own, beside the player who tries them on.
class SkinsPage final : public TabPage
{
public:
    explicit SkinsPage(const PagePlace& place);

    void Render() override;
    void Leave(std::function<void()> go) override { Picker.Leave(std::move(go)); }
    std::optional<PageSubject> Resume() override
    {
        return Picker.IsSaved() ? std::nullopt : std::optional(PageSubject{.Draft = _draft});
    }

private:
    AvatarConfig _draft;

public:
    SkinPicker Picker;
};

}
