// Stands in for SDL and for the program, so that PhoneTest.java reaches phone/java through the program's own door.

#include <stdexcept>

#include <SDL_system.h>
#include <jni.h>

#include "engine/device/Java.h"
#include "engine/device/KeyboardKind.h"

namespace
{

JNIEnv* Java = nullptr;
jobject Activity = nullptr;

std::string Utf8(jobject text)
{
    const char* letters = Java->GetStringUTFChars(static_cast<jstring>(text), nullptr);
    const std::string copy = letters;
    Java->ReleaseStringUTFChars(static_cast<jstring>(text), letters);
    return copy;
}

}

void* SDL_AndroidGetJNIEnv() { return Java; }
void* SDL_AndroidGetActivity() { return Activity; }

extern "C" JNIEXPORT jstring JNICALL Java_PhoneTest_call(JNIEnv* java, jclass, jobject activity, jboolean answers, jstring owner,
                                                         jstring method, jobjectArray texts)
{
    Java = java;
    Activity = activity;
    std::vector<std::string> values;
    for (jsize i = 0; i < java->GetArrayLength(texts); ++i)
        values.push_back(Utf8(java->GetObjectArrayElement(texts, i)));
    try
    {
        if (!answers)
            Zuvo::CallJava(Utf8(owner).c_str(), Utf8(method).c_str(), values);
        else if (const auto answer = Zuvo::AskJava(Utf8(owner).c_str(), Utf8(method).c_str(), values))
            return java->NewStringUTF(answer->c_str());
    }
    catch (const std::runtime_error& failure)
    {
        java->ThrowNew(java->FindClass("java/lang/RuntimeException"), failure.what());
    }
    return nullptr;
}

extern "C" JNIEXPORT void JNICALL Java_PhoneTest_chooseKeyboard(JNIEnv* java, jclass, jobject activity, jint kind)
{
    Java = java;
    Activity = activity;
    Zuvo::ChooseKeyboard(static_cast<Zuvo::KeyboardKind>(kind));
}
