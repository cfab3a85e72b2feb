#include "app/skins/SkinsPage.h"

#include "app/home/HomeBackdrop.h"
#include "app/home/HomeScreen.h"

namespace Zuvo::Shell
{

namespace
{

const bool Registered = HomePages::Register<SkinsPage>("skins");

}

SkinsPage::SkinsPage(const PagePlace& place)
    : TabPage(place), _draft(place.Subject.Draft.value_or(AvatarConfig())),
      Picker(_app, _draft, true, [this] { Leave([this] { _home.Back(); }); }, [this] { _home.OpenAvatarEditor(_draft); })
{
}

void SkinsPage::Render()
{
    _root.Add(Picker.Root);
    if (HomeBackdrop* camp = HomeBackdrop::Instance())
        camp->ShowAvatar(_draft, false);
}

}
