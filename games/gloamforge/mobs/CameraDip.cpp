/*
 * Lowers the camera for a moment and puts it back by the same offset, after the frame is drawn or
 * before the next dip.
 */
#include "games/gloamforge/mobs/CameraDip.h"

namespace Zuvo::Games::Gloamforge
{

CameraDip::CameraDip() : _drawn(Camera::FrameRendered.Subscribe([this] { Undo(); }))
{
}

void CameraDip::Nudge(bool calm)
{
    _left = _seconds = calm ? 0.5f : 0.22f;
    _meters = calm ? 0.014f : 0.04f;
}

void CameraDip::Apply(float dt)
{
    Undo();
    if (_left <= 0.0f)
        return;
    _left -= dt;
    _moved = Camera::Main();
    if (_left <= 0.0f || !_moved)
        return;
    // Half a sine: with 0.11 of 0.22 seconds left it is at its deepest, 4 centimetres.
    _offset = Up * (-_meters * std::sin((1.0f - _left / _seconds) * Pi));
    _moved->Owner().SetPosition(_moved->Owner().Position() + _offset);
}

void CameraDip::Undo()
{
    if (_moved)
        _moved->Owner().SetPosition(_moved->Owner().Position() - _offset);
    _moved = nullptr;
    _offset = Zero;
}

}
