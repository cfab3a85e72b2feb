#include "games/quillnap/panels/pen/PenRow.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

PenRow::PenRow(const EggPanel& panel, Element& list)
    : Box(list.Add(Ui::Column())), Face(Box.Add(Ui::Row()).Add(std::make_shared<PetPortrait>())),
      Text(Face.Parent()->Add(Ui::Paragraph("", "small", "grow"))), _panel(panel), _buttons(Box.Add(Ui::Row("wrap")))
{
    Box.Style().FlexShrink(0).MarginTop(4).PaddingTop(4).BorderTop(1, White.WithAlpha(0.08f));
    Face.Style().MarginLeft(6).MarginRight(6);
    _buttons.Style().FlexShrink(0);
}

Button& PenRow::AddButton(std::string_view text, std::function<void()> click, std::string_view look)
{
    Button& made = _buttons.Add(_panel.SmallButton(text, std::move(click), look));
    made.Style().FlexGrow(1);
    return made;
}

}
