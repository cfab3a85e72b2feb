#include "games/quillnap/hud/Layout.h"

#include "app/HudFaults.h"

namespace Zuvo::Games::Quillnap::Testing
{

std::vector<std::string> FaultsOf(const Platform::UiRoot& ui)
{
    std::vector<std::string> faults = Shell::HudFaults(ui);
    const Element& news = ui.Column().MessagesArea;
    for (size_t i = 0; i < news.ChildCount(); ++i)
        if (news.Child(i).IsShown() && news.Child(i).WorldBound().Bottom() > news.WorldBound().Bottom() + 1.5f)
            faults.push_back("'" + news.Child(i).Find<Label>("hud-col__text")->Text() + "' is cut off");
    return faults;
}

}
