#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"

namespace Zuvo::Platform
{

/// A phone's keyboard covers the field being typed into, so this strip at the top repeats what stands there, and leads on to the
/// next field.
class TypingBar
{
public:
    explicit TypingBar(Element& layer);

    Element* Layer() const { return &_layer; }

    /// On phones, and on request in debug builds.
    static bool IsNeeded();

    /// Each frame.
    void Update();
    void SetHint(TextField& field, std::string_view text, bool ok);
    /// Closes the keyboard and leaves the field. False when nobody types.
    bool End();

    /// The one after it in the same screen or dialog that can be typed into.
    static TextField* NextField(TextField& field);

private:
    void Begin(TextField& field);
    void ShowHint();

    Element& _layer;
    Element& _bar;
    Element& _row;
    Label *_name, *_text, *_hint;
    Button *_next, *_done;

    Ref<TextField> _field;        ///< Being typed into.
    bool _typing = false;
    bool _caretPlaced = false;
    Ref<TextField> _hintField;
    std::string _hintText;
    bool _hintOk = false;
};

}
