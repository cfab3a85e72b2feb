#include "app/flow/AndroidBack.h"

#ifdef __ANDROID__
#include <jni.h>

#include <SDL_system.h>

#include "platform/core/Log.h"
#include "platform/core/MainThread.h"

// The Java half is BackKey.java beside this file.
extern "C" JNIEXPORT void JNICALL Java_org_zuvo_app_BackKey_pressed(JNIEnv*, jclass)
{
    Zuvo::Platform::MainThread::Post([] { Zuvo::Shell::AndroidBack::Pressed.Raise(); });
}

namespace Zuvo::Shell
{

void AndroidBack::Ensure()
{
    using Platform::Log::Info, Platform::Log::Warn;
    constexpr int firstWithCallbacks = 33;
    if (SDL_GetAndroidSDKVersion() < firstWithCallbacks)
        return;
    JNIEnv* java = static_cast<JNIEnv*>(SDL_AndroidGetJNIEnv());
    const jobject activity = static_cast<jobject>(SDL_AndroidGetActivity());
    const jclass backKey = java->FindClass("org/zuvo/app/BackKey");
    const jmethodID ensure = backKey ? java->GetStaticMethodID(backKey, "ensure", "(Landroid/app/Activity;I)V") : nullptr;
    if (ensure)
        java->CallStaticVoidMethod(backKey, ensure, activity, BackPriority);
    const bool failed = java->ExceptionCheck();
    java->ExceptionClear();
    java->DeleteLocalRef(backKey);
    java->DeleteLocalRef(activity);
    if (failed)
        return Warn("Could not take over Android's back button.");
    if (!_hooked)
        Info("Android back button handled by the app.");
    _hooked = true;
}

}
#else

void Zuvo::Shell::AndroidBack::Ensure() {}

#endif
