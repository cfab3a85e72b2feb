/*
 * Keeps a tree of elements going from frame to frame. Update runs the scheduled calls that are due
 * and steps the animations, then repeats styles and layout until nothing is stale or the rounds
 * are used up, and moves the fades on; Draw comes separately. Work waits in lists of references,
 * with flags on the elements saying whether an entry still counts, so a loop checks both before it
 * acts. Enter and Leave tie whole subtrees to the panel and tell those that listen.
 */
#include "engine/ui/Panel.h"

#include "engine/device/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/ui/Layouter.h"
#include "engine/ui/PanelDrawing.h"
#include "engine/world/Guarded.h"

namespace Zuvo
{

/// Geometry handlers change things that move others, and so on. What has not come to rest by then goes on next frame.
static constexpr int LayoutsPerFrame = 5;

Panel::Panel()
    : _root(std::make_shared<Element>()),
      _drawing(std::make_unique<PanelDrawing>()),
      _layouter(std::make_unique<Layouter>(_moved))
{
    // Set directly, not through Enter, so no Attached event is sent for the root here.
    _root->_panel = this;
}

Panel::~Panel()
{
    // With the focus already let go, Leave has nobody to send FocusOut to.
    _focused = nullptr;
    Leave(*_root);
}

void Panel::AddStyleSheet(std::shared_ptr<const StyleSheet> sheet)
{
    _sheets.push_back(std::move(sheet));
    _root->MarkStyle(Element::StyleTree);
}

bool Panel::RulesReachBelow(ClassId name) const
{
    return std::any_of(_sheets.begin(), _sheets.end(), [&](const auto& sheet) { return sheet->ReachesBelow(name); });
}

bool Panel::RulesReachBelow(ClassId name, uint8_t states) const
{
    return std::any_of(_sheets.begin(), _sheets.end(), [&](const auto& sheet) { return sheet->ReachesBelow(name, states); });
}

// Entering and leaving

void Panel::Enter(Element& top)
{
    // The list owns its elements, so a handler may drop them from the tree while it is worked
    // through. It grows as it goes, parents before their children.
    std::vector<std::shared_ptr<Element>> entered{top.shared_from_this()};
    for (size_t i = 0; i < entered.size(); ++i)
    {
        Element& element = *entered[i];
        element._panel = this;
        // Makes Resolve treat the element as new: it is laid out, and takes its opacity at once
        // instead of fading to it.
        element._styled = false;
        for (const auto& call : element._calls)
            if (call->_waiting)
                Schedule(element, *call);
        entered.insert(entered.end(), element._children.begin(), element._children.end());
    }
    // Handlers run only after the whole subtree belongs to the panel. An earlier one may have
    // taken an element out again, hence the test.
    for (const auto& element : entered)
        if (element->_panel == this && element->Listens(UiEventKind::Attached, Phase::BubbleUp))
            SendAlone(UiEventKind::Attached, *element);
}

void Panel::Leave(Element& top)
{
    std::vector<std::shared_ptr<Element>> left{top.shared_from_this()};
    for (size_t i = 0; i < left.size(); ++i)
    {
        Element& element = *left[i];
        element._panel = nullptr;
        // The work lists may still hold these elements; the cleared flags make the next pass over
        // them skip or drop the entries.
        element._settles = element._animates = element._fading = false;
        element._states &= static_cast<uint8_t>(ElementState::Checked);
        left.insert(left.end(), element._children.begin(), element._children.end());
    }
    const auto gone = [&](const Ref<Element>& held) { return held && !held->_panel; };
    for (size_t i = 0; i < _pointers.size(); ++i)
        if (Pointer& pointer = *_pointers[i]; gone(pointer.Captor))
        {
            // Let go before the event is sent, so the handler finds the pointer free.
            const Ref<Element> captor = std::exchange(pointer.Captor, nullptr);
            SendAlone(UiEventKind::CaptureLost, *captor, pointer.Id);
        }
    if (gone(_focused))
    {
        UiEvent out(UiEventKind::FocusOut);
        Send(out, *std::exchange(_focused, nullptr));
    }
    for (const auto& element : left)
        if (element->Listens(UiEventKind::Detached, Phase::BubbleUp))
            SendAlone(UiEventKind::Detached, *element);
}

// Scheduled calls

void Panel::Schedule(Element& owner, ScheduledCall& call)
{
    call._due = _time + call._delay;
    // RunCalls passes over calls from the current pass, so one without delay that schedules itself
    // again runs once per Update and can't loop.
    call._pass = _pass;
    if (std::none_of(_calling.begin(), _calling.end(), [&](const Ref<Element>& e) { return e == &owner; }))
        _calling.push_back(owner);
}

void Panel::RunCalls()
{
    // Calls may schedule, cancel, and throw their own elements away.
    for (size_t i = 0, count = _calling.size(); i < count; ++i)
    {
        const Ref<Element> owner = _calling[i];
        for (size_t k = 0; owner && owner->_panel == this && k < owner->_calls.size(); ++k)
        {
            // Held here, so the call outlives its owner dropping it while it runs.
            const std::shared_ptr<ScheduledCall> call = owner->_calls[k];
            if (!call->_waiting || call->_due > _time || call->_pass == _pass)
                continue;
            // Cleared first, so that the call can schedule itself again from within.
            call->_waiting = false;
            const auto run = call->_call;
            Guarded(run, owner);
        }
    }
    std::erase_if(_calling, [&](const Ref<Element>& owner)
    {
        // One that somebody still holds may be started again.
        if (owner)
            std::erase_if(owner->_calls, [](const auto& call) { return !call->_waiting && call.use_count() == 1; });
        return !owner || owner->_panel != this ||
               std::none_of(owner->_calls.begin(), owner->_calls.end(), [](const auto& call) { return call->_waiting; });
    });
}

// Styles

void Panel::ResolveStyles()
{
    if (_root->_styleMarks)
        ResolveBelow(*_root, false);
}

void Panel::ResolveBelow(Element& element, bool all)
{
    // Taken before resolving, so marks set meanwhile stay for the next round.
    const uint8_t marks = std::exchange(element._styleMarks, 0);
    all |= (marks & Element::StyleTree) != 0;
    bool below = all;
    if (all || (marks & Element::StyleOwn))
    {
        const ResolvedStyle& s = element._style;
        // Must name the fields children inherit: one left out would change here without reaching
        // them. The tuple holds copies, as Resolve overwrites the style behind s.
        const auto inherited = [&]
        { return std::tuple(s.FontSize, s.Bold, s.Direction, s.Alignment, s.TextColor.ToVec4(), s.Visibility); };
        const auto old = inherited();
        Resolve(element);
        below |= inherited() != old;
    }
    if (below || (marks & Element::StyleBelow))
        for (const auto& child : element._children)
            if (below || child->_styleMarks)
                ResolveBelow(*child, below);
}

void Panel::Resolve(Element& element)
{
    ResolvedStyle style;
    if (const Element* parent = element._parent)
    {
        const ResolvedStyle& from = parent->_style;
        // What stands before Display in ResolvedStyle is inherited as one block of bytes, so the
        // order of its fields matters. The parent must be resolved by now, which ResolveBelow sees
        // to by going downwards.
        std::memcpy(reinterpret_cast<char*>(&style), reinterpret_cast<const char*>(&from), offsetof(ResolvedStyle, Display));
    }
    // Sheets apply in the order they were added and inline values last, so later ones can
    // overwrite earlier ones.
    for (const auto& sheet : _sheets)
        sheet->Apply(element, style);
    for (const StyleValue& value : element._inline)
        value.ApplyTo(style);

    const ResolvedStyle old = std::exchange(element._style, style);
    const auto* before = reinterpret_cast<const char*>(&old);
    const auto* now = reinterpret_cast<const char*>(&style);
    const auto differs = [&](size_t from, size_t to) { return std::memcmp(before + from, now + from, to - from) != 0; };
    const bool first = !std::exchange(element._styled, true);
    // These comparisons also go by the order of the fields: one moved past Alignment, Display or
    // TextOverflow changes what it sets off.
    const bool shape = first || differs(0, offsetof(ResolvedStyle, Alignment));
    const bool placed = first || differs(offsetof(ResolvedStyle, Display), offsetof(ResolvedStyle, TextOverflow));
    if (placed)
        element.MarkLayout();
    if (!placed && !shape && !differs(0, sizeof(ResolvedStyle)))
        return;

    if (first)
        element._shownOpacity = style.Opacity;
    else if (old.Opacity != style.Opacity)
    {
        // Starts from what is shown, not from the old goal: a fade turned round at 0.4 goes back
        // from 0.4 without a jump.
        element._fadeFrom = element._shownOpacity;
        element._fadeStart = _time;
        if (style.OpacityFade <= 0.0f)
            element._shownOpacity = style.Opacity;
        else if (!std::exchange(element._fading, true))
            _fading.push_back(element);
    }
    if (element._drawing && (first || old.TextColor != style.TextColor))
        element._repaints = true;
    element.StyleChanged(shape);
    _redraw = true;
}

void Panel::AdvanceFades()
{
    for (const Ref<Element>& fading : _fading)
        if (Element* element = fading.Get(); element && element->_fading)
        {
            const ResolvedStyle& s = element->_style;
            // Without a fade time, as when the style lost it halfway, the fade ends at once. With
            // 0.5 seconds, 0.2 after the start gives 0.4.
            const float t = s.OpacityFade > 0.0f ? static_cast<float>((_time - element->_fadeStart) / s.OpacityFade) : 1.0f;
            element->_shownOpacity = SmoothStep(element->_fadeFrom, s.Opacity, t);
            element->_fading = t < 1.0f;
            _redraw = true;
        }
    std::erase_if(_fading, [](const Ref<Element>& element) { return !element || !element->_fading; });
}

// Frames

Vec2 Panel::Pixels() const
{
    if (Settings.Target)
        return {Settings.Target->Width(), Settings.Target->Height()};
    // At least one pixel each way, so Scale doesn't come to zero for a screen without a size.
    return {std::max(Screen::Width(), 1), std::max(Screen::Height(), 1)};
}

float Panel::Scale() const
{
    // Match blends the two ratios by powers: with twice the reference width and the same height, 0
    // gives 2, 1 gives 1, and 0.5 gives about 1.41.
    const Vec2 fit = Pixels() / Settings.ReferenceSize;
    return std::pow(fit.x, 1.0f - Settings.Match) * std::pow(fit.y, Settings.Match);
}

void Panel::AdvanceAnimations(float seconds)
{
    for (size_t i = 0; i < _animating.size(); ++i)
        if (const Ref<Element> element = _animating[i]; element && element->_animates)
            element->_animates = element->Advance(seconds);
    std::erase_if(_animating, [](const Ref<Element>& element) { return !element || !element->_animates; });
}

void Panel::Update(double time)
{
    // Animations step by 0.1 seconds at most, so a long pause doesn't throw them ahead. Scheduled
    // calls and fades go by the full time.
    const auto seconds = static_cast<float>(std::clamp(time - _time, 0.0, 0.1));
    _time = time;
    RunCalls();
    AdvanceAnimations(seconds);
    for (int i = 0; i < LayoutsPerFrame; ++i)
    {
        ResolveStyles();
        EndHidden();
        // Usually the second round ends here, unless handlers or Settle changed something after
        // the first layout.
        if (!_root->_layoutStale && _size == Size() && _settling.empty() && !_root->_styleMarks)
            break;
        Layout();
    }
    // Raised after layout, so calls scheduled by its handlers wait for the next Update.
    ++_pass;
    AdvanceFades();
}

void Panel::Layout()
{
    _size = Size();
    _layouter->Run(*_root, _size);
    _redraw = true;

    // Elements settle once their rects are known. The size is read anew each time, so one added
    // meanwhile still gets its turn before the list is cleared.
    for (size_t i = 0; i < _settling.size(); ++i)
        if (const Ref<Element> element = _settling[i]; element && std::exchange(element->_settles, false))
            element->Settle();
    _settling.clear();

    static std::vector<Ref<Element>> moved;
    // The swap leaves _moved empty for the next Run and keeps the memory of both lists.
    moved.swap(_moved);
    for (size_t i = 0; i < moved.size(); ++i)
        if (const Ref<Element> element = moved[i]; element && element->_panel == this)
            SendAlone(UiEventKind::GeometryChanged, *element);
    moved.clear();
}

void Panel::EndHidden()
{
    // A focused element loses the focus when hidden or disabled, while a captor below loses its
    // pointer only when hidden.
    if (_focused && !(_focused->IsShown() && _focused->IsEnabled()))
        SetFocus(nullptr);
    for (size_t i = 0; i < _pointers.size(); ++i)
        if (const Ref<Element> captor = _pointers[i]->Captor; captor && !captor->IsShown())
        {
            _pointers[i]->Captor = nullptr;
            SendAlone(UiEventKind::CaptureLost, *captor, _pointers[i]->Id);
        }
}

void Panel::Draw()
{
    _drawing->Draw(*this);
    _redraw = false;
}

}
