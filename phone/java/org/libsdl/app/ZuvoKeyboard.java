package org.libsdl.app;

import android.app.Activity;
import android.content.Context;
import android.text.InputType;
import android.view.View;
import android.view.inputmethod.EditorInfo;
import android.view.inputmethod.InputConnection;
import android.view.inputmethod.InputMethodManager;
import android.widget.RelativeLayout;

/**
 * The unseen view that the keyboard types into, in place of SDL's own, which asks for plain text whatever the field is. It stands in
 * SDL's package because what it extends isn't public. The native half is engine/device/KeyboardKind.cpp.
 */
final class ZuvoKeyboard extends DummyEdit {
    private String kind;

    private ZuvoKeyboard(Context context) {
        super(context);
    }

    /** Comes before SDL is asked for the keyboard: Android's main thread then does both in that order. */
    static void choose(final Activity activity, final String kind) {
        activity.runOnUiThread(new Runnable() {
            @Override
            public void run() {
                if (!(SDLActivity.mTextEdit instanceof ZuvoKeyboard)) {
                    SDLActivity.mTextEdit = new ZuvoKeyboard(activity);
                    SDLActivity.mTextEdit.setVisibility(View.GONE);    // Or it takes the focus before SDL shows it.
                    SDLActivity.mLayout.addView(SDLActivity.mTextEdit, new RelativeLayout.LayoutParams(0, 0));
                }
                ((ZuvoKeyboard) SDLActivity.mTextEdit).kind = kind;
                ((InputMethodManager) activity.getSystemService(Context.INPUT_METHOD_SERVICE)).restartInput(SDLActivity.mTextEdit);
            }
        });
    }

    @Override
    public InputConnection onCreateInputConnection(EditorInfo wanted) {
        super.onCreateInputConnection(wanted);
        final int uncorrected = InputType.TYPE_CLASS_TEXT | InputType.TYPE_TEXT_FLAG_NO_SUGGESTIONS;
        switch (kind) {
            case "password": wanted.inputType = InputType.TYPE_CLASS_TEXT | InputType.TYPE_TEXT_VARIATION_PASSWORD; break;
            case "email": wanted.inputType = uncorrected | InputType.TYPE_TEXT_VARIATION_EMAIL_ADDRESS; break;
            case "web address": wanted.inputType = uncorrected | InputType.TYPE_TEXT_VARIATION_URI; break;
            default: break;
        }
        ic = new Connection(this);    // SDL types the letters that come as keys through this field.
        return ic;
    }

    /** SDL deletes only what was typed since the keyboard opened. What the field held before takes a backspace. */
    private static final class Connection extends SDLInputConnection {
        Connection(View view) {
            super(view, true);
        }

        @Override
        public boolean deleteSurroundingText(int before, int after) {
            if (before > 0 && getEditable().length() == 0) {
                nativeGenerateScancodeForUnichar('\b');
                return true;
            }
            return super.deleteSurroundingText(before, after);
        }
    }
}
