package org.zuvo.app;

import android.app.Activity;
import android.window.OnBackInvokedCallback;

/** Asks Android 13 and later for the back key. The native half is AndroidBack.cpp beside this file. */
final class BackKey {
    private static final OnBackInvokedCallback CALLBACK = BackKey::pressed;

    private BackKey() {}

    static void ensure(Activity activity, int priority) {
        activity.runOnUiThread(() -> activity.getOnBackInvokedDispatcher().registerOnBackInvokedCallback(priority, CALLBACK));
    }

    private static native void pressed();
}
