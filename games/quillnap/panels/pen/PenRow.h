#pragma once

#include "games/quillnap/panels/EggPanel.h"

namespace Zuvo::Games::Quillnap
{

/// An egg, a pet or a mount: its face, a line about it, and what can be done with it.
class PenRow
{
public:
    PenRow(const EggPanel& panel, Element& list);

    Button& AddButton(std::string_view text, std::function<void()> click, std::string_view look = "btn--ghost");

    Element& Box;
    PetPortrait& Face;
    Label& Text;

private:
    const EggPanel& _panel;
    Element& _buttons;
};

}
